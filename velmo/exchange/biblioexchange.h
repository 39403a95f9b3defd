#pragma once

#include "common/gui/bibliography/bibliocontext.h"

namespace velmo
{

class Session;

BiblioExportContext biblioExportContext(Session &session);

// Lets the user choose what of the open bibliography is exported, and how.
void showBiblioExport(Session &session);

// References from a text of separated values become a new bibliography.
void showBiblioImport(Session &session);

} // namespace velmo
