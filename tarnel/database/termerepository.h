#pragma once

#include "tarnel/database/elementrepository.h"

#include <functional>

namespace tarnel
{

struct TermeRecord {
    RecordId id = 0;
    RecordId document = 0;
    RecordId theme = 0; // its subject
    QString themeLabel; // read, never written
    QString terme;
    QString definition;
    QString langue; // looked up and added as a reference's labels are
    bool lematiser = false;
    bool majuscule = false;
    bool majusculeLettre1 = false;

    bool operator==(const TermeRecord &) const = default;
};

class TermeRepository : public ElementRepository
{
public:
    explicit TermeRepository(Connection &connection);

    Result<TermeRecord> get(RecordId id);
    // Oldest first.
    Result<std::vector<TermeRecord>> ofTheme(RecordId theme);
    Result<std::vector<TermeRecord>> ofDocument(RecordId document);
    // Every term of the base, one at a time.
    Outcome forEach(const std::function<void(TermeRecord &&)> &visit);

    // Refuses a blank word, and a term without Document or subject.
    Result<RecordId> add(const TermeRecord &terme);
    // All of them or none. Much faster than one `add` each, whose savepoint copies every page it touches.
    Outcome addAll(const std::vector<TermeRecord> &termes);
    Outcome update(const TermeRecord &terme); // all but its word and its Document

private:
    RecordId insert(const TermeRecord &terme);
};

} // namespace tarnel
