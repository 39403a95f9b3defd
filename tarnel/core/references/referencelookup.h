#pragma once

#include "tarnel/core/references/reference.h"
#include "tarnel/database/records.h"

// What a reference or a word leads to in the base. A look-up can fail, find nothing, or find one element. For
// the apostrophes of a reference either kind will do.

namespace tarnel
{

class Base;

struct CitedMedia {
    RecordId document = 0;
    RecordId element = 0;
};

// In the Document that the reference names, else in `document`, whose text holds it. Where no theme has the
// label that it gives, since a theme can be renamed, the oldest element of that title.
Result<std::optional<CitedMedia>> findMedia(Base &base, RecordId document, const MediaReference &reference);

struct CitedText {
    RecordId element = 0;
    QString text; // what the user is shown
};

// The reference of exactly this key, brackets included, in the first theme that has one; else that of the key
// with "a". The text shows the works that have it in other themes, too.
Result<std::optional<CitedText>> findKey(Base &base, RecordId document, const QString &key);
// The terms that are this word, else those that differ in letter case only, the first in the order of the
// glossary's lists in front; else the first that contains it. The whole word counts before the piece of it
// that was clicked: "maréchal-ferrant" before "maréchal".
Result<std::optional<CitedText>> findTerm(
    Base &base, RecordId document, const QString &piece, const QString &wholeWord);

} // namespace tarnel
