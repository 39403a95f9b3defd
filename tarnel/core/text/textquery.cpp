#include "tarnel/core/text/textquery.h"

#include "common/core/text.h"

#include <QTextCursor>
#include <QTextDocument>
#include <ranges>
#include <vector>

namespace tarnel
{

namespace
{

bool isInsideWord(const QString &text, qsizetype position)
{
    const auto isWordPart
        = [](QChar character) { return character.isLetterOrNumber() || character.isMark(); };
    return position > 0 && position < text.size() && isWordPart(text[position - 1])
        && isWordPart(text[position]);
}

// A query and a text, made comparable once for all their occurrences.
class Scan
{
public:
    Scan(const TextQuery &query, const QString &searched)
        : m_query(query)
        , m_wanted(withTypedSigns(query.text))
        , m_searched(withTypedSigns(searched))
    {
    }

    std::optional<int> next(qsizetype from) const
    {
        const Qt::CaseSensitivity letters = m_query.matchCase ? Qt::CaseSensitive : Qt::CaseInsensitive;
        while (!m_wanted.isEmpty()) {
            const qsizetype start = m_searched.indexOf(m_wanted, from, letters);
            if (start < 0)
                break;
            if (!m_query.wholeWord
                || (!isInsideWord(m_searched, start) && !isInsideWord(m_searched, start + m_wanted.size())))
                return int(start);
            from = start + 1;
        }
        return {};
    }

private:
    const TextQuery &m_query;
    const QString m_wanted, m_searched;
};

} // namespace

std::optional<int> TextQuery::findIn(const QString &searched, int from) const
{
    return Scan(*this, searched).next(from);
}

// A unit has no frames or tables, so its positions are those of its raw text.
std::optional<int> TextQuery::findIn(const QTextDocument &unit, int from) const
{
    return findIn(unit.toRawText(), from);
}

bool TextQuery::isSelectedBy(const QTextCursor &cursor) const
{
    const int start = cursor.selectionStart();
    return cursor.selectionEnd() - start == text.size() && findIn(*cursor.document(), start) == start;
}

void replaceSelection(QTextCursor &cursor, const QString &replacement)
{
    const int start = cursor.selectionStart(), end = cursor.selectionEnd();
    cursor.beginEditBlock(); // or Qt would join it to the undo step before
    QTextCursor old = cursor;
    old.setPosition(start + 1);
    const QTextCharFormat format = old.charFormat();
    // Behind the old text, which goes afterwards: in its place Qt would push a caret that stands in front of
    // it on with the new one.
    cursor.setPosition(end);
    cursor.insertText(withoutControls(replacement), format);
    old.setPosition(start);
    old.setPosition(end, QTextCursor::KeepAnchor);
    old.removeSelectedText();
    cursor.endEditBlock();
}

int replaceAll(QTextDocument &unit, const TextQuery &query, const QString &replacement, int from)
{
    const int length = int(query.text.size());
    const Scan scan(query, unit.toRawText());
    std::vector<int> starts;
    for (std::optional<int> start = scan.next(from); start; start = scan.next(*start + length))
        starts.push_back(*start);

    // From the end, so that the places still to come stay where they were found.
    QTextCursor cursor(&unit);
    cursor.beginEditBlock();
    for (const int start : starts | std::views::reverse) {
        cursor.setPosition(start);
        cursor.setPosition(start + length, QTextCursor::KeepAnchor);
        replaceSelection(cursor, replacement);
    }
    cursor.endEditBlock();
    return int(starts.size());
}

} // namespace tarnel
