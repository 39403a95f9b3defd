#include "common/core/markup/reader/rtflists.h"

#include "common/core/markup/codepages.h"

#include <algorithm>
#include <unordered_map>

namespace
{

constexpr int highestStart = 32'767;

QString roman(int number)
{
    static const std::pair<int, const char *> digits[]
        = { { 1000, "M" }, { 900, "CM" }, { 500, "D" }, { 400, "CD" }, { 100, "C" }, { 90, "XC" },
              { 50, "L" }, { 40, "XL" }, { 10, "X" }, { 9, "IX" }, { 5, "V" }, { 4, "IV" }, { 1, "I" } };
    QString text;
    for (const auto &[value, digit] : digits)
        for (; number >= value; number -= value)
            text += digit;
    return text;
}

// Z is followed by AA, BB…
QString letters(int number)
{
    return QString((number - 1) / 26 + 1, QChar('A' + (number - 1) % 26));
}

QString spelled(int number, int counting)
{
    const bool isRoman = number >= 1 && number < 4000;
    const bool isLetters = number >= 1 && number <= 30 * 26;
    if (counting == RtfLists::None || counting == RtfLists::Bullet)
        return {};
    if (counting == RtfLists::UpperRoman && isRoman)
        return roman(number);
    if (counting == RtfLists::LowerRoman && isRoman)
        return roman(number).toLower();
    if (counting == RtfLists::UpperLetter && isLetters)
        return letters(number);
    if (counting == RtfLists::LowerLetter && isLetters)
        return letters(number).toLower();
    return QString::number(number).rightJustified(counting == RtfLists::TwoDigits ? 2 : 1, '0');
}

// Most bullets are bytes of a font of signs, which mean nothing outside it.
QString bullet(const QString &text)
{
    const QChar sign = text.isEmpty() ? QChar() : text.front();
    const bool standsAlone
        = QStringView(u"-*+o").contains(sign) || (sign >= u'\u2000' && !isPrivateSign(sign));
    return standsAlone ? text : "•";
}

} // namespace

void RtfLists::applyInTable(const RtfWord &word)
{
    const int number = word.number.value_or(0);
    if (word.name == "list") {
        m_lists.emplace_back();
        m_override.reset();
    } else if (word.name == "listoverride") {
        m_override.emplace();
    } else if (m_override) {
        if (word.name == "listid")
            m_override->list = number;
        else if (word.name == "lfolevel" && m_override->starts.size() < levelCount)
            m_override->starts.emplace_back();
        else if (word.name == "levelstartat" && !m_override->starts.empty())
            m_override->starts.back() = std::clamp(number, 0, highestStart);
        else if (word.name == "ls")
            m_overrides[number] = *m_override;
    } else if (word.name == "listid" && !m_lists.empty()) {
        m_listsById[number] = m_lists.size() - 1;
    } else if (word.name == "listlevel" && !m_lists.empty()) {
        m_lists.back().levels.emplace_back();
    } else if (Level *level = levelBeingRead()) {
        if (word.name == "levelnfc" || word.name == "levelnfcn")
            level->counting = number;
        else if (word.name == "levelstartat")
            level->start = std::clamp(number, 0, highestStart);
    }
}

void RtfLists::setLevelText(const QString &text)
{
    if (Level *level = levelBeingRead(); level && !text.isEmpty())
        level->text = text.mid(1, text.front().cell()); // it begins with its length
}

RtfLists::Level *RtfLists::levelBeingRead()
{
    return m_override || m_lists.empty() || m_lists.back().levels.empty() ? nullptr
                                                                          : &m_lists.back().levels.back();
}

int RtfLists::beginNumbering()
{
    m_numberings.emplace_back();
    return int(m_numberings.size()) - 1;
}

bool RtfLists::applyToNumbering(const RtfWord &word)
{
    static const std::unordered_map<std::string_view, Counting> countings
        = { { "pndec", Decimal }, { "pnucrm", UpperRoman }, { "pnlcrm", LowerRoman },
              { "pnucltr", UpperLetter }, { "pnlcltr", LowerLetter } };
    if (m_numberings.empty() || !word.name.starts_with("pn"))
        return false;
    Numbering &numbering = m_numberings.back();
    const int number = word.number.value_or(1);
    if (const auto found = countings.find(word.name); found != countings.end()) {
        numbering.counting = found->second;
    } else if (word.name == "pnstart") {
        numbering.start = std::clamp(number, 0, highestStart);
    } else if (word.name == "pnlvlblt" || (word.name == "pnlvl" && number == 11)) {
        numbering.kind = Numbering::Bullets;
    } else if (word.name == "pnlvlcont") {
        numbering.kind = Numbering::Unnumbered;
    } else if (word.name == "pnlvl" && number >= 1 && number <= levelCount) {
        numbering.kind = Numbering::Outline;
        numbering.level = number - 1;
    } else {
        return false;
    }
    return true;
}

void RtfLists::setTextBefore(const QString &text)
{
    if (!m_numberings.empty())
        m_numberings.back().before = text.left(32);
}

void RtfLists::setTextAfter(const QString &text)
{
    if (!m_numberings.empty())
        m_numberings.back().after = text.left(32);
}

QString RtfLists::nextLabel(const RtfFormat::Paragraph &format)
{
    if (const auto entry = m_overrides.find(format.list); entry != m_overrides.end() && format.list > 0)
        return nextInList(*entry, format.listLevel).trimmed();
    if (format.numbering >= 0)
        return nextInNumbering(m_numberings[format.numbering]).trimmed();
    m_running.reset();
    return {};
}

QString RtfLists::nextInList(Override &entry, int level)
{
    if (!m_listsById.contains(entry.list))
        return {};
    List &list = m_lists[m_listsById[entry.list]];
    const int levels = std::min(int(list.levels.size()), levelCount);
    if (level >= levels)
        return {};
    int start = list.levels[level].start;
    if (size_t(level) < entry.starts.size() && entry.starts[level]) {
        start = *std::exchange(entry.starts[level], std::nullopt);
        list.counters[level].reset();
    }
    count(list.counters, level, start);
    if (list.levels[level].counting == Bullet)
        return bullet(list.levels[level].text);
    QString label;
    for (const QChar c : std::as_const(list.levels[level].text)) {
        if (const int shown = c.unicode(); shown < levels)
            label += spelled(
                list.counters[shown].value_or(list.levels[shown].start), list.levels[shown].counting);
        else if (c >= ' ')
            label += c;
    }
    return label;
}

QString RtfLists::nextInNumbering(const Numbering &numbering)
{
    if (numbering.kind == Numbering::Unnumbered)
        return {};
    if (numbering.kind == Numbering::Bullets)
        return bullet(numbering.before);
    int number = 0;
    if (numbering.kind == Numbering::Outline) {
        number = count(m_outline, numbering.level, numbering.start);
    } else {
        number = m_runningNumber = m_running == numbering ? m_runningNumber + 1 : numbering.start;
        m_running = numbering;
    }
    return numbering.before + spelled(number, numbering.counting) + numbering.after;
}

// The levels below begin anew.
int RtfLists::count(Counters &counters, int level, int start)
{
    std::fill(counters.begin() + level + 1, counters.end(), std::nullopt);
    counters[level] = counters[level] ? *counters[level] + 1 : start;
    return *counters[level];
}
