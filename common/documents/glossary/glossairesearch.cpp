#include "common/documents/glossary/glossairesearch.h"

#include "common/core/text.h"
#include "common/documents/records/recordindex.h"

bool GlossaireCriteria::isListing() const
{
    return bySujet && !langue && trimBlanks(mot).isEmpty() && trimBlanks(definition).isEmpty();
}

GlossaireFilter::GlossaireFilter(const GlossaireCriteria &criteria)
    : m_criteria(criteria)
{
    m_criteria.mot = withTypedSigns(trimBlanks(criteria.mot));
    m_criteria.definition = withTypedSigns(trimBlanks(criteria.definition));
    m_mot = QStringMatcher(m_criteria.mot, Qt::CaseInsensitive);
    m_definition = QStringMatcher(m_criteria.definition, Qt::CaseInsensitive);
}

bool GlossaireFilter::matches(const TermeGlossaire &terme) const
{
    const bool byMot = !m_criteria.mot.isEmpty();
    const bool byDefinition = !m_criteria.definition.isEmpty();
    if (!m_criteria.bySujet && !byMot && !byDefinition && !m_criteria.langue)
        return false;
    if (m_criteria.langue && (terme.langue.isEmpty() || terme.langue != *m_criteria.langue))
        return false;
    if (m_criteria.bySujet && m_criteria.sujet && terme.sujet != *m_criteria.sujet)
        return false;
    if (byMot && m_mot.indexIn(withTypedSigns(terme.mot)) < 0)
        return false;
    return !byDefinition || m_definition.indexIn(withTypedSigns(terme.definition.text())) >= 0;
}

std::vector<RecordId> findTermes(const GlossaireDocument &glossaire, const GlossaireCriteria &criteria)
{
    const GlossaireFilter filter(criteria);
    std::vector<RecordId> found;
    glossaire.forEach([&](RecordId id, const TermeGlossaire &terme) {
        if (filter.matches(terme))
            found.push_back(id);
    });
    return sortedTermes(glossaire, std::move(found));
}

std::vector<RecordId> sortedTermes(const GlossaireDocument &glossaire, std::vector<RecordId> results)
{
    std::erase_if(results, [&](RecordId id) { return !glossaire.contains(id); });
    return sortedByText(results, [&](RecordId id) { return termeLabel(glossaire.terme(id)); });
}

QString termeLabel(const TermeGlossaire &terme)
{
    return terme.mot + " : " + terme.sujet;
}

qsizetype soughtPosition(const QString &block, const QString &sought)
{
    if (sought.isEmpty())
        return -1;
    const QString wanted = withTypedSigns(sought), searched = withTypedSigns(block);
    const auto exact = searched.indexOf(wanted);
    return exact >= 0 ? exact : searched.indexOf(wanted, 0, Qt::CaseInsensitive);
}
