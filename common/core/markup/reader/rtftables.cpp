#include "common/core/markup/reader/rtftables.h"

#include <QRegularExpression>
#include <unordered_map>

namespace
{

int headingOfOutline(int level)
{
    return level <= 8 ? level + 1 : 0; // 9 is body text
}

std::optional<int> headingOfName(const QString &style)
{
    static const QRegularExpression heading("^(?:heading|titre|überschrift|título|titolo) ?([1-9])\\b",
        QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch match = heading.match(style);
    return match.hasMatch() ? std::optional(match.captured(1).toInt()) : std::nullopt;
}

} // namespace

bool RtfTables::apply(const RtfWord &word)
{
    static const std::unordered_map<std::string_view, void (*)(RtfTables &, int)> meanings = {
        { "mac",
            [](RtfTables &tables, int) {
                tables.m_isMacintosh = true;
                tables.m_page = macintoshPage;
            } },
        { "pc", [](RtfTables &tables, int) { tables.m_page = 437; } },
        { "pca", [](RtfTables &tables, int) { tables.m_page = 850; } },
        { "ansicpg", [](RtfTables &tables, int n) { tables.m_page = n > 0 ? n : westernPage; } },
        { "deff", [](RtfTables &tables, int n) { tables.m_defaultFont = n; } },
        { "fcharset", [](RtfTables &tables, int n) { tables.m_fontPage = pageOfCharset(n); } },
        { "cpg", [](RtfTables &tables, int n) { tables.m_fontPage = n; } },
        { "red", [](RtfTables &tables, int n) { tables.setColorPart(16, n); } },
        { "green", [](RtfTables &tables, int n) { tables.setColorPart(8, n); } },
        { "blue", [](RtfTables &tables, int n) { tables.setColorPart(0, n); } },
    };
    const auto found = meanings.find(word.name);
    if (found == meanings.end())
        return false;
    found->second(*this, word.number.value_or(0));
    return true;
}

void RtfTables::addFont(int number, const QString &name)
{
    // Many files name the font Symbol without telling its character set.
    m_fonts[number] = { name, isSymbolFont(name) ? symbolPage : m_fontPage };
    m_fontPage = 0;
}

void RtfTables::addColor()
{
    m_colors.push_back(std::exchange(m_color, std::nullopt));
}

void RtfTables::addStyle(const RtfFormat::Paragraph &format, const QString &name)
{
    m_styles[format.style]
        = { format.outlineLevel >= 0 ? headingOfOutline(format.outlineLevel) : headingOfName(name),
              format.basedOn };
}

QString RtfTables::decode(const QByteArray &bytes, int number) const
{
    const Font &used = font(number);
    return decodePage(bytes, used.page > 0 ? used.page : m_page, used.name);
}

QString RtfTables::decodeFontName(const QByteArray &bytes) const
{
    return decodePage(bytes, m_fontPage > 0 && m_fontPage != symbolPage ? m_fontPage : m_page);
}

QChar RtfTables::sign(QChar character, int number) const
{
    if (!isPrivateSign(character) || font(number).page != symbolPage)
        return character;
    return signOf(character.cell(), font(number).name);
}

bool RtfTables::isSign(QChar character, int number) const
{
    return isPrivateSign(character)
        || (character <= '~' && signOf(character.cell(), font(number).name) != character);
}

RtfLook RtfTables::look(const RtfFormat::Characters &format) const
{
    const bool hasColor = format.color > 0 && size_t(format.color) < m_colors.size();
    return { font(format.font).name, format.size, hasColor ? m_colors[format.color] : std::nullopt,
        format.bold, format.italic, format.underline, format.strike, format.raised };
}

RtfLook RtfTables::lookOfLetters(const RtfFormat::Characters &format) const
{
    RtfLook letters = look(format);
    for (const int number : { format.font, format.fontBefore, m_defaultFont }) {
        if (!isFontOfSigns(number)) {
            letters.font = font(number).name;
            return letters;
        }
    }
    letters.font.clear();
    return letters;
}

int RtfTables::heading(const RtfFormat::Paragraph &format) const
{
    if (format.outlineLevel >= 0)
        return headingOfOutline(format.outlineLevel);
    constexpr int longestChain = 32; // styles may be based on each other in a circle
    Style used = style(format.style);
    for (int step = 0; step < longestChain && !used.heading && used.basedOn >= 0; ++step)
        used = style(used.basedOn);
    return used.heading.value_or(0);
}

// Some files use the headings 1 to 9 without defining them.
RtfTables::Style RtfTables::style(int number) const
{
    const bool isHeading = number >= 1 && number <= 9;
    return m_styles.value(number, { isHeading ? std::optional(number) : std::nullopt });
}

const RtfTables::Font &RtfTables::font(int number) const
{
    static const Font unknown;
    const auto found = m_fonts.constFind(number < 0 ? m_defaultFont : number);
    return found == m_fonts.constEnd() ? unknown : *found;
}

void RtfTables::setColorPart(int shift, int value)
{
    m_color = (m_color.value_or(qRgb(0, 0, 0)) & ~(0xFFu << shift)) | (QRgb(value & 0xFF) << shift);
}
