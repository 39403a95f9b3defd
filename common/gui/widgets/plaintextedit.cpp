#include "common/gui/widgets/plaintextedit.h"

#include <QMimeData>

void PlainTextEdit::insertFromMimeData(const QMimeData *source)
{
    if (source && !source->formats().isEmpty())
        QPlainTextEdit::insertFromMimeData(source);
}
