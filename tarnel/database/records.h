#pragma once

#include "common/core/outcome.h"
#include "common/documents/records/recordlist.h"

#include <QString>
#include <optional>
#include <vector>

// What all repositories have in common. They take and return records and show nothing. The reason of a
// failure is a whole message, the sentence and below it the cause: succeeded() shows it.
// Records are known by their ids, which start at 1. Reading or changing a row that is not there fails;
// deleting one does nothing, unless the function says otherwise.

namespace tarnel
{

class Connection;

// The answer of a search, which can fail, find nothing, or find a row.
using Found = Result<std::optional<RecordId>>;

// The tables of labels that all Documents share.
enum class Choice { Auteur, Revue, Collection, Genre, Langue, ISBN, Modele };

// One line of a list: a theme, a choice label, or the key, word or title of an element.
struct Label {
    RecordId id = 0;
    QString text;

    bool operator==(const Label &) const = default;
};
using Labels = std::vector<Label>;

struct AddedLabel {
    RecordId id = 0;
    bool isNew = false;
};

// An element as the list of its theme shows it.
struct ListedElement {
    RecordId id = 0;
    RecordId theme = 0;
    QString text;

    bool operator==(const ListedElement &) const = default;
};

// A handle that Base gives out: cheap to copy, good as long as that Base lives.
class Repository
{
public:
    explicit Repository(Connection &connection)
        : m_connection(connection)
    {
    }

protected:
    Connection &m_connection;
};

} // namespace tarnel
