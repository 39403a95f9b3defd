#pragma once

#include <QTextCursor>
#include <functional>

class QLineEdit;
class QPlainTextEdit;
class QTextEdit;
class QWidget;

// Whether a place in an editor of either kind is blank: below the text, or behind the end of a paragraph.
template <class Editor> bool isBesideText(const Editor &editor, const QPoint &place)
{
    const QTextCursor nearest = editor.cursorForPosition(place);
    const QRect caret = editor.cursorRect(nearest);
    return place.y() > caret.bottom() || (nearest.atBlockEnd() && place.x() > caret.x());
}

// Calls `run` after each double-click on a text, with the position of the character under the pointer. It
// waits until the button is up again: a message box that opened under a pressed button would leave the field
// selecting. A double-click that goes on to select more words does not count.
void whenDoubleClicked(QTextEdit *field, const std::function<void(int)> &run);
void whenDoubleClicked(QPlainTextEdit *field, const std::function<void(int)> &run);
void whenDoubleClicked(QLineEdit *field, const std::function<void()> &run);

// The same for a field in which one also selects a word to write over it: nothing happens when the next click
// or key follows at once.
void whenOnlyDoubleClicked(QPlainTextEdit *field, const std::function<void(int)> &run);

// For a button that adds something: the second click of a double-click is no second order, and no click takes
// the keyboard, which belongs to the next entry.
void takeDoubleClickAsOne(QWidget *button);
