#pragma once

#include <optional>
#include <vector>

// The records of a document in the order of its file. A record's number is its own as long as the
// document lives: it is never given to another record, so a list that carries numbers can grow stale but
// never point to the wrong record.
using RecordId = int;

template <class Record> class RecordList
{
public:
    RecordId add(Record record)
    {
        m_records.emplace_back(std::move(record));
        ++m_count;
        return next() - 1;
    }
    void remove(RecordId id)
    {
        if (contains(id)) {
            m_records[place(id)].reset();
            --m_count;
        }
    }
    void clear()
    {
        m_first = next();
        m_records.clear();
        m_count = 0;
    }

    bool contains(RecordId id) const
    {
        return id >= m_first && id < next() && m_records[place(id)].has_value();
    }
    const Record &operator[](RecordId id) const { return *m_records[place(id)]; }
    Record &operator[](RecordId id) { return *m_records[place(id)]; }

    int count() const { return m_count; }
    // The number that the next record will get: every record that stands here now has a smaller one.
    RecordId next() const { return m_first + RecordId(m_records.size()); }
    void reserve(size_t records) { m_records.reserve(records); }

    // Calls visit(id, record) for each record, in order.
    template <class Visit> void forEach(Visit visit) const
    {
        for (size_t i = 0; i < m_records.size(); ++i)
            if (m_records[i])
                visit(m_first + RecordId(i), *m_records[i]);
    }

private:
    size_t place(RecordId id) const { return size_t(id - m_first); }

    std::vector<std::optional<Record>> m_records;
    RecordId m_first = 0; // the numbers before it belonged to records that were cleared away
    int m_count = 0;
};
