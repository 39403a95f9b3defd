#pragma once

#include "tarnel/database/elementrepository.h"

#include <functional>

namespace tarnel
{

// A reference of the bibliography, with the texts of its labels in the place of their ids.
struct ReferenceRecord {
    RecordId id = 0;
    RecordId document = 0;
    RecordId theme = 0;
    QString themeLabel; // read, never written
    QString reference; // the key
    bool norme = false; // `auteur` names a norm
    QString titre, volume, pays, pages, date, annee, nombrePages, nombreTomes, motsCles, notes;
    // Storing looks each up in its choice table and adds it when it is absent; blank means none.
    QString auteur, revue, edition, genre, langue, isbn;
    // The name of its model. A name that no model has is stored as none.
    QString modele;

    bool operator==(const ReferenceRecord &) const = default;
};

class ReferenceRepository : public ElementRepository
{
public:
    explicit ReferenceRepository(Connection &connection);

    Result<ReferenceRecord> get(RecordId id);
    // In this order, without those that are not there.
    Result<std::vector<ReferenceRecord>> present(const std::vector<RecordId> &ids);
    Result<bool> isEmpty(); // the whole base has none
    // Oldest first.
    Result<std::vector<ReferenceRecord>> ofTheme(RecordId theme);
    Result<std::vector<ReferenceRecord>> ofDocument(RecordId document);
    // Every reference of the base, one at a time.
    Outcome forEach(const std::function<void(ReferenceRecord &&)> &visit);
    // The years and the ISBNs of the whole base's references, each once, none empty.
    Result<QStringList> annees();
    Result<QStringList> isbns();

    // Labels and row in one transaction. Neither checks the key.
    Result<RecordId> add(const ReferenceRecord &reference);
    Outcome update(const ReferenceRecord &reference); // it stays in its Document
    // All of them or none. Much faster than one `add` each, whose savepoint copies every page it touches.
    Outcome addAll(const std::vector<ReferenceRecord> &references);

private:
    RecordId insert(const ReferenceRecord &reference);
};

} // namespace tarnel
