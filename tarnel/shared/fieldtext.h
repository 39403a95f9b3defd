#pragma once

#include <QString>

class QLineEdit;
class QPlainTextEdit;

namespace tarnel
{

// Shows a text of an element in its field, with nothing to undo. The caret goes to the start, but stays where
// the user is writing: who has just stored the element writes on.
void showText(QLineEdit &field, const QString &text);
void showText(QPlainTextEdit &field, const QString &text);

// At the end when the text is shorter than that.
void setCaret(QPlainTextEdit &field, int place);

} // namespace tarnel
