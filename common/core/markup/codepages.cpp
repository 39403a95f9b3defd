#include "common/core/markup/codepages.h"

#include "common/core/textencoding.h"

#include <QHash>
#include <QStringDecoder>
#include <algorithm>

namespace
{

// Greek letters were typed as Latin ones in the font Symbol. Other signs keep the private numbers under
// which fonts hold them.
QChar symbolOf(uchar byte, const QString &font)
{
    static const QString greek = "ΑΒΧΔΕΦΓΗΙϑΚΛΜΝΟΠΘΡΣΤΥςΩΞΨΖ[∴]⊥_‾αβχδεφγηιϕκλμνοπθρστυϖωξψζ";
    if (byte == 0xB7)
        return u'•';
    if (byte <= ' ' || (byte <= '@' && font == "Symbol"))
        return QChar(byte);
    if (byte <= 'z' && font == "Symbol")
        return greek[byte - 'A'];
    return QChar(0xF000 + byte);
}

QByteArray nameOfPage(int page)
{
    if (page == macintoshPage)
        return "macintosh";
    if (page == 65001)
        return "UTF-8";
    return (page < 900 ? "ibm-" : "windows-") + QByteArray::number(page);
}

template <class Decode> QString byteByByte(const QByteArray &bytes, Decode decode)
{
    QString text(bytes.size(), Qt::Uninitialized);
    std::transform(bytes.begin(), bytes.end(), text.begin(), [&](char byte) { return decode(uchar(byte)); });
    return text;
}

} // namespace

int pageOfCharset(int charset)
{
    static const QHash<int, int> pages = {
        { 0, westernPage },
        { 2, symbolPage },
        { 77, macintoshPage },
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

QString decodePage(const QByteArray &bytes, int page, const QString &font)
{
    if (page == symbolPage)
        return byteByByte(bytes, [&](uchar byte) { return symbolOf(byte, font); });
    if (page != westernPage)
        if (QStringDecoder decoder(nameOfPage(page).constData()); decoder.isValid())
            return decoder(bytes);
    return byteByByte(bytes, fromWindows1252);
}
