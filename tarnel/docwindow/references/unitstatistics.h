#pragma once

namespace tarnel
{

class EditionForm;

// Tells the numbers of words, characters and blanks of the unit as it stands in the editor.
void StatistiquesUniteTextuelle(EditionForm &window);

} // namespace tarnel
