#pragma once

#include "tarnel/database/domain.h"
#include "tarnel/database/records.h"

namespace tarnel
{

// What references, terms and media elements have in common: each belongs to a Document and a theme, and is
// listed under one text, which is its key, its word or its title.
class ElementRepository : public Repository
{
public:
    ElementRepository(Connection &connection, Domain domain);

    // In no particular order: windows sort in French.
    Result<Labels> list(RecordId theme);
    Result<std::optional<ListedElement>> listed(RecordId id); // nothing when it has gone
    Result<int> countInTheme(RecordId theme);
    Result<int> countInDocument(RecordId document);

    // By an index: the oldest element of exactly this text, `except` aside.
    Found find(RecordId theme, const QString &text, RecordId except = 0);
    // By an index: the elements of this text in all themes of a Document, letter case aside, oldest first.
    Result<std::vector<ListedElement>> findInDocument(RecordId document, const QString &text);
    // The same for those whose text contains `part`.
    Result<std::vector<ListedElement>> findContaining(RecordId document, const QString &part);

    // A media element takes its file reference with it. A missing element is a failure.
    Outcome remove(RecordId id);

protected:
    // No element is added without its Document and its theme.
    static void checkOwners(RecordId document, RecordId theme);

    Domain m_domain;
};

// Adds an element whose id is 0, rewrites any other. Gives its id.
template <class Table, class Element> Result<RecordId> addOrUpdate(Table table, const Element &element)
{
    if (element.id == 0)
        return table.add(element);
    const Outcome updated = table.update(element);
    return updated ? element.id : Result<RecordId>::failed(updated.reason());
}

} // namespace tarnel
