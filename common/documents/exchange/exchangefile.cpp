#include "common/documents/exchange/exchangefile.h"

#include "common/core/files.h"
#include "common/core/text.h"
#include "common/core/textencoding.h"

#include <QStringDecoder>

QByteArray encodeExport(const ExportFile &file, FormatExport format)
{
    if (format == FormatExport::Texte)
        return encodeText(file.text);
    return encodeText(file.text, file.text.startsWith("{\\rtf") ? TextKind::Rtf : TextKind::Western);
}

Outcome writeExport(const ExportFiles &files, FormatExport format, const QString &sentence)
{
    for (const ExportFile &file : files)
        if (const Outcome written = writeFile(file.path, encodeExport(file, format)); !written)
            return Outcome::failed(sentence.arg(file.path) + "\n\n" + written.reason());
    return Outcome::done();
}

QString replacementQuestion(const QStringList &paths)
{
    QStringList existing;
    for (const QString &path : paths)
        if (FileExists(path))
            existing << '<' + fileNamePart(path) + '>';
    if (existing.isEmpty())
        return {};
    return existing.size() == 1
        ? "Le fichier " + existing.first() + " existe déjà. Souhaitez-vous le remplacer ?"
        : "Les fichiers " + existing.join(" et ") + " existent déjà. Souhaitez-vous les remplacer ?";
}

QString fileStem(const QString &path)
{
    const QString name = fileNamePart(path);
    const auto point = name.indexOf('.', 1); // a leading point hides the file, it ends no name
    return point < 0 ? name : name.left(point);
}

QString withExtension(const QString &path, const QString &extension)
{
    return path.chopped(fileNamePart(path).size()) + fileStem(path) + extension;
}

QString importedPath(const QString &source, const QString &extension)
{
    const QString folder = source.left(source.size() - fileNamePart(source).size());
    return folder + fileStem(source).toUpper() + extension;
}

Result<QString> readImportedText(const QString &source, const QString &sentence)
{
    // A film that was picked by mistake is refused from its first block.
    auto bytes = readFileStart(source, 4096);
    if (bytes && (!bytes->contains('\0') || QStringConverter::encodingForData(*bytes)))
        bytes = readFile(source);
    if (!bytes)
        return Result<QString>::failed(sentence + "\n\n" + bytes.reason());
    // What spreadsheets and editors call "Unicode text" is UTF-16.
    if (const auto encoding = QStringConverter::encodingForData(*bytes);
        encoding && encoding != QStringConverter::Utf8)
        bytes = QString(QStringDecoder(*encoding)(*bytes)).toUtf8();
    if (bytes->contains('\0'))
        return Result<QString>::failed(sentence + "\n\nCe n'est pas un fichier texte.");
    return decodeText(*bytes);
}

Result<QByteArray> readRtfFile(const QString &source)
{
    Result<QByteArray> bytes = readFileStart(source, 4096);
    return bytes && bytes->trimmed().startsWith("{\\rtf") ? readFile(source) : bytes;
}

QString exportExtension(FormatExport format)
{
    switch (format) {
    case FormatExport::Texte:
        return ".txt";
    case FormatExport::Rtf:
        return ".rtf";
    case FormatExport::Html:
        break;
    }
    return ".htm";
}

QString exportName(const QString &documentPath, const QString &extension)
{
    return fileStem(documentPath) + extension;
}

QString exportNameOfSubject(const QString &subject, const QString &extension)
{
    return fileNameOf(subject, 8) + extension;
}

QString fileNameOf(const QString &text, int length)
{
    QString name = oneLine(text).left(length).replace('/', '_');
    if (!name.isEmpty() && name.back().isHighSurrogate())
        name.chop(1);
    return name;
}
