#pragma once

class QLabel;
class QWidget;

// Hovering a control (or a menu entry) of `window` shows its statusTip in `panel`, which reserves space for
// the longest one. Without a panel it shows on the main window's status line: so for the main window itself,
// which speaks for its document windows too.
void showHelpLines(QWidget *window, QLabel *panel = nullptr);

// The user's preference, for the whole program: without help lines their panels go, too.
void setHelpLinesShown(bool shown);
