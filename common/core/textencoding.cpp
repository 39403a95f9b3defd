#include "common/core/textencoding.h"

#include <QHash>
#include <QStringDecoder>
#include <array>

namespace {

const QByteArray byteOrderMark = "\xEF\xBB\xBF";

// 0x80 to 0x9F; five of them have no character and keep their own number, as older programs do.
constexpr std::array<char16_t, 32> upperControls{
    0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160, 0x2039, 0x0152,
    0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014, 0x02DC, 0x2122,
    0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

bool fitsWindows1252(const QString &text)
{
    for (const QChar c : text)
        if (c.unicode() >= 0x80 && windows1252(c) < 0)
            return false;
    return true;
}

QByteArray toWindows1252(const QString &text)
{
    QByteArray bytes(text.size(), Qt::Uninitialized);
    char *out = bytes.data();
    for (const QChar c : text)
        *out++ = char(c.unicode() < 0x80 ? c.unicode() : windows1252(c));
    return bytes;
}

QString ofWindows1252(const QByteArray &bytes)
{
    QString text(bytes.size(), Qt::Uninitialized);
    QChar *out = text.data();
    for (const char byte : bytes)
        *out++ = fromWindows1252(uchar(byte));
    return text;
}

bool isAscii(const QByteArray &bytes)
{
    for (const char byte : bytes)
        if (uchar(byte) >= 0x80)
            return false;
    return true;
}

// A text that came from elsewhere may still hold a CR; it never leads to a doubled line end.
QString withCrLf(const QString &text)
{
    QString result;
    result.reserve(text.size() + text.size() / 16);
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text[i];
        if (c != '\n' && c != '\r') {
            result += c;
            continue;
        }
        if (c == '\r' && i + 1 < text.size() && text[i + 1] == '\n')
            ++i;
        result += "\r\n";
    }
    return result;
}

} // namespace

int windows1252(QChar character)
{
    const char16_t code = character.unicode();
    if (code < 0x80 || (code >= 0xA0 && code <= 0xFF))
        return code;
    for (size_t i = 0; i < upperControls.size(); ++i)
        if (upperControls[i] == code)
            return int(0x80 + i);
    return -1;
}

QChar fromWindows1252(uchar byte)
{
    return QChar(byte >= 0x80 && byte < 0xA0 ? upperControls[byte - 0x80] : char16_t(byte));
}

QByteArray encodeCharacters(const QString &text)
{
    return fitsWindows1252(text) ? toWindows1252(text) : byteOrderMark + text.toUtf8();
}

QByteArray encodeText(const QString &text, TextKind kind)
{
    const QString lines = withCrLf(text);
    if (fitsWindows1252(lines))
        return toWindows1252(lines);
    return byteOrderMark + (kind == TextKind::Keywords ? "\r\n" : "") + lines.toUtf8();
}

QString decodeCharacters(const QByteArray &bytes)
{
    if (bytes.startsWith(byteOrderMark))
        return QString::fromUtf8(bytes.mid(byteOrderMark.size()));
    if (isAscii(bytes))
        return QString::fromLatin1(bytes);
    QStringDecoder strict(QStringDecoder::Utf8, QStringDecoder::Flag::Stateless);
    QString text = strict(bytes);
    return strict.hasError() ? ofWindows1252(bytes) : text;
}

QString decodeText(const QByteArray &bytes)
{
    QString text = decodeCharacters(bytes);
    if (text.contains('\r')) {
        const QChar *from = text.constData();
        const QChar *const end = from + text.size();
        QChar *const begin = text.data();
        QChar *to = begin;
        from = begin;
        for (; from != end; ++from) {
            if (*from == '\r') {
                *to++ = '\n';
                if (from + 1 != end && from[1] == '\n')
                    ++from;
            } else {
                *to++ = *from;
            }
        }
        text.truncate(to - begin);
    }
    return text;
}
