#pragma once

#include <QByteArray>
#include <QString>

// Texts in memory end their lines with LF; the files of both programs end them with CR LF.

enum class TextKind {
    Plain,
    // The notebook's own formats: an empty line stands behind a byte-order mark, so that older programs,
    // which do not know the mark, still read the first keyword.
    Keywords,
    // RTF is Windows-1252, even where its bytes would make sense as UTF-8. Its writer escapes what lies
    // outside.
    Rtf,
};

// Windows-1252, or, when the text holds a character outside that set, the whole of it as UTF-8 with a
// byte-order mark.
QByteArray encodeText(const QString &text, TextKind kind = TextKind::Plain);

// A byte-order mark decides, else strict UTF-8 that has a non-ASCII character in it, else Windows-1252.
// CR LF, LF and CR all end a line; lines end with LF in the result.
QString decodeText(const QByteArray &bytes);

// The same without touching the line ends, for files that are written back as they were.
QString decodeCharacters(const QByteArray &bytes);
QByteArray encodeCharacters(const QString &text);

// One Windows-1252 byte, or nothing for a character outside that set.
int windows1252(QChar character);
QChar fromWindows1252(uchar byte);
