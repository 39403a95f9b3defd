#include "common/gui/widgets/plaintextedit.h"

#include "common/core/longruns.h"

#include <QKeyEvent>
#include <QMimeData>
#include <QTimer>

PlainTextEdit::PlainTextEdit(QWidget *parent)
    : TextControl(parent)
{
    wrapLongRuns(*document());
}

void PlainTextEdit::keyPressEvent(QKeyEvent *event)
{
    const QKeyCombination key = event->keyCombination();
    if (key == (Qt::CTRL | Qt::Key_D) || key == (Qt::CTRL | Qt::Key_K))
        event->ignore();
    else
        TextControl::keyPressEvent(event);
}

void PlainTextEdit::insertFromMimeData(const QMimeData *source)
{
    const QString text = source && !isReadOnly() ? source->text() : QString();
    if (text.isEmpty())
        return;
    QTextCursor step = textCursor();
    step.beginEditBlock(); // else Qt would undo it together with the letters typed before
    insertPlainText(text);
    step.endEditBlock();
    // A drop is an edit block of its own: until its end the paragraph has not got its new lines.
    QTimer::singleShot(0, this, &QPlainTextEdit::ensureCursorVisible);
}
