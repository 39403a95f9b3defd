#pragma once

#include "common/documents/biblio/bibliographie.h"

#include <QStringMatcher>

// What to look for in a bibliography. A criterion counts when it is set, and all that count must hold.
struct CriteresBiblio {
    bool parTheme = false; // by theme…
    std::optional<QString> theme; // …this one, or all of them ("Tous...")

    // Contained in the field, whatever the letter case. A text of blanks does not count.
    QString auteurs, norme, titre, revue, edition;
    // "roman && xixe || xxe": alternatives bind tighter.
    QString motsCles;
    // Values chosen from the lists of those that occur; contained with their letter case.
    QString isbn, annee;

    bool isEmpty() const { return !parTheme && !hasFieldCriterion(); } // finds nothing
    // Finds whole themes: ask before.
    bool isThemeSeul() const { return parTheme && !hasFieldCriterion(); }

private:
    bool hasFieldCriterion() const;
};

// The criteria made ready for many references.
class FiltreBiblio
{
public:
    explicit FiltreBiblio(const CriteresBiblio &criteres);

    bool accepts(const ReferenceBiblio &reference) const;

private:
    struct Champ {
        QString ReferenceBiblio::*champ;
        QStringMatcher texte;
    };
    // One group of the keyword expression: any of these texts.
    using Groupe = std::vector<QStringMatcher>;

    bool m_isEmpty;
    std::optional<QString> m_theme;
    std::vector<Champ> m_champs;
    std::vector<Groupe> m_motsCles;
};

// The references found, in the order of their titles in the list of results.
std::vector<RecordId> chercheReferences(const BiblioDocument &document, const CriteresBiblio &criteres);
// Results in that order again after the document has changed, without those that have gone.
std::vector<RecordId> trieResultats(const BiblioDocument &document, std::vector<RecordId> resultats);
// A result in that list: "[Dupont 98] : Histoire".
QString titreResultat(const ReferenceBiblio &reference);

// The years and ISBNs of a theme, or of all, each once and in French order.
struct AnneesIsbn {
    QStringList annees, isbn;
};
AnneesIsbn RemplitListesAnneeISBN(const BiblioDocument &document, const std::optional<QString> &theme);
