#pragma once

#include "common/documents/recordlist.h"

#include <QHash>
#include <QSet>
#include <QStringList>
#include <algorithm>

// What the glossary and the bibliography have in common: the way they take values in, and the indexes by
// which they find their records.

// A text as look-ups compare it: whatever the letter case, and whichever apostrophe was typed.
QString folded(const QString &text);

// A value of one line, without the blanks around it.
void tidyLine(QString &value);

// The subject or theme that a record is filed under; there is always one.
QString rubrique(const QString &name);

// A line of a file that gives no value leaves the field as it is.
inline void takeValue(QString &field, const QString &value)
{
    if (!value.isEmpty())
        field = value;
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

inline std::vector<RecordId> sortedValues(const QMultiHash<QString, RecordId> &index, const QString &key)
{
    std::vector<RecordId> ids;
    const auto [from, to] = index.equal_range(key);
    for (auto at = from; at != to; ++at)
        ids.push_back(*at);
    std::sort(ids.begin(), ids.end());
    return ids;
}
