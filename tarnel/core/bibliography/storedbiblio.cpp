#include "tarnel/core/bibliography/storedbiblio.h"

#include "common/core/host.h"
#include "common/documents/records/recordindex.h"
#include "tarnel/core/labels.h"
#include "tarnel/database/base.h"

#include <algorithm>

namespace tarnel
{

namespace
{

constexpr std::pair<QString ReferenceBiblio::*, QString ReferenceRecord::*> sameFields[] = {
    { &ReferenceBiblio::theme, &ReferenceRecord::themeLabel },
    { &ReferenceBiblio::reference, &ReferenceRecord::reference },
    { &ReferenceBiblio::auteurs, &ReferenceRecord::auteur },
    { &ReferenceBiblio::titre, &ReferenceRecord::titre },
    { &ReferenceBiblio::revue, &ReferenceRecord::revue },
    { &ReferenceBiblio::motsCles, &ReferenceRecord::motsCles },
    { &ReferenceBiblio::edition, &ReferenceRecord::edition },
    { &ReferenceBiblio::pays, &ReferenceRecord::pays },
    { &ReferenceBiblio::volume, &ReferenceRecord::volume },
    { &ReferenceBiblio::date, &ReferenceRecord::date },
    { &ReferenceBiblio::annee, &ReferenceRecord::annee },
    { &ReferenceBiblio::pages, &ReferenceRecord::pages },
    { &ReferenceBiblio::isbn, &ReferenceRecord::isbn },
    { &ReferenceBiblio::description, &ReferenceRecord::notes },
    { &ReferenceBiblio::modele, &ReferenceRecord::modele },
    { &ReferenceBiblio::nombrePages, &ReferenceRecord::nombrePages },
    { &ReferenceBiblio::nombreTomes, &ReferenceRecord::nombreTomes },
    { &ReferenceBiblio::genre, &ReferenceRecord::genre },
    { &ReferenceBiblio::langue, &ReferenceRecord::langue },
};

using References = Result<std::vector<ReferenceBiblio>>;

References referencesOf(Result<std::vector<ReferenceRecord>> records)
{
    if (!records)
        return References::failed(records.reason());
    std::vector<ReferenceBiblio> references;
    references.reserve(records->size());
    for (ReferenceRecord &record : *records)
        references.push_back(referenceOf(std::move(record)));
    return references;
}

// By key, and oldest first among equal ones, like the list of the export window.
Result<std::vector<ReferenceRecord>> inListOrder(Result<std::vector<ReferenceRecord>> records)
{
    if (!records)
        return records;
    ListedReferences order; // far cheaper to move than the records
    for (const ReferenceRecord &record : *records)
        order.push_back({ RecordId(order.size()), record.reference });
    sortByText(order);
    std::vector<ReferenceRecord> sorted;
    sorted.reserve(order.size());
    for (const ListedReference &entry : order)
        sorted.push_back(std::move((*records)[size_t(entry.id)]));
    return sorted;
}

} // namespace

ReferenceBiblio referenceOf(ReferenceRecord record)
{
    ReferenceBiblio reference;
    for (const auto &[common, stored] : sameFields)
        reference.*common = std::move(record.*stored);
    if (record.norme)
        reference.norme = reference.auteurs;
    return reference;
}

ReferenceRecord recordOf(ReferenceBiblio reference)
{
    ReferenceRecord record;
    for (const auto &[common, stored] : sameFields)
        record.*stored = std::move(reference.*common);
    record.norme = !reference.norme.isEmpty();
    if (record.norme)
        record.auteur = reference.norme;
    return record;
}

StoredBiblio::StoredBiblio(Base &base, RecordId document)
    : m_base(base)
    , m_document(document)
{
}

void StoredBiblio::setDocument(RecordId document)
{
    if (std::exchange(m_document, document) != document)
        emit choicesChanged();
}

QString StoredBiblio::refusal() const
{
    const Result<bool> isEmpty = m_base.references().isEmpty(); // a failure shows when they are read
    return isEmpty && *isEmpty ? "Il n'existe aucun enregistrement Bibliographie dans la base." : QString();
}

Result<QStringList> StoredBiblio::themes() const
{
    const Result<Labels> themes = m_base.themes().list(m_document, Domain::Bibliographie);
    if (!themes)
        return Result<QStringList>::failed(themes.reason());
    return inFrenchOrder(labelTexts(*themes));
}

Result<RecordId> StoredBiblio::themeNumber(const QString &theme) const
{
    const Found found = m_base.themes().find(m_document, Domain::Bibliographie, theme);
    return found ? found->value_or(0) : Result<RecordId>::failed(found.reason());
}

Result<ListedReferences> StoredBiblio::listedReferences(const QString &theme) const
{
    const Result<RecordId> number = themeNumber(theme);
    Result<Labels> keys
        = number ? m_base.references().list(*number) : Result<Labels>::failed(number.reason());
    if (!keys)
        return Result<ListedReferences>::failed(keys.reason());
    std::ranges::sort(*keys, labelLess);
    ListedReferences listed;
    for (Label &key : *keys)
        listed.push_back({ key.id, std::move(key.text) });
    return listed;
}

References StoredBiblio::referencesOfTheme(const QString &theme) const
{
    const Result<RecordId> number = themeNumber(theme);
    return number ? referencesOf(inListOrder(m_base.references().ofTheme(*number)))
                  : References::failed(number.reason());
}

Result<std::vector<ThemeSelection>> StoredBiblio::everything() const
{
    using Selections = Result<std::vector<ThemeSelection>>;
    const Result<QStringList> labels = themes();
    if (!labels)
        return Selections::failed(labels.reason());
    std::vector<ThemeSelection> selections;
    for (const QString &theme : *labels) {
        References references = referencesOfTheme(theme);
        if (!references)
            return Selections::failed(references.reason());
        selections.push_back({ theme, std::move(*references) });
    }
    return selections;
}

References StoredBiblio::references(const std::vector<RecordId> &ids) const
{
    return referencesOf(m_base.references().present(ids));
}

Result<YearsAndIsbns> StoredBiblio::yearsAndIsbns(const std::optional<QString> &) const
{
    const Result<QStringList> annees = m_base.references().annees();
    const Result<QStringList> isbns = annees ? m_base.references().isbns() : annees;
    if (!isbns)
        return Result<YearsAndIsbns>::failed(isbns.reason());
    return sortedYearsAndIsbns({ annees->begin(), annees->end() }, { isbns->begin(), isbns->end() });
}

Result<ListedReferences> StoredBiblio::find(const BiblioCriteria &criteria) const
{
    showProgress("Recherche référence...");
    const BiblioFilter filter(criteria);
    ListedReferences found;
    const Outcome read = m_base.references().forEach([&](ReferenceRecord &&record) {
        const RecordId id = record.id;
        if (const ReferenceBiblio reference = referenceOf(std::move(record)); filter.matches(reference)) {
            showProgress(u"Référence trouvée : ", reference.reference);
            found.push_back({ id, resultTitle(reference) });
        }
    });
    if (!read)
        return Result<ListedReferences>::failed(read.reason());
    sortByText(found);
    return found;
}

Result<ListedReferences> StoredBiblio::findAgain(const std::vector<RecordId> &ids) const
{
    const auto records = m_base.references().present(ids);
    if (!records)
        return Result<ListedReferences>::failed(records.reason());
    ListedReferences found;
    for (const ReferenceRecord &record : *records)
        found.push_back({ record.id, resultTitle(record.reference, record.themeLabel) });
    sortByText(found);
    return found;
}

} // namespace tarnel
