#pragma once

#include <cstddef>
#include <vector>

// The records of a document in the order of its file. A record's id is its own as long as the
// document lives: it is never given to another record, so a list that carries ids can grow stale but
// never point to the wrong record.
using RecordId = int;

template <class Record> class RecordList
{
public:
    RecordId add(Record record)
    {
        m_records.push_back(std::move(record));
        m_present.push_back(true);
        ++m_count;
        return next() - 1;
    }
    void remove(RecordId id)
    {
        if (contains(id)) {
            m_records[place(id)] = Record();
            m_present[place(id)] = false;
            --m_count;
        }
    }
    // Replaces all records.
    void assign(std::vector<Record> records)
    {
        m_first = next();
        m_records = std::move(records);
        m_present.assign(m_records.size(), true);
        m_count = int(m_records.size());
    }

    bool contains(RecordId id) const { return id >= m_first && id < next() && m_present[place(id)]; }
    const Record &operator[](RecordId id) const { return m_records[place(id)]; }
    Record &operator[](RecordId id) { return m_records[place(id)]; }

    int count() const { return m_count; }
    // Every record that stands here has an id from first() on and smaller than next(), which is the one
    // that the next record will get.
    RecordId first() const { return m_first; }
    RecordId next() const { return m_first + RecordId(m_records.size()); }

    std::vector<Record> toVector() const
    {
        std::vector<Record> records;
        records.reserve(size_t(m_count));
        forEach([&](RecordId, const Record &record) { records.push_back(record); });
        return records;
    }

    // Calls visit(id, record) for each record, in order.
    template <class Visit> void forEach(Visit visit) const
    {
        for (size_t i = 0; i < m_records.size(); ++i)
            if (m_present[i])
                visit(m_first + RecordId(i), m_records[i]);
    }

private:
    std::size_t place(RecordId id) const { return std::size_t(id - m_first); }

    std::vector<Record> m_records;
    std::vector<bool> m_present;
    RecordId m_first = 0; // smaller ids belonged to records that assign() replaced
    int m_count = 0;
};
