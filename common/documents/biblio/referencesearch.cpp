#include "common/documents/biblio/referencesearch.h"

#include "common/core/text.h"
#include "common/documents/records/recordindex.h"

#include <algorithm>

namespace
{

bool isBlank(const QString &texte)
{
    return trimBlanks(texte).isEmpty();
}

QStringMatcher anyCase(const QString &texte)
{
    return QStringMatcher(texte, Qt::CaseInsensitive);
}

// The groups between "&&"; an empty one at the end is none.
QStringList groupesDe(const QString &expression)
{
    QStringList groupes;
    for (const QString &groupe : expression.split("&&"))
        groupes += trimBlanks(groupe);
    if (groupes.last().isEmpty())
        groupes.removeLast();
    return groupes;
}

} // namespace

bool CriteresBiblio::hasFieldCriterion() const
{
    const auto texts = { &auteurs, &norme, &titre, &revue, &edition, &motsCles, &isbn, &annee };
    return std::any_of(texts.begin(), texts.end(), [](const QString *texte) { return !isBlank(*texte); });
}

FiltreBiblio::FiltreBiblio(const CriteresBiblio &criteres)
    : m_isEmpty(criteres.isEmpty())
{
    if (criteres.parTheme && criteres.theme)
        m_theme = trimBlanks(*criteres.theme);

    const auto add
        = [this](QString ReferenceBiblio::*champ, const QString &texte, Qt::CaseSensitivity letters) {
              if (!isBlank(texte))
                  m_champs.push_back({ champ, QStringMatcher(trimBlanks(texte), letters) });
          };
    add(&ReferenceBiblio::annee, criteres.annee, Qt::CaseSensitive);
    add(&ReferenceBiblio::isbn, criteres.isbn, Qt::CaseSensitive);
    add(&ReferenceBiblio::auteurs, criteres.auteurs, Qt::CaseInsensitive);
    add(&ReferenceBiblio::norme, criteres.norme, Qt::CaseInsensitive);
    add(&ReferenceBiblio::titre, criteres.titre, Qt::CaseInsensitive);
    add(&ReferenceBiblio::revue, criteres.revue, Qt::CaseInsensitive);
    add(&ReferenceBiblio::edition, criteres.edition, Qt::CaseInsensitive);

    if (isBlank(criteres.motsCles))
        return;
    for (const QString &groupe : groupesDe(criteres.motsCles)) {
        Groupe alternatives{ anyCase(groupe) }; // a keyword may hold "||" itself
        if (groupe.contains("||"))
            for (const QString &alternative : groupe.split("||"))
                alternatives.push_back(anyCase(trimBlanks(alternative)));
        m_motsCles.push_back(std::move(alternatives));
    }
}

bool FiltreBiblio::accepts(const ReferenceBiblio &reference) const
{
    if (m_isEmpty || (m_theme && trimBlanks(reference.theme) != *m_theme))
        return false;
    for (const Champ &champ : m_champs)
        if (champ.texte.indexIn(reference.*champ.champ) < 0)
            return false;
    if (m_motsCles.empty())
        return true;
    if (isBlank(reference.motsCles))
        return false;
    return std::all_of(m_motsCles.begin(), m_motsCles.end(), [&](const Groupe &groupe) {
        return std::any_of(groupe.begin(), groupe.end(),
            [&](const QStringMatcher &texte) { return texte.indexIn(reference.motsCles) >= 0; });
    });
}

QString titreResultat(const ReferenceBiblio &reference)
{
    return reference.reference + " : " + trimBlanks(reference.theme);
}

std::vector<RecordId> chercheReferences(const BiblioDocument &document, const CriteresBiblio &criteres)
{
    const FiltreBiblio filtre(criteres);
    std::vector<RecordId> found;
    document.forEach([&](RecordId id, const ReferenceBiblio &reference) {
        if (filtre.accepts(reference))
            found.push_back(id);
    });
    return trieResultats(document, std::move(found));
}

std::vector<RecordId> trieResultats(const BiblioDocument &document, std::vector<RecordId> resultats)
{
    std::erase_if(resultats, [&](RecordId id) { return !document.contains(id); });
    return sortedByText(resultats, [&](RecordId id) { return titreResultat(document.reference(id)); });
}

AnneesIsbn RemplitListesAnneeISBN(const BiblioDocument &document, const std::optional<QString> &theme)
{
    QSet<QString> annees, isbn;
    document.forEach([&](RecordId, const ReferenceBiblio &reference) {
        if (theme && trimBlanks(reference.theme) != trimBlanks(*theme))
            return;
        annees.insert(trimBlanks(reference.annee));
        isbn.insert(trimBlanks(reference.isbn));
    });
    const auto sorted = [](QSet<QString> &values) {
        values.remove({});
        QStringList list = values.values();
        std::sort(list.begin(), list.end()); // those that differ in letter case alone always stand alike
        std::stable_sort(list.begin(), list.end(), frenchLess);
        return list;
    };
    return { sorted(annees), sorted(isbn) };
}
