#pragma once

#include "tarnel/database/records.h"

namespace tarnel
{

struct DocumentRecord {
    RecordId id = 0;
    RecordId style = 0; // its default style; below 1 when it has none
    QString titre, sujet, auteur, manager, organisation, categorie, motsCles, commentaire, version;
    QString dateCreation, dateModification; // dd/mm/yyyy

    bool operator==(const DocumentRecord &) const = default;
};

class DocumentRepository : public Repository
{
public:
    using Repository::Repository;

    Result<std::vector<DocumentRecord>> all(); // by id
    Result<int> count();
    Result<bool> contains(RecordId id);
    Result<DocumentRecord> get(RecordId id);
    // The first one of this title, letter case aside.
    Found find(const QString &titre);

    // One transaction: a default style of its own, the row with today's two dates, the default appearance of
    // its tree. A blank title is refused.
    Result<RecordId> add(const DocumentRecord &document);
    // The nine properties, and today as the date of modification.
    Outcome update(const DocumentRecord &document);
    Outcome setStyle(RecordId id, RecordId style);
    // With all its rows in every table, and those of its styles that nothing else names.
    Outcome remove(RecordId id);
};

} // namespace tarnel
