#pragma once

namespace tarnel
{

class EditionForm;

// Asks for the format, then for the file, and writes the window's whole Document.
void exportDocument(EditionForm &window);

// The unit as it stands in the editor, as a page of its own.
void ExporteUniteTextuelleHTML(EditionForm &window);

} // namespace tarnel
