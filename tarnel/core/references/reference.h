#pragma once

#include "tarnel/database/domain.h"

#include <QString>
#include <optional>

// A text cites the elements of the base between square brackets: [Dupont 98], [Image Divers/Photo],
// [Film 12 Voyages/Divers/Départ 00:01:30].

namespace tarnel
{

// Where a reference stands in its text, both brackets included. It runs from a "[" to the next "]" on one
// line, with no other "[" between.
struct ReferenceSpan {
    qsizetype begin = 0;
    qsizetype end = 0;

    ReferenceSpan withoutBrackets() const { return { begin + 1, end - 1 }; }
    QStringView in(QStringView text) const { return text.sliced(begin, end - begin); }

    bool operator==(const ReferenceSpan &) const = default;
};

// The first reference that begins at `from` or later.
std::optional<ReferenceSpan> bReferenceSuivante(QStringView text, qsizetype from = 0);
// The reference that holds the character at this position.
std::optional<ReferenceSpan> referenceAt(QStringView text, qsizetype position);
// Whether that one surely cites an element, whose name no check of the text may blame or change.
bool isInCitation(QStringView text, qsizetype position);
// The letters and digits around it; empty when it is neither. Qt's own idea of a word takes in guillemets and
// typographic apostrophes: «l’arbre».
ReferenceSpan wordAt(QStringView line, qsizetype position);

// The functions below take what stands between the brackets.

// The media tab that a reference names with its first word; none for a bibliography key.
std::optional<Domain> iTypeReference(QStringView reference);

// Whether it surely names an element: a medium, or a work by a key that ends in its year. Other texts in
// brackets may be remarks.
bool citesElement(QStringView reference);

struct MediaReference {
    Domain domain = Domain::Image;
    std::optional<int> document; // none for the Document of the text itself
    QString theme; // empty for any theme
    QString title;
    std::optional<int> seconds; // where a sound or a film begins to play

    bool operator==(const MediaReference &) const = default;
};

std::optional<MediaReference> parseMediaReference(QStringView reference);

// How a text cites an element of its own Document, with the brackets.
QString mediaReferenceText(Domain domain, const QString &theme, const QString &title);

} // namespace tarnel
