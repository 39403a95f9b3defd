#pragma once

#include "common/documents/bibliography/bibliographie.h"

#include <QStringMatcher>

// What to look for in a bibliography. A criterion counts when it is set, and all that count must hold.
struct BiblioCriteria {
    bool byTheme = false; // by theme…
    std::optional<QString> theme; // …this one, or all of them ("Tous...")

    // Contained in the field, whatever the letter case. A text of blanks does not count.
    QString auteurs, norme, titre, revue, edition;
    // "roman && xixe || xxe": alternatives bind tighter.
    QString motsCles;
    // Values chosen from the lists of those that occur; contained with their letter case.
    QString isbn, annee;

    bool isEmpty() const { return !byTheme && !hasFieldCriterion(); } // finds nothing
    // Finds whole themes: ask before.
    bool isThemeOnly() const { return byTheme && !hasFieldCriterion(); }

private:
    bool hasFieldCriterion() const;
};

// The criteria made ready for many references.
class BiblioFilter
{
public:
    explicit BiblioFilter(const BiblioCriteria &criteria);

    bool matches(const ReferenceBiblio &reference) const;

private:
    struct Field {
        QString ReferenceBiblio::*field;
        QStringMatcher text;
    };
    // One group of the keyword expression: any of these texts.
    using Group = std::vector<QStringMatcher>;

    bool m_isEmpty;
    std::optional<QString> m_theme;
    std::vector<Field> m_fields;
    std::vector<Group> m_motsCles;
};

// The references found, in the order of their titles in the list of results.
std::vector<RecordId> findReferences(const BiblioDocument &document, const BiblioCriteria &criteria);
// Results in that order again after the document has changed, without those that have gone.
std::vector<RecordId> sortResults(const BiblioDocument &document, std::vector<RecordId> results);
// A result in that list: "[Dupont 98] : Histoire".
QString resultTitle(const QString &key, const QString &theme);
QString resultTitle(const ReferenceBiblio &reference);

// The years and ISBNs of a theme, or of all, each once and in French order.
struct YearsAndIsbns {
    QStringList annees, isbn;
};
YearsAndIsbns sortedYearsAndIsbns(QSet<QString> annees, QSet<QString> isbn);
YearsAndIsbns RemplitListesAnneeISBN(const BiblioDocument &document, const std::optional<QString> &theme);
