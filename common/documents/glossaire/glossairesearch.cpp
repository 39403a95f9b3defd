#include "common/documents/glossaire/glossairesearch.h"

#include "common/core/text.h"
#include "common/documents/records/recordindex.h"

bool CriteresGlossaire::isListing() const
{
    return parSujet && trimBlanks(mot).isEmpty() && trimBlanks(definition).isEmpty();
}

FiltreGlossaire::FiltreGlossaire(const CriteresGlossaire &criteres)
    : m_criteres(criteres)
{
    m_criteres.mot = trimBlanks(criteres.mot);
    m_criteres.definition = trimBlanks(criteres.definition);
    m_mot = QStringMatcher(m_criteres.mot, Qt::CaseInsensitive);
    m_definition = QStringMatcher(m_criteres.definition, Qt::CaseInsensitive);
}

bool FiltreGlossaire::matches(const TermeGlossaire &terme) const
{
    const bool byMot = !m_criteres.mot.isEmpty();
    const bool byDefinition = !m_criteres.definition.isEmpty();
    if (!m_criteres.parSujet && !byMot && !byDefinition)
        return false;
    if (m_criteres.parSujet && m_criteres.sujet && terme.sujet != *m_criteres.sujet)
        return false;
    if (byMot && m_mot.indexIn(terme.mot) < 0)
        return false;
    return !byDefinition || m_definition.indexIn(terme.definition.text()) >= 0;
}

std::vector<RecordId> chercheTermes(const GlossaireDocument &glossaire, const CriteresGlossaire &criteres)
{
    const FiltreGlossaire filtre(criteres);
    std::vector<RecordId> found;
    glossaire.forEach([&](RecordId id, const TermeGlossaire &terme) {
        if (filtre.matches(terme))
            found.push_back(id);
    });
    return trieResultats(glossaire, std::move(found));
}

std::vector<RecordId> trieResultats(const GlossaireDocument &glossaire, std::vector<RecordId> resultats)
{
    std::erase_if(resultats, [&](RecordId id) { return !glossaire.contains(id); });
    return sortedByText(resultats, [&](RecordId id) { return libelleTerme(glossaire.terme(id)); });
}

QString libelleTerme(const TermeGlossaire &terme)
{
    return terme.mot + " : " + terme.sujet;
}

qsizetype positionCherchee(const QString &bloc, const QString &cherche)
{
    if (cherche.isEmpty())
        return -1;
    const auto exact = bloc.indexOf(cherche);
    return exact >= 0 ? exact : bloc.indexOf(cherche, 0, Qt::CaseInsensitive);
}
