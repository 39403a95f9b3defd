#pragma once

#include "common/core/markup/rtfparagraph.h"

#include <QColor>

namespace tarnel
{

// Each answers with nothing when it was cancelled.

// RTF_Paragraphe: left, centred or right.
std::optional<Qt::Alignment> chooseAlignment(Qt::Alignment current);

// RTF_Tab. A stop that the user left alone keeps its exact position and its kind.
std::optional<QList<RtfTab>> editTabStops(const QList<RtfTab> &current);

// PageSetupForm. A margin that the user left alone keeps its exact twips.
struct Margins {
    int left = 0;
    int right = 0;

    bool operator==(const Margins &) const = default;
};
std::optional<Margins> editMargins(const Margins &current);

// RTF_Color: one of the sixteen standard colours.
std::optional<QColor> choosePaletteColour();

} // namespace tarnel
