#pragma once

#include "common/core/text.h"
#include "common/documents/recordlist.h"

#include <QHash>
#include <QSet>
#include <QStringList>
#include <algorithm>

// What the glossary and the bibliography have in common: the way they take values in, and the indexes by
// which they find their records.

// A text as look-ups compare it: whatever the letter case, and whichever apostrophe was typed.
QString folded(const QString &text);

// Finds records by one of their texts, compared as above. It keeps no text, only numbers; what it finds is
// still to be compared, since two texts may share one.
class TextIndex
{
public:
    void insert(const QString &text, RecordId id) { m_records.insert(number(text), id); }
    void remove(const QString &text, RecordId id) { m_records.remove(number(text), id); }
    void clear(qsizetype expected);

    // Calls visit(id) for each candidate, in no order.
    template <class Visit> void candidates(const QString &text, Visit visit) const
    {
        const auto [from, to] = m_records.equal_range(number(text));
        for (auto at = from; at != to; ++at)
            visit(*at);
    }

private:
    static size_t number(const QString &text);

    QMultiHash<size_t, RecordId> m_records;
};

// A value of one line, without the blanks around it.
void tidyLine(QString &value);

// The subject or theme that a record is filed under; there is always one.
void tidyRubrique(QString &name);
QString rubrique(QString name);

// A line of a file that gives no value leaves the field as it is.
inline void takeValue(QString &field, QString &&value)
{
    if (!value.isEmpty())
        field = std::move(value);
}

// Whether a file that yields no record is more than an empty one.
bool holdsText(const QByteArray &bytes);

QStringList inFrenchOrder(QStringList names);

inline std::vector<RecordId> sortedRecords(const QSet<RecordId> &records)
{
    std::vector<RecordId> ids(records.begin(), records.end());
    std::sort(ids.begin(), ids.end());
    return ids;
}

// In the order that `before` gives; equal ones stand as in the file.
template <class Before> std::vector<RecordId> sortedRecords(const QSet<RecordId> &records, Before before)
{
    std::vector<RecordId> ids = sortedRecords(records);
    std::stable_sort(ids.begin(), ids.end(), before);
    return ids;
}

// In French order of the text that each shows, which is worked out once.
template <class Text> std::vector<RecordId> sortedByText(const std::vector<RecordId> &records, Text text)
{
    std::vector<std::pair<QString, RecordId>> entries;
    entries.reserve(records.size());
    for (const RecordId id : records)
        entries.emplace_back(text(id), id);
    std::stable_sort(entries.begin(), entries.end(),
        [](const auto &one, const auto &other) { return frenchLess(one.first, other.first); });
    std::vector<RecordId> ids;
    ids.reserve(entries.size());
    for (const auto &entry : entries)
        ids.push_back(entry.second);
    return ids;
}
