#pragma once

#include "common/core/markup/html.h"

#include <QFlags>

class QWidget;

// The groups of options that only some exports have a use for. The others always show.
enum class HtmlGroup {
    Frames = 1,
    LineBreaks = 2,
    StartImage = 4,
    ImagePrefix = 8, // in the place of the start image
    References = 16,
};
Q_DECLARE_FLAGS(HtmlGroups, HtmlGroup)
Q_DECLARE_OPERATORS_FOR_FLAGS(HtmlGroups)
inline constexpr HtmlGroups usualHtmlGroups
    = HtmlGroup::LineBreaks | HtmlGroup::StartImage | HtmlGroup::References;

// What an export follows: the options as the user left them in this run, else those of the settings.
HtmlOptions currentHtmlOptions();

// Lets the user change the HTML options of the settings. The window has no cancel: closing it saves.
void editHtmlOptions(QWidget *parent, HtmlGroups groups = usualHtmlGroups);
