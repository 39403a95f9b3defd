#pragma once

#include <QList>

class QAction;
class QWidget;

// Editors know more keys than they should: Ctrl+K would delete the rest of a line, Ctrl+H a letter. In
// `window` the keys of these actions go to them instead, and do nothing while they are disabled. And nowhere
// does Alt with a letter that opens no menu write that letter, maybe over a whole text that is selected.
void reserveMenuKeys(QWidget *window, const QList<QAction *> &actions);
