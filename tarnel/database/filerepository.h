#pragma once

#include "tarnel/database/records.h"

namespace tarnel
{

// Where the file of a media element is, and what it told of itself when it was last read.
struct ReferenceFichier {
    RecordId id = 0;
    RecordId document = 0;
    QString nom, localisation, libelleSupport;
    int typeDrive = 0;
    QString date, heure, tailleKo;
    QString version, copyright, product, societe;

    QString path() const; // empty without a name
    bool operator==(const ReferenceFichier &) const = default;
};

// These rows come and go with their elements: MediaRepository is the way to them.
class FileRepository : public Repository
{
public:
    using Repository::Repository;

    // Nothing when there is no such row.
    Result<std::optional<ReferenceFichier>> find(RecordId id);
    // Reads the facts of the file. Fails with "Fichier inexistant : " and the path when there is none.
    Result<RecordId> add(RecordId document, const QString &path);
    // Reads them again. A file that cannot be read keeps those that were recorded.
    Outcome refresh(ReferenceFichier file);
    Outcome remove(RecordId id);
};

} // namespace tarnel
