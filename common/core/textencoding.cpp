#include "common/core/textencoding.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <optional>

namespace
{

const QByteArray byteOrderMark = "\xEF\xBB\xBF";

// 0x80 to 0x9F; five of them have no character and keep their own number, as in the files that exist.
constexpr std::array<char16_t, 32> upperControls{ 0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020,
    0x2021, 0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C,
    0x201D, 0x2022, 0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178 };

// Windows-1252 is Latin 1, which Qt converts fast, but for 0x80 to 0x9F. Most texts have few characters from
// there: they are looked for in blocks, by a loop without branches, and mended one by one.
constexpr qsizetype blockLength = 16;

template <class Character> bool isLatin1Block(const Character *characters)
{
    Character other = 0;
    for (qsizetype i = 0; i < blockLength; ++i)
        other |= Character((characters[i] & 0xFF00) | ((characters[i] & 0xE0) == 0x80));
    return other == 0;
}

// Calls mend(position) for every character in a block that is not all Latin 1, until it returns false.
template <class Character, class Mend> bool mendOthers(const Character *characters, qsizetype size, Mend mend)
{
    for (qsizetype i = 0; i < size;) {
        const qsizetype next = std::min(i + blockLength, size);
        if (next - i == blockLength && isLatin1Block(characters + i))
            i = next;
        for (; i < next; ++i)
            if (!mend(i))
                return false;
    }
    return true;
}

// Nothing when a character is not in the set.
std::optional<QByteArray> toWindows1252(const QString &text)
{
    QByteArray bytes = text.toLatin1();
    char *const to = bytes.data();
    const bool whole = mendOthers(text.utf16(), text.size(), [&](qsizetype i) {
        const int byte = windows1252(text[i]);
        to[i] = char(byte);
        return byte >= 0;
    });
    return whole ? std::optional(bytes) : std::nullopt;
}

QString ofWindows1252(QByteArrayView bytes)
{
    QString text = QString::fromLatin1(bytes);
    QChar *const to = text.data();
    const uchar *const from = reinterpret_cast<const uchar *>(bytes.data());
    mendOthers(from, bytes.size(), [&](qsizetype i) {
        to[i] = fromWindows1252(from[i]);
        return true;
    });
    return text;
}

// Plain ASCII, which has one byte for each character, needs no mark.
QByteArray toMarkedUtf8(const QString &text)
{
    const QByteArray utf8 = text.toUtf8();
    return utf8.size() == text.size() ? utf8 : byteOrderMark + utf8;
}

QByteArray charactersOf(const QString &text, TextKind kind)
{
    if (kind == TextKind::Plain)
        return toMarkedUtf8(text);
    const auto western = kind == TextKind::Rtf ? toWindows1252(text) : std::nullopt;
    return western ? *western : encodeCharacters(text);
}

QByteArray withCrLf(const QByteArray &bytes)
{
    QByteArray result(2 * bytes.size(), Qt::Uninitialized); // enough for line ends alone
    const char *from = bytes.constData();
    const char *const end = from + bytes.size();
    char *to = result.data();
    while (const void *const found = std::memchr(from, '\n', size_t(end - from))) {
        const char *const lineEnd = static_cast<const char *>(found);
        to = std::copy(from, lineEnd, to);
        *to++ = '\r';
        *to++ = '\n';
        from = lineEnd + 1;
    }
    to = std::copy(from, end, to);
    result.truncate(to - result.constData());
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
    const auto bytes = toWindows1252(text);
    if (bytes && !bytes->isValidUtf8() && !bytes->startsWith(byteOrderMark))
        return *bytes;
    // Plain ASCII is the same in both. "CAFÉ…" is not, and its Windows-1252 bytes would be read as UTF-8.
    return toMarkedUtf8(text);
}

QByteArray encodeText(const QString &text, TextKind kind)
{
    // A text that came from elsewhere may still hold a CR; it never leads to a doubled line end.
    QByteArray bytes = withCrLf(withLf(charactersOf(text, kind)));
    if (kind == TextKind::Keywords && bytes.startsWith(byteOrderMark))
        bytes.insert(byteOrderMark.size(), "\r\n");
    return bytes;
}

QString decodeCharacters(const QByteArray &bytes)
{
    const EncodedText text(bytes);
    return text.decoded(text.bytes());
}

QString decodeText(const QByteArray &bytes)
{
    return decodeCharacters(withLf(bytes));
}

EncodedText::EncodedText(const QByteArray &bytes)
    : m_bytes(bytes)
    , m_begin(bytes.startsWith(byteOrderMark) ? byteOrderMark.size() : 0)
    , m_isUtf8(m_begin > 0 || bytes.isValidUtf8())
{
}

QString EncodedText::decoded(QByteArrayView piece) const
{
    if (!m_isUtf8)
        return ofWindows1252(piece);
    // Qt would drop the mark of a piece that begins with one.
    return piece.startsWith(byteOrderMark) ? QString::fromUtf8(byteOrderMark + piece.toByteArray())
                                           : QString::fromUtf8(piece);
}

QByteArray withLf(const QByteArray &bytes)
{
    const char *from = bytes.constData();
    const char *const end = from + bytes.size();
    if (!bytes.contains('\r'))
        return bytes;
    QByteArray result(bytes.size(), Qt::Uninitialized);
    char *to = result.data();
    while (const void *const found = std::memchr(from, '\r', size_t(end - from))) {
        const char *const lineEnd = static_cast<const char *>(found);
        to = std::copy(from, lineEnd, to);
        *to++ = '\n';
        from = lineEnd + 1;
        if (from != end && *from == '\n')
            ++from;
    }
    to = std::copy(from, end, to);
    result.truncate(to - result.constData());
    return result;
}
