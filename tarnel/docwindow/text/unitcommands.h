#pragma once

#include "common/gui/exchange/exportfile.h"

namespace tarnel
{

class EditionForm;

// The commands on the whole text unit on show. None of these stores it, and only an import marks it changed.

// Tells its numbers of words, characters and blanks.
void StatistiquesUniteTextuelle(EditionForm &window);
void ImprimeUniteTextuelle(EditionForm &window);

// As text or as RTF.
void ExporteUniteTextuelle(EditionForm &window, FormatExport format);
void ImporteUniteTextuelle(EditionForm &window, FormatExport format);

// The export of the unit in any format, still without its content. Nothing when the unit is empty, which the
// user is told.
std::optional<ExportOrder> unitExportOrder(const EditionForm &window, FormatExport format);

} // namespace tarnel
