#pragma once

class QWidget;

// Shows a window that stays open beside the others, and does not keep the program running. A modal dialog
// locks every window but its own: one that comes up meanwhile can be used all the same.
void showModeless(QWidget *window);
