#include "common/gui/widgets/plaintextedit.h"

#include "common/core/longruns.h"

#include <QMimeData>

PlainTextEdit::PlainTextEdit(QWidget *parent)
    : QPlainTextEdit(parent)
{
    wrapLongRuns(*document());
}

void PlainTextEdit::insertFromMimeData(const QMimeData *source)
{
    if (source && !source->formats().isEmpty())
        QPlainTextEdit::insertFromMimeData(source);
}
