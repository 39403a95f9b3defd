#include "common/documents/keywordlines.h"

#include "common/core/text.h"
#include "common/core/textencoding.h"

#include <algorithm>
#include <cstring>

namespace
{

const QStringView guard = u"\t ";

// Where a character of the ASCII set stands next, the size of the text for none. Files can hold millions of
// lines, and no other search is as fast as the one for a byte; it may hit half of another character.
qsizetype find(QStringView text, char character, qsizetype from)
{
    const char *const begin = reinterpret_cast<const char *>(text.utf16());
    const char *const end = begin + text.size() * qsizetype(sizeof(char16_t));
    const char *at = begin + from * qsizetype(sizeof(char16_t));
    while (const void *const hit = std::memchr(at, character, size_t(end - at))) {
        at = static_cast<const char *>(hit);
        const qsizetype position = (at - begin) / qsizetype(sizeof(char16_t));
        if (text[position] == character)
            return position;
        ++at;
    }
    return text.size();
}

QStringView withoutBlanksBefore(QStringView text)
{
    qsizetype from = 0;
    while (from < text.size() && text[from] == u' ')
        ++from;
    return text.sliced(from);
}

QStringView withoutBlanks(QStringView text)
{
    while (!text.isEmpty() && text.back() == u' ')
        text.chop(1);
    return withoutBlanksBefore(text);
}

// Only a blank ends a keyword, or the end of its line. What follows that line may stand in the text too.
bool beginsWith(QStringView text, QStringView keyword)
{
    const auto length = keyword.size();
    return text.size() >= length && text.front() == keyword.front()
        && (text.size() == length || text[length] == u' ' || text[length] == u'\n')
        && std::memcmp(text.utf16(), keyword.utf16(), size_t(length) * sizeof(char16_t)) == 0;
}

// Which keyword the line begins with, -1 for none. Files mostly hold them in the order of the format, so the
// one that follows `before` is tried first.
int keywordAtStart(QStringView line, Keywords keywords, int before = -1)
{
    const size_t likely = size_t(before + 1);
    if (likely < keywords.size() && beginsWith(line, keywords[likely]))
        return int(likely);
    for (size_t i = 0; i < keywords.size(); ++i)
        if (beginsWith(line, keywords[i]))
            return int(i);
    return -1;
}

// Whether a further line could be taken for a keyword line, now or with a guard already in front of it.
bool looksLikeKeyword(QStringView line, Keywords keywords)
{
    while (line.startsWith(u' ') || line.startsWith(u'\t'))
        line = line.sliced(1);
    return keywordAtStart(line, keywords) >= 0;
}

// Texts in memory end their lines with LF, but what was pasted may not.
QString withLineFeeds(const QString &text)
{
    QString result = text;
    if (result.contains(u'\r'))
        result.replace("\r\n", "\n").replace('\r', '\n');
    return result;
}

} // namespace

QStringView KeywordReader::lineAt(qsizetype position) const
{
    return m_text.sliced(position, find(m_text, '\n', position) - position);
}

int KeywordReader::keywordOf(QStringView line) const
{
    return keywordAtStart(withoutBlanksBefore(line), m_keywords, m_keyword);
}

bool KeywordReader::next()
{
    while (m_next < m_text.size()) {
        const QStringView rest = withoutBlanksBefore(m_text.sliced(m_next));
        m_keyword = keywordAtStart(rest, m_keywords, m_keyword);
        const auto length = m_keyword < 0 ? 0 : m_keywords[size_t(m_keyword)].size();
        const auto begin = m_text.size() - rest.size() + length;
        const QStringView behind = lineAt(begin);
        m_next = begin + behind.size() + 1;
        if (m_keyword >= 0) {
            m_value = behind.isEmpty() ? behind : behind.sliced(1);
            return true;
        }
    }
    return false;
}

QString KeywordReader::value(const QString &likely) const
{
    const QStringView value = withoutBlanks(m_value);
    return value == likely ? likely : value.toString();
}

int KeywordReader::number() const
{
    const QStringView digits = withoutBlanks(m_value);
    int number = 0;
    for (const QChar c : digits) {
        if (c < u'0' || c > u'9' || digits.size() > 9) // not as programs write it
            return int(std::clamp(numericValue(digits.toString()), -1e9, 1e9));
        number = 10 * number + (c.unicode() - u'0');
    }
    return number;
}

QString KeywordReader::longValue()
{
    const auto begin = m_next;
    auto end = begin; // behind the last line that is not empty
    while (m_next < m_text.size()) {
        if (keywordOf(m_text.sliced(m_next)) >= 0)
            break;
        const QStringView line = lineAt(m_next);
        m_next += line.size() + 1;
        if (!line.isEmpty())
            end = m_next;
    }
    if (end == begin)
        return value();
    return m_value.toString() + u'\n' + withoutGuards(m_text.sliced(begin, end - 1 - begin));
}

QString KeywordReader::linesBefore(int first, int second)
{
    const auto begin = std::min(m_next, m_text.size()); // the last line of a file may lack its end
    while (m_next < m_text.size()) {
        const QStringView line = lineAt(m_next);
        const auto following = m_next + line.size() + 1;
        if (withoutBlanks(line) == m_keywords[size_t(first)] && following < m_text.size()
            && beginsWith(withoutBlanksBefore(lineAt(following)), m_keywords[size_t(second)]))
            break;
        m_next = following;
    }
    const auto end = std::min(m_next, m_text.size());
    if (end == begin)
        return {};
    const QStringView lines = m_text.sliced(begin, end - begin);
    return withoutGuards(lines.endsWith(u'\n') ? lines.chopped(1) : lines);
}

QString KeywordReader::withoutGuards(QStringView lines) const
{
    if (find(lines, '\t', 0) == lines.size())
        return lines.toString();
    QString result;
    result.reserve(lines.size());
    for (QStringView line : lines.split(u'\n')) {
        if (line.startsWith(guard) && looksLikeKeyword(line, m_keywords))
            line = line.sliced(guard.size());
        result += line;
        result += u'\n';
    }
    result.chop(1);
    return result;
}

void KeywordWriter::keyword(int keyword)
{
    m_text += m_keywords[size_t(keyword)];
    m_text += u'\n';
}

void KeywordWriter::value(int keyword, const QString &value)
{
    m_text += m_keywords[size_t(keyword)];
    m_text += u' ';
    m_text += oneLine(value);
    m_text += u'\n';
}

void KeywordWriter::longValue(int keyword, const QString &value)
{
    const QString text = withLineFeeds(value);
    QStringView rest = text;
    while (rest.endsWith(u'\n'))
        rest.chop(1);
    const auto end = rest.indexOf(u'\n');
    m_text += m_keywords[size_t(keyword)];
    m_text += u' ';
    m_text += end < 0 ? rest : rest.first(end);
    m_text += u'\n';
    if (end >= 0)
        furtherLines(rest.sliced(end + 1));
}

void KeywordWriter::lines(const QString &text)
{
    furtherLines(withLineFeeds(text));
}

void KeywordWriter::furtherLines(QStringView lines)
{
    for (qsizetype from = 0; from <= lines.size();) {
        const auto end = find(lines, '\n', from);
        const QStringView line = lines.sliced(from, end - from);
        if (looksLikeKeyword(line, m_keywords))
            m_text += guard;
        m_text += line;
        m_text += u'\n';
        from = end + 1;
    }
}

QByteArray KeywordWriter::bytes() const
{
    return encodeText(m_text, TextKind::Keywords);
}
