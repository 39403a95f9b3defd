#pragma once

#include "common/gui/bibliography/bibliocontext.h"

// Lets the user choose what of the bibliography is exported, and how.
void showBiblioExport(const BiblioSource &source, const BiblioExportContext &context);

// The same for what a search found: the references alone, all of them.
void exportBiblioResults(
    const BiblioSource &source, const BiblioExportContext &context, const std::vector<RecordId> &results);
