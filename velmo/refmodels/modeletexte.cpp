#include "velmo/refmodels/modeletexte.h"

#include <QKeyEvent>
#include <QMimeData>
#include <QRegularExpression>

namespace velmo
{

void ModeleTexte::keyPressEvent(QKeyEvent *event)
{
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        QPlainTextEdit::keyPressEvent(event);
}

void ModeleTexte::insertFromMimeData(const QMimeData *source)
{
    static const QRegularExpression lineBreak("\r\n|[\n\r\u2028\u2029]");
    insertPlainText(source->text().replace(lineBreak, "<CR>"));
}

} // namespace velmo
