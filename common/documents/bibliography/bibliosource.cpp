#include "common/documents/bibliography/bibliosource.h"

#include "common/core/text.h"

#include <algorithm>

void sortByText(ListedReferences &references)
{
    std::ranges::stable_sort(references, frenchLess, &ListedReference::text);
}

BiblioDocumentSource::BiblioDocumentSource(const BiblioDocument &document)
    : m_document(document)
{
    connect(&document, &BiblioDocument::themesChanged, this, &BiblioSource::choicesChanged);
    for (const auto signal : { &BiblioDocument::referenceAdded, &BiblioDocument::referenceChanged,
             &BiblioDocument::referenceRemoved })
        connect(&document, signal, this, &BiblioSource::referenceChanged);
    connect(&document, &BiblioDocument::reset, this, &BiblioSource::reset);
}

Result<QStringList> BiblioDocumentSource::themes() const
{
    return m_document.themes();
}

Result<ListedReferences> BiblioDocumentSource::listedReferences(const QString &theme) const
{
    return listed(m_document.referencesOfTheme(theme), keyAndTitle);
}

Result<std::vector<ReferenceBiblio>> BiblioDocumentSource::referencesOfTheme(const QString &theme) const
{
    return chosenReferences(m_document, m_document.referencesOfTheme(theme));
}

Result<std::vector<ThemeSelection>> BiblioDocumentSource::everything() const
{
    return allThemes(m_document);
}

Result<std::vector<ReferenceBiblio>> BiblioDocumentSource::references(const std::vector<RecordId> &ids) const
{
    return chosenReferences(m_document, ids);
}

Result<YearsAndIsbns> BiblioDocumentSource::yearsAndIsbns(const std::optional<QString> &theme) const
{
    return RemplitListesAnneeISBN(m_document, theme);
}

Result<ListedReferences> BiblioDocumentSource::find(const BiblioCriteria &criteria) const
{
    return listed(findReferences(m_document, criteria), resultTitle);
}

Result<ListedReferences> BiblioDocumentSource::findAgain(const std::vector<RecordId> &ids) const
{
    return listed(sortResults(m_document, ids), resultTitle);
}

ListedReferences BiblioDocumentSource::listed(
    const std::vector<RecordId> &ids, QString (*textOf)(const ReferenceBiblio &)) const
{
    ListedReferences references;
    references.reserve(ids.size());
    for (const RecordId id : ids)
        references.push_back({ id, textOf(m_document.reference(id)) });
    return references;
}
