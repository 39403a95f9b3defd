#include "common/gui/exchange/textboxfile.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/markup/rtfreceivers.h"
#include "common/core/textencoding.h"

#include <QPlainTextEdit>

void LoadTextBoxFromFile(const QString &path, QPlainTextEdit &box, bool isLimited)
{
    const Result<QByteArray> bytes = readFile(path);
    if (!bytes)
        return MsgErreurFichier(path, FileTrouble::NotOpened, bytes.reason());
    const bool isRtf = bCompareExtension(path, ".rtf");
    if (isRtf && !bytes->trimmed().startsWith("{\\rtf"))
        return ErrorReport(
            "Erreur de traitement de l'importation", path + "\nCe fichier n'est pas un document RTF");
    QString text = isRtf ? sRtfToText(*bytes) : decodeText(*bytes);
    if (isLimited)
        text = text.section('\n', 0, 300, QString::SectionIncludeTrailingSep);
    if (text.endsWith('\n')) // ends the last line, and begins no further one
        text.chop(1);
    if (text.isEmpty())
        return;
    QTextCursor all(box.document());
    all.select(QTextCursor::Document);
    all.insertText(text);
}
