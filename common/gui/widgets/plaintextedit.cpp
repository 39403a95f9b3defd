#include "common/gui/widgets/plaintextedit.h"

#include "common/core/longruns.h"

#include <QKeyEvent>
#include <QMimeData>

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
    if (source && !source->formats().isEmpty())
        QPlainTextEdit::insertFromMimeData(source);
}
