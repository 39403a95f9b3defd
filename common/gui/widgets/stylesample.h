#pragma once

#include "common/core/textstyle.h"

#include <QCheckBox>
#include <array>

class QLabel;

// Makes a label a sample of a style, on white paper.
void showInStyle(QLabel &sample, const TextStyle &style);

// The four check boxes of a window that edits a style, each with what it stands for.
template <class Style = TextStyle, class Controls>
std::array<std::pair<QCheckBox *, decltype(&Style::gras)>, 4> attributeBoxes(const Controls &ui)
{
    return { { { ui.CheckGras, &Style::gras }, { ui.CheckItalique, &Style::italique },
        { ui.CheckSouligne, &Style::souligne }, { ui.CheckBarre, &Style::barre } } };
}
