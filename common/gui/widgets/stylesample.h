#pragma once

#include "common/core/textstyle.h"

#include <QCheckBox>
#include <array>

class QLabel;

// Makes a label a sample of a style, on white paper.
void showInStyle(QLabel &sample, const TextStyle &style);

// The four check boxes of a window that edits a style, each with what it stands for.
template <class Controls>
std::array<std::pair<QCheckBox *, bool TextStyle::*>, 4> attributeBoxes(const Controls &ui)
{
    return { { { ui.CheckGras, &TextStyle::gras }, { ui.CheckItalique, &TextStyle::italique },
        { ui.CheckSouligne, &TextStyle::souligne }, { ui.CheckBarre, &TextStyle::barre } } };
}
