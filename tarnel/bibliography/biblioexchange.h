#pragma once

#include "common/gui/bibliography/bibliocontext.h"

namespace tarnel
{

class DocumentSession;
class Session;

BiblioExportContext biblioExportContext(Session &session);

// Lets the user choose what of the Document's bibliography is exported, and how.
void showBiblioExport(DocumentSession &document);

// Adds the references of a text of separated values to the Document. No menu offers it.
void showBiblioImport(DocumentSession &document);

} // namespace tarnel
