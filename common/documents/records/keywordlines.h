#pragma once

#include "common/core/outcome.h"
#include "common/core/textencoding.h"

#include <span>
#include <vector>

// The notebook's own files are made of keyword lines: a keyword, one blank, and the value up to the end of
// the line. A few values may have further lines; these stand below as they were typed and reach to the next
// keyword line. A further line that would itself pass for a keyword line gets a TAB and a blank in front,
// which reading takes off again; a reader that does not know it skips it or shows it as text.

// The keywords of a format; its own enum numbers them.
using Keywords = std::span<const QByteArrayView>;

// In the places where the format has "-1" for a value that is not there.
inline QString noneIfMinusOne(QString value)
{
    static constexpr QStringView none = u"-1";
    if (value == none)
        value.clear();
    return value;
}

// The bytes of such a file. One that is no text is refused from its first block, however large it is.
Result<QByteArray> readKeywordFile(const QString &path, Keywords keywords);

// Whether a file that yields no record is more than an empty one.
bool holdsText(const QByteArray &bytes);

// The records that `read` finds in such a file. Any other text is refused with `refusal`: saving its document
// would put an empty one in the place of someone's letter.
template <class Read>
auto readRecordFile(const QString &path, Keywords keywords, Read read, const QString &refusal)
{
    using Records = Result<decltype(read(QByteArray()))>;
    const Result<QByteArray> bytes = readKeywordFile(path, keywords);
    if (!bytes)
        return Records::failed(bytes.reason());
    auto records = read(*bytes);
    return records.empty() && holdsText(*bytes) ? Records::failed(refusal) : Records(std::move(records));
}

class KeywordReader
{
public:
    KeywordReader(const QByteArray &file, Keywords keywords);

    // Goes on to the next keyword line; lines in between mean nothing.
    bool next();
    int keyword() const { return m_keyword; }
    qsizetype lineNumber() const; // from 1; counted on each call

    bool hasValue() const { return !m_value.trimmed().isEmpty(); }
    // The value of the line, without the blanks around it. Many values repeat those of the record before:
    // they share their memory.
    QString value();
    // The number that it begins with, 0 for none.
    int number() const;
    // The value with its further lines. When there are any, all stay as they were typed, except that empty
    // ones at the end do not count.
    QString longValue();
    // Every line below this one, up to the next record. That begins with the keyword `first` alone on its
    // line, with `second` and `third` on the two lines below it, of which the former may be damaged or
    // missing. Empty lines count.
    QString linesBefore(int first, int second, int third);

private:
    struct Value {
        QByteArrayView bytes;
        QString text;
    };

    QByteArrayView lineAt(qsizetype position) const;
    qsizetype behind(QByteArrayView line) const;
    int keywordOf(QByteArrayView line) const;
    QString withoutGuards(QByteArrayView lines) const;

    const EncodedText m_file;
    const QByteArrayView m_text;
    const Keywords m_keywords;
    qsizetype m_next = 0; // where the line below the current one starts
    int m_keyword = -1;
    QByteArrayView m_value;
    std::vector<Value> m_before; // the last one of each keyword
};

class KeywordWriter
{
public:
    explicit KeywordWriter(Keywords keywords)
        : m_keywords(keywords)
    {
    }

    void keyword(int keyword); // alone on its line
    void value(int keyword, const QString &value); // a line break in it becomes a blank
    void longValue(int keyword, const QString &value);
    // Further lines alone, below a keyword that has no value.
    void lines(const QString &text);

    QByteArray bytes() const;

private:
    void begin(int keyword);
    void furtherLines(QStringView lines);

    Keywords m_keywords;
    QString m_text;
};
