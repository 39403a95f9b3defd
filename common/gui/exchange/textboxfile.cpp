#include "common/gui/exchange/textboxfile.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/markup/rtfreceivers.h"
#include "common/documents/exchange/exchangefile.h"

#include <QPlainTextEdit>

namespace
{

// A failure is the whole message.
Result<QString> readText(const QString &path)
{
    const QString refusal = "Ouverture impossible" + path;
    if (!bCompareExtension(path, ".rtf"))
        return readImportedText(path, refusal);
    const Result<QByteArray> rtf = readRtfFile(path);
    if (!rtf)
        return Result<QString>::failed(refusal + "\n\n" + rtf.reason());
    if (!rtf->trimmed().startsWith("{\\rtf"))
        return Result<QString>::failed(
            "Erreur de traitement de l'importation\n\n" + path + "\nCe fichier n'est pas un document RTF");
    return sRtfToText(*rtf);
}

} // namespace

void LoadTextBoxFromFile(const QString &path, QPlainTextEdit &box, bool isLimited)
{
    const Result<QString> read = whileWaiting({}, [&] { return readText(path); });
    if (!read)
        return ErrorReport(read.reason());
    QString text = *read;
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
