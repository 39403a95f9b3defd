#pragma once

#include "common/documents/glossary/glossaire.h"

#include <QStringMatcher>
#include <optional>

// What a term must hold to be found: everything that is asked for.
struct GlossaireCriteria {
    bool bySujet = false;
    std::optional<QString> sujet; // when searching by subject: none means "Tous..."
    // Pieces to find, whatever the letter case; a blank one does not count.
    QString mot, definition;
    std::optional<QString> langue; // exactly this one; an empty one finds nothing

    // Only a subject is asked for: the search lists every term of it, which the user may not want.
    bool isListing() const;
};

// The criteria, made ready to go through many terms. Without any criterion nothing matches.
class GlossaireFilter
{
public:
    explicit GlossaireFilter(const GlossaireCriteria &criteria);

    bool matches(const TermeGlossaire &terme) const;

private:
    GlossaireCriteria m_criteria;
    QStringMatcher m_mot, m_definition;
};

// The terms found, in the order in which the window lists them: by termeLabel(), French.
std::vector<RecordId> findTermes(const GlossaireDocument &glossaire, const GlossaireCriteria &criteria);
// Results after changes of the glossary: in their order again, without those that have gone.
std::vector<RecordId> sortedTermes(const GlossaireDocument &glossaire, std::vector<RecordId> results);

// A result as the list shows it: "Octet : Informatique".
QString termeLabel(const TermeGlossaire &terme);

// Where the shown block of a term (AfficheTermeDansTexte) holds the text that was looked for: with the same
// letters first, else in any letter case. -1 when it does not.
qsizetype soughtPosition(const QString &block, const QString &sought);
