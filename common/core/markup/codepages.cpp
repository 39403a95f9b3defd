#include "common/core/markup/codepages.h"

#include "common/core/textencoding.h"

#include <QHash>
#include <QStringDecoder>
#include <algorithm>

namespace
{

// The font Symbol from its bytes 0x20 and 0xA0 on.
constexpr QStringView lowSymbols = u" !∀#∃%&∋()∗+,−./0123456789:;<=>?≅"
                                   u"ΑΒΧΔΕΦΓΗΙϑΚΛΜΝΟΠΘΡΣΤΥςΩΞΨΖ[∴]⊥_‾αβχδεφγηιϕκλμνοπθρστυϖωξψζ{|}∼";
constexpr QStringView highSymbols = u"€ϒ′≤⁄∞ƒ♣♦♥♠↔←↑→↓°±″≥×∝∂•÷≠≡≈…⏐⎯↵ℵℑℜ℘⊗⊕∅∩∪⊃⊇⊄⊂⊆∈∉"
                                    u"∠∇®©™∏√⋅¬∧∨⇔⇐⇑⇒⇓◊⟨®©™∑⎛⎜⎝⎡⎢⎣⎧⎨⎩⎪ ⟩∫⌠⎮⌡⎞⎟⎠⎤⎥⎦⎫⎬⎭";

QByteArray nameOfPage(int page)
{
    // The Macintosh's pages for the Far East differ from the usual ones in a few signs only.
    static const QHash<int, QByteArray> names = { { macintoshPage, "macintosh" }, { 10001, "windows-932" },
        { 10002, "windows-950" }, { 10003, "windows-949" }, { 10006, "x-mac-greek" },
        { 10007, "x-mac-cyrillic" }, { 10008, "windows-936" }, { 10029, "x-mac-ce" },
        { 10081, "x-mac-turkish" }, { 874, "windows-874" }, { 65001, "UTF-8" } };
    return names.value(page, (page < 900 ? "ibm-" : "windows-") + QByteArray::number(page));
}

template <class Decode> QString byteByByte(const QByteArray &bytes, Decode decode)
{
    QString text(bytes.size(), Qt::Uninitialized);
    std::transform(bytes.begin(), bytes.end(), text.begin(), [&](char byte) { return decode(uchar(byte)); });
    return text;
}

// What a decoder yields for bytes without a meaning.
bool isSubstitute(QChar c)
{
    return c == u'\x1A' || c == QChar::ReplacementCharacter;
}

// Bytes without a meaning in the page read as western ones: in the fonts of the Far East, which take most
// bytes in pairs, word processors leave the dash of a list alone.
QString decodeWithFallback(const QByteArray &bytes, QStringDecoder &decoder)
{
    constexpr int longestCharacter = 4;
    QString text;
    for (qsizetype at = 0; at < bytes.size();) {
        QString character;
        int length = 0;
        decoder.resetState();
        while (character.isEmpty() && length < longestCharacter && at + length < bytes.size())
            character = decoder(QByteArrayView(bytes).sliced(at + length++, 1));
        if (character.isEmpty() || isSubstitute(character.front())) {
            character = fromWindows1252(uchar(bytes[at]));
            length = 1;
        }
        text += character;
        at += length;
    }
    return text;
}

} // namespace

int pageOfCharset(int charset)
{
    static const QHash<int, int> pages = {
        { 0, westernPage },
        { 2, symbolPage },
        { 77, macintoshPage },
        { 78, 10001 },
        { 79, 10003 },
        { 80, 10008 },
        { 81, 10002 },
        { 85, 10006 },
        { 86, 10081 },
        { 88, 10029 },
        { 89, 10007 },
        { 128, 932 },
        { 129, 949 },
        { 134, 936 },
        { 136, 950 },
        { 161, 1253 },
        { 162, 1254 },
        { 163, 1258 },
        { 177, 1255 },
        { 178, 1256 },
        { 186, 1257 },
        { 204, 1251 },
        { 222, 874 },
        { 238, 1250 },
        { 254, 437 },
        { 255, 850 },
    };
    return pages.value(charset);
}

bool isSymbolFont(const QString &font)
{
    return font.compare(QLatin1String("Symbol"), Qt::CaseInsensitive) == 0;
}

QChar signOf(uchar byte, const QString &font)
{
    if (byte <= ' ')
        return QChar(byte);
    const QStringView symbols = byte < 0xA0 ? lowSymbols : highSymbols;
    if (const int at = byte - (byte < 0xA0 ? 0x20 : 0xA0); isSymbolFont(font) && at < symbols.size())
        return symbols[at];
    // What word processors put in place of typed arrows and faces, the usual ticks and check boxes, and their
    // bullets.
    static const QHash<uchar, char16_t> wingdings = { { 0x4A, u'☺' }, { 0x4C, u'☹' }, { 0xDF, u'←' },
        { 0xE0, u'→' }, { 0xE7, u'⇐' }, { 0xE8, u'⇒' }, { 0xF3, u'⇔' }, { 0xFB, u'✗' }, { 0xFC, u'✓' },
        { 0x6C, u'•' }, { 0x6E, u'•' }, { 0x75, u'•' }, { 0x76, u'•' }, { 0x9F, u'•' }, { 0xA7, u'•' },
        { 0xD8, u'•' }, { 0x6F, u'☐' }, { 0xA8, u'☐' }, { 0xFD, u'☒' }, { 0xFE, u'☑' } };
    if (font == "Wingdings" && wingdings.contains(byte))
        return wingdings[byte];
    return byte == 0xB7 ? QChar(u'•') : QChar(0xF000 + byte);
}

bool isPrivateSign(QChar character)
{
    return character.row() == 0xF0;
}

QString decodePage(const QByteArray &bytes, int page, const QString &font)
{
    if (page == symbolPage)
        return byteByByte(bytes, [&](uchar byte) { return signOf(byte, font); });
    if (std::ranges::all_of(bytes, [](uchar byte) { return byte < 0x80; }))
        return QString::fromLatin1(bytes);
    if (page != westernPage) {
        if (QStringDecoder decoder(nameOfPage(page).constData()); decoder.isValid()) {
            const QString text = decoder(bytes + ' '); // behind which no character stays unfinished
            return decoder.hasError() ? decodeWithFallback(bytes, decoder) : text.chopped(1);
        }
    }
    return byteByByte(bytes, fromWindows1252);
}
