#pragma once

#include "common/core/textstyle.h"

namespace tarnel
{

class EditionForm;

// The commands on the format of the selection in the text unit, which takes the focus, and what their buttons
// show.

// Bold, italic, underline or strike-out. A selection that has it only in part gets it everywhere.
using Effect = std::optional<bool> PartialStyle::*;
void toggleEffect(EditionForm &window, Effect effect);
bool hasEffect(const EditionForm &window, Effect effect);

void AligneParagraphe(EditionForm &window, Qt::Alignment alignment);
bool isAligned(const EditionForm &window, Qt::Alignment alignment);

void FormateCaracteres(EditionForm &window);
void FormateParagraphe(EditionForm &window);
void FormateTabulations(EditionForm &window);
void formatMargins(EditionForm &window); // of the whole unit
void formatColour(EditionForm &window);

} // namespace tarnel
