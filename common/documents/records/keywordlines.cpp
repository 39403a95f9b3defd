#include "common/documents/records/keywordlines.h"

#include "common/core/files.h"
#include "common/core/text.h"

#include <algorithm>
#include <cstring>

// Lines are looked at in the bytes of a file while it is read, and as text while it is written. What means
// something in them is ASCII, which is the same in both.

namespace
{

const QStringView guard = u"\t ";

template <class Text> Text withoutBlanksBefore(Text text)
{
    qsizetype from = 0;
    while (from < text.size() && text[from] == ' ')
        ++from;
    return text.sliced(from);
}

QByteArrayView withoutBlanks(QByteArrayView text)
{
    while (!text.isEmpty() && text.back() == ' ')
        text.chop(1);
    return withoutBlanksBefore(text);
}

// Only a blank ends a keyword, or the end of its line.
template <class Text> bool beginsWith(Text line, QByteArrayView keyword)
{
    const auto length = keyword.size();
    return line.size() >= length && line.front() == keyword.front()
        && std::equal(keyword.begin(), keyword.end(), line.begin())
        && (line.size() == length || line[length] == ' ');
}

// Which keyword the line begins with, -1 for none. Files mostly hold them in the order of the format, so the
// one that follows `before` is tried first.
template <class Text> int keywordAtStart(Text line, Keywords keywords, int before = -1)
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

bool holdsText(const QByteArray &bytes)
{
    return !decodeText(bytes).trimmed().isEmpty();
}

Result<QByteArray> readKeywordFile(const QString &path, Keywords keywords)
{
    const qint64 blockSize = 64 * 1024;
    // A null byte alone proves nothing: the user may have pasted one into a text.
    const auto start = readFileStart(path, blockSize);
    if (start && start->contains('\0') && !KeywordReader(*start, keywords).next())
        return Result<QByteArray>::failed("Ce fichier n'est pas un fichier texte");
    return readFile(path);
}

KeywordReader::KeywordReader(const QByteArray &file, Keywords keywords)
    : m_file(withLf(file))
    , m_text(m_file.bytes())
    , m_keywords(keywords)
    , m_before(keywords.size())
{
}

QByteArrayView KeywordReader::lineAt(qsizetype position) const
{
    const QByteArrayView rest = m_text.sliced(position);
    const void *const end = rest.isEmpty() ? nullptr : std::memchr(rest.data(), '\n', size_t(rest.size()));
    return end ? rest.first(static_cast<const char *>(end) - rest.data()) : rest;
}

// Where the line after this one starts. The last line of a file may lack its end.
qsizetype KeywordReader::behind(QByteArrayView line) const
{
    return std::min<qsizetype>(line.end() - m_text.begin() + 1, m_text.size());
}

int KeywordReader::keywordOf(QByteArrayView line) const
{
    return keywordAtStart(withoutBlanksBefore(line), m_keywords, m_keyword);
}

bool KeywordReader::next()
{
    while (m_next < m_text.size()) {
        const QByteArrayView line = lineAt(m_next);
        m_next = behind(line);
        m_keyword = keywordOf(line);
        if (m_keyword < 0)
            continue;
        m_value = withoutBlanksBefore(line).sliced(m_keywords[size_t(m_keyword)].size());
        if (!m_value.isEmpty())
            m_value = m_value.sliced(1);
        return true;
    }
    return false;
}

qsizetype KeywordReader::lineNumber() const
{
    return 1 + std::count(m_text.begin(), m_value.begin(), '\n');
}

QString KeywordReader::value()
{
    const QByteArrayView bytes = withoutBlanks(m_value);
    if (bytes.isEmpty())
        return {};
    Value &before = m_before[size_t(m_keyword)];
    if (bytes != before.bytes)
        before = { bytes, m_file.decoded(bytes) };
    return before.text;
}

int KeywordReader::number() const
{
    const QByteArrayView digits = withoutBlanks(m_value);
    int number = 0;
    for (const char c : digits) {
        if (!isAsciiDigit(c) || digits.size() > 9) // not as programs write it
            return int(std::clamp(numericValue(m_file.decoded(digits)), -1e9, 1e9));
        number = 10 * number + (c - '0');
    }
    return number;
}

QString KeywordReader::longValue()
{
    const auto begin = m_next;
    auto end = begin; // of the last line that is not empty
    while (m_next < m_text.size()) {
        const QByteArrayView line = lineAt(m_next);
        if (keywordOf(line) >= 0)
            break;
        if (!line.isEmpty())
            end = m_next + line.size();
        m_next = behind(line);
    }
    if (end == begin)
        return value();
    return m_file.decoded(m_value) + u'\n' + withoutGuards(m_text.sliced(begin, end - begin));
}

QString KeywordReader::linesBefore(int first, int second, int third)
{
    const auto isAt = [this](int keyword, qsizetype position) {
        return beginsWith(withoutBlanksBefore(lineAt(position)), m_keywords[size_t(keyword)]);
    };
    const auto begin = m_next;
    while (m_next < m_text.size()) {
        const QByteArrayView line = lineAt(m_next);
        const auto below = behind(line);
        if (withoutBlanks(line) == m_keywords[size_t(first)]
            && (isAt(second, below) || isAt(third, below) || isAt(third, behind(lineAt(below)))))
            break;
        m_next = below;
    }
    const QByteArrayView lines = m_text.sliced(begin, m_next - begin);
    return withoutGuards(lines.endsWith('\n') ? lines.chopped(1) : lines);
}

QString KeywordReader::withoutGuards(QByteArrayView lines) const
{
    const QString text = m_file.decoded(lines);
    if (!lines.contains('\t'))
        return text;
    QString result;
    result.reserve(text.size());
    for (QStringView line : QStringView(text).split(u'\n')) {
        if (line.startsWith(guard) && looksLikeKeyword(line, m_keywords))
            line = line.sliced(guard.size());
        result += line;
        result += u'\n';
    }
    result.chop(1);
    return result;
}

void KeywordWriter::begin(int keyword)
{
    m_text += QLatin1StringView(m_keywords[size_t(keyword)]);
}

void KeywordWriter::keyword(int keyword)
{
    begin(keyword);
    m_text += u'\n';
}

void KeywordWriter::value(int keyword, const QString &value)
{
    begin(keyword);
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
    begin(keyword);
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
        const auto found = lines.indexOf(u'\n', from);
        const auto end = found < 0 ? lines.size() : found;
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
