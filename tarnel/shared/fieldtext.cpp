#include "tarnel/shared/fieldtext.h"

#include <QLineEdit>
#include <QPlainTextEdit>
#include <algorithm>

namespace tarnel
{

namespace
{

// Also while a question has just been answered, and the window is not active yet.
bool isWrittenIn(const QWidget &field)
{
    const QWidget *focus = field.window()->focusWidget();
    return focus && focus->isAncestorOf(&field); // a box has it for its field
}

} // namespace

void showText(QLineEdit &field, const QString &text)
{
    const bool keepsCaret = isWrittenIn(field) && field.inputMask().isEmpty();
    const int caret = keepsCaret ? field.cursorPosition() : 0;
    field.setText(text);
    field.setCursorPosition(caret);
}

void showText(QPlainTextEdit &field, const QString &text)
{
    const int caret = isWrittenIn(field) ? field.textCursor().position() : 0;
    field.setPlainText(text);
    setCaret(field, caret);
}

void setCaret(QPlainTextEdit &field, int place)
{
    QTextCursor cursor = field.textCursor();
    cursor.setPosition(std::min(place, field.document()->characterCount() - 1));
    field.setTextCursor(cursor);
}

} // namespace tarnel
