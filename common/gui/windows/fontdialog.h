#pragma once

#include "common/core/textstyle.h"

#include <optional>

// Name, size, attributes and colour. What the user left alone comes back exactly as it was given, also a font
// that this machine lacks: compare the two styles to learn what was changed. Nothing when cancelled.
std::optional<TextStyle> bGetDialogFont(const TextStyle &style);
// For a text in which some parts differ: those are shown empty. Gives only what the user chose or typed.
std::optional<PartialStyle> bGetDialogFont(const PartialStyle &shared);

// Nothing when cancelled; black is a colour like any other.
std::optional<QColor> lGetDialogColor(const QColor &colour = {}, const QString &title = {});
