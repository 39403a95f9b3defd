#pragma once

#include <QByteArray>
#include <QString>

// Texts in memory end their lines with LF; the files of both programs end them with CR LF.

enum class TextKind {
    // What any other program may open: UTF-8 with a byte-order mark, or plain ASCII.
    Plain,
    // What browsers and help compilers read: Windows-1252, or, when the text holds a character outside that
    // set, the whole of it as UTF-8 with a byte-order mark.
    Western,
    // The notebook's own formats: the same, but an empty line stands behind a byte-order mark, so that a
    // reader which does not know the mark still finds the first keyword.
    Keywords,
    // RTF is Windows-1252, even where its bytes would make sense as UTF-8. Its writer escapes what lies
    // outside.
    Rtf,
};

QByteArray encodeText(const QString &text, TextKind kind = TextKind::Plain);

// A byte-order mark decides, else strict UTF-8 that has a non-ASCII character in it, else Windows-1252.
// CR LF, LF and CR all end a line; lines end with LF in the result.
QString decodeText(const QByteArray &bytes);

// Without touching the line ends, for files that are written back as they were; encoded as Western text.
QString decodeCharacters(const QByteArray &bytes);
QByteArray encodeCharacters(const QString &text);

// A file whose reader needs pieces of it: what it passes over is never decoded.
class EncodedText
{
public:
    explicit EncodedText(const QByteArray &bytes);

    QByteArrayView bytes() const { return QByteArrayView(m_bytes).sliced(m_begin); }
    // A piece of these bytes that cuts no character apart.
    QString decoded(QByteArrayView piece) const;

private:
    QByteArray m_bytes;
    qsizetype m_begin = 0; // behind the byte-order mark
    bool m_isUtf8 = false;
};

// CR LF, LF and CR become LF, whatever the encoding.
QByteArray withLf(const QByteArray &bytes);

// One Windows-1252 byte, or -1 for a character outside that set.
int windows1252(QChar character);
QChar fromWindows1252(uchar byte);
