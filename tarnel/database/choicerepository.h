#pragma once

#include "tarnel/database/records.h"

namespace tarnel
{

// A table of labels that all Documents share. Labels are trimmed, and found without regard to letter case.
class ChoiceRepository : public Repository
{
public:
    ChoiceRepository(Connection &connection, Choice table);

    Result<Labels> list(); // oldest first
    Result<Label> newest(); // id 0 when the table is empty
    Result<QString> label(RecordId id); // empty when there is no such row
    Found find(const QString &label);

    // The row of this label, added when it is not there yet. A blank label is refused.
    Result<AddedLabel> add(const QString &label);
    // What a row stores for a label that may be blank: -1 for none, else the id that `add` gives.
    Result<RecordId> numberFor(const QString &label);
    Outcome rename(RecordId id, const QString &label);
    // Writes the label that this is, letter case aside, as it stands here.
    Outcome respell(const QString &label);
    // The references that name it then have an empty field.
    Outcome remove(RecordId id);

private:
    Choice m_table;
};

struct ModeleRecord {
    RecordId id = 0;
    QString nom;
    QString texte;

    bool operator==(const ModeleRecord &) const = default;
};

// The models of references: a choice table whose rows also have a text.
class ModeleRepository : public ChoiceRepository
{
public:
    explicit ModeleRepository(Connection &connection);

    Result<std::vector<ModeleRecord>> all(); // oldest first
    Outcome setText(RecordId id, const QString &texte);
    // Adds the model, or gives its namesake this text.
    Result<AddedLabel> store(const QString &nom, const QString &texte);
};

} // namespace tarnel
