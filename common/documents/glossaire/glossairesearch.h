#pragma once

#include "common/documents/glossaire/glossaire.h"

#include <QStringMatcher>
#include <optional>

// What a term must hold to be found: everything that is asked for.
struct CriteresGlossaire {
    bool parSujet = false;
    std::optional<QString> sujet; // when searching by subject: none means "Tous..."
    // Pieces to find, whatever the letter case; a blank one does not count.
    QString mot, definition;

    // Only a subject is asked for: the search lists every term of it, which the user may not want.
    bool isListing() const;
};

// The criteria, made ready to go through many terms. Without any criterion nothing matches.
class FiltreGlossaire
{
public:
    explicit FiltreGlossaire(const CriteresGlossaire &criteres);

    bool matches(const TermeGlossaire &terme) const;

private:
    CriteresGlossaire m_criteres;
    QStringMatcher m_mot, m_definition;
};

// The terms found, in the order in which the window lists them: by libelleTerme(), French.
std::vector<RecordId> chercheTermes(const GlossaireDocument &glossaire, const CriteresGlossaire &criteres);
// Results after changes of the glossary: in their order again, without those that have gone.
std::vector<RecordId> trieResultats(const GlossaireDocument &glossaire, std::vector<RecordId> resultats);

// A result as the list shows it: "Octet : Informatique".
QString libelleTerme(const TermeGlossaire &terme);

// Where the shown block of a term (AfficheTermeDansTexte) holds the text that was looked for: with the same
// letters first, else in any letter case. -1 when it does not.
qsizetype positionCherchee(const QString &bloc, const QString &cherche);
