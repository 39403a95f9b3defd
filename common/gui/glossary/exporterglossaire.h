#pragma once

#include "common/gui/exchange/exportfile.h"
#include "common/gui/glossary/termechoice.h"

// Exports a glossary, or terms of one subject.
void showGlossaireExport(const GlossaireSource &glossaire, const ExportContext &context,
    GlossaireExportStyle style = {}, const TermeChoiceNames &names = {});
