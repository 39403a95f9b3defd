#include "common/documents/bibliography/referencesearch.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/records/recordindex.h"

#include <algorithm>

namespace
{

bool isBlank(const QString &text)
{
    return trimBlanks(text).isEmpty();
}

QStringMatcher matcherOf(const QString &text, Qt::CaseSensitivity letters = Qt::CaseInsensitive)
{
    return QStringMatcher(withTypedSigns(trimBlanks(text)), letters);
}

// The groups between "&&"; an empty one at the end is none.
QStringList groupsOf(const QString &expression)
{
    QStringList groups;
    for (const QString &group : expression.split("&&"))
        groups += trimBlanks(group);
    if (groups.last().isEmpty())
        groups.removeLast();
    return groups;
}

} // namespace

bool BiblioCriteria::hasFieldCriterion() const
{
    const auto texts = { &auteurs, &norme, &titre, &revue, &edition, &motsCles, &isbn, &annee };
    return std::any_of(texts.begin(), texts.end(), [](const QString *text) { return !isBlank(*text); });
}

BiblioFilter::BiblioFilter(const BiblioCriteria &criteria)
    : m_isEmpty(criteria.isEmpty())
{
    if (criteria.byTheme && criteria.theme)
        m_theme = trimBlanks(*criteria.theme);

    const auto add
        = [this](QString ReferenceBiblio::*field, const QString &text, Qt::CaseSensitivity letters) {
              if (!isBlank(text))
                  m_fields.push_back({ field, matcherOf(text, letters) });
          };
    add(&ReferenceBiblio::annee, criteria.annee, Qt::CaseSensitive);
    add(&ReferenceBiblio::isbn, criteria.isbn, Qt::CaseSensitive);
    add(&ReferenceBiblio::auteurs, criteria.auteurs, Qt::CaseInsensitive);
    add(&ReferenceBiblio::norme, criteria.norme, Qt::CaseInsensitive);
    add(&ReferenceBiblio::titre, criteria.titre, Qt::CaseInsensitive);
    add(&ReferenceBiblio::revue, criteria.revue, Qt::CaseInsensitive);
    add(&ReferenceBiblio::edition, criteria.edition, Qt::CaseInsensitive);

    if (isBlank(criteria.motsCles))
        return;
    for (const QString &group : groupsOf(criteria.motsCles)) {
        Group alternatives{ matcherOf(group) }; // a keyword may hold "||" itself
        if (group.contains("||"))
            for (const QString &alternative : group.split("||"))
                alternatives.push_back(matcherOf(alternative));
        m_motsCles.push_back(std::move(alternatives));
    }
}

bool BiblioFilter::matches(const ReferenceBiblio &reference) const
{
    if (m_isEmpty || (m_theme && trimBlanks(reference.theme) != *m_theme))
        return false;
    for (const Field &field : m_fields)
        if (field.text.indexIn(withTypedSigns(reference.*field.field)) < 0)
            return false;
    if (m_motsCles.empty())
        return true;
    if (isBlank(reference.motsCles))
        return false;
    const QString motsCles = withTypedSigns(reference.motsCles);
    return std::all_of(m_motsCles.begin(), m_motsCles.end(), [&](const Group &group) {
        return std::any_of(group.begin(), group.end(),
            [&](const QStringMatcher &text) { return text.indexIn(motsCles) >= 0; });
    });
}

QString resultTitle(const QString &key, const QString &theme)
{
    return key + " : " + trimBlanks(theme);
}

QString resultTitle(const ReferenceBiblio &reference)
{
    return resultTitle(reference.reference, reference.theme);
}

std::vector<RecordId> findReferences(const BiblioDocument &document, const BiblioCriteria &criteria)
{
    showProgress("Recherche référence...");
    const BiblioFilter filter(criteria);
    std::vector<RecordId> found;
    document.forEach([&](RecordId id, const ReferenceBiblio &reference) {
        if (filter.matches(reference)) {
            showProgress(u"Référence trouvée : ", reference.reference);
            found.push_back(id);
        }
    });
    return sortResults(document, std::move(found));
}

std::vector<RecordId> sortResults(const BiblioDocument &document, std::vector<RecordId> results)
{
    std::erase_if(results, [&](RecordId id) { return !document.contains(id); });
    return sortedByText(results, [&](RecordId id) { return resultTitle(document.reference(id)); });
}

YearsAndIsbns RemplitListesAnneeISBN(const BiblioDocument &document, const std::optional<QString> &theme)
{
    QSet<QString> annees, isbn;
    document.forEach([&](RecordId, const ReferenceBiblio &reference) {
        if (theme && trimBlanks(reference.theme) != trimBlanks(*theme))
            return;
        annees.insert(trimBlanks(reference.annee));
        isbn.insert(trimBlanks(reference.isbn));
    });
    return sortedYearsAndIsbns(std::move(annees), std::move(isbn));
}

YearsAndIsbns sortedYearsAndIsbns(QSet<QString> annees, QSet<QString> isbn)
{
    annees.remove({});
    isbn.remove({});
    return { inFrenchOrder(annees.values()), inFrenchOrder(isbn.values()) };
}
