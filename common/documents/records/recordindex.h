#pragma once

#include "common/core/text.h"
#include "common/documents/records/recordlist.h"

#include <QHash>
#include <QSet>
#include <QStringList>
#include <algorithm>

// What the glossary and the bibliography have in common: the way they take values in, and the indexes by
// which they find their records.

// A text as look-ups compare it: whatever the letter case, and whichever apostrophe was typed.
QString folded(const QString &text);

// Finds records by one of their texts, compared as above. It keeps hashes, not texts; what it finds is
// still to be compared, since two texts may share a hash.
class TextIndex
{
public:
    void insert(const QString &text, RecordId id) { m_records.insert(hash(text), id); }
    void remove(const QString &text, RecordId id) { m_records.remove(hash(text), id); }
    void clear(qsizetype expected);

    // Calls visit(id) for each candidate, in no order.
    template <class Visit> void candidates(const QString &text, Visit visit) const
    {
        const auto [from, to] = m_records.equal_range(hash(text));
        for (auto at = from; at != to; ++at)
            visit(*at);
    }

private:
    static size_t hash(const QString &text); // FNV-1a of the folded text

    QMultiHash<size_t, RecordId> m_records;
};

QStringList inFrenchOrder(QStringList names);

// The records of an open document. Each is filed under its subject or theme, and found there by its word or
// key, once `enter` was called; these two texts change only between `leave` and `enter`. A subject or theme
// can stand here without any record.
template <class Record> class FiledRecords : public RecordList<Record>
{
public:
    FiledRecords(QString Record::*rubrique, QString Record::*name)
        : m_rubrique(rubrique)
        , m_name(name)
    {
    }

    // Replaces all records; none is entered yet.
    void assign(std::vector<Record> records)
    {
        m_rubriques.clear();
        m_names.clear(qsizetype(records.size()));
        RecordList<Record>::assign(std::move(records));
    }
    void enter(RecordId id)
    {
        m_rubriques[(*this)[id].*m_rubrique].insert(id);
        m_names.insert((*this)[id].*m_name, id);
    }
    void leave(RecordId id)
    {
        m_rubriques[(*this)[id].*m_rubrique].remove(id);
        m_names.remove((*this)[id].*m_name, id);
    }
    RecordId addEntered(Record record)
    {
        const RecordId id = this->add(std::move(record));
        enter(id);
        return id;
    }
    void removeEntered(RecordId id)
    {
        leave(id);
        this->remove(id);
    }

    QStringList rubriques() const { return inFrenchOrder(m_rubriques.keys()); }
    int rubriqueCount() const { return int(m_rubriques.size()); }
    bool hasRubrique(const QString &rubrique) const { return m_rubriques.contains(rubrique); }
    void addRubrique(const QString &rubrique) { m_rubriques[rubrique]; }
    void removeRubrique(const QString &rubrique) // with all its records
    {
        for (const RecordId id : under(rubrique))
            removeEntered(id);
        m_rubriques.remove(rubrique);
    }

    QSet<RecordId> under(const QString &rubrique) const { return m_rubriques.value(rubrique); }
    // Exactly this name under exactly this rubrique; files may bring several.
    std::vector<RecordId> find(const QString &name, const QString &rubrique) const
    {
        return matches(name,
            [&](const Record &record) { return record.*m_name == name && record.*m_rubrique == rubrique; });
    }
    // Under every rubrique, whatever the letter case.
    std::vector<RecordId> findFolded(const QString &name) const
    {
        const QString wanted = folded(name);
        return matches(wanted, [&](const Record &record) { return folded(record.*m_name) == wanted; });
    }

private:
    template <class Matches> std::vector<RecordId> matches(const QString &name, Matches isMatch) const
    {
        std::vector<RecordId> found;
        m_names.candidates(name, [&](RecordId id) {
            if (isMatch((*this)[id]))
                found.push_back(id);
        });
        std::sort(found.begin(), found.end());
        return found;
    }

    QString Record::*m_rubrique;
    QString Record::*m_name;
    QHash<QString, QSet<RecordId>> m_rubriques;
    TextIndex m_names;
};

// A value of one line, without the blanks around it.
void tidyLine(QString &value);

// Where a term without a subject, or a reference without a theme, is filed.
inline const QString rubriqueDivers = "Divers";

// The subject or theme that a record is filed under; there is always one.
void tidyRubrique(QString &name);
QString rubrique(QString name);

// A line of a file that gives no value leaves the field as it is.
inline void takeValue(QString &field, QString &&value)
{
    if (!value.isEmpty())
        field = std::move(value);
}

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
