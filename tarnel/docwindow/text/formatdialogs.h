#pragma once

#include "common/core/markup/rtfparagraph.h"

#include <QColor>

namespace tarnel
{

// Each answers with nothing when it was cancelled.

// RTF_Paragraphe: left, centred or right.
std::optional<Qt::Alignment> chooseAlignment(Qt::Alignment current);

// RTF_Tab. A stop that the user left alone keeps its exact position and its kind. Nothing also when the user
// changed none.
std::optional<QList<RtfTab>> editTabStops(const QList<RtfTab> &current);

// PageSetupForm. It shows nothing for a margin in which the selected paragraphs differ, and answers with
// those that the user has typed.
struct Margins {
    std::optional<int> left, right;
};
std::optional<Margins> editMargins(const Margins &current);

// RTF_Color: one of the sixteen standard colours.
std::optional<QColor> choosePaletteColour();

} // namespace tarnel
