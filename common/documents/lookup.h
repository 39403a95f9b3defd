#pragma once

#include "common/documents/bibliography/bibliographie.h"
#include "common/documents/glossary/glossaire.h"

// --- The blocks of text that show a record in a result field. Several are joined by `blockSeparator`.

inline const QString blockSeparator = "\n\t\n";
QString AfficheTermeDansTexte(const TermeGlossaire &terme);
// `extendedFields` adds the counts, the genre, the language and the date.
QString AfficheReferenceDansTexte(const ReferenceBiblio &reference, bool extendedFields = false);

// --- Looking up what is selected in a text. Letter case never hinders; the exact match comes first.

struct LookupResult {
    QString sought; // the word or key that was found, or the one that is missing
    std::vector<RecordId> termes; // only one of the two lists holds anything
    std::vector<RecordId> references;
    QString text; // the blocks of all that was found
    QString message; // nothing found: the sentence that tells it

    bool found() const { return !termes.empty() || !references.empty(); }
};

// A double click selects only a piece of "arc-boutant" or "aujourd'hui": this is the whole word around it.
// The look-ups below try such a `clickedWord` before the selection.
QString wordAround(const QString &text, qsizetype start, qsizetype end);
// "arbre" for "l'arbre", "elle" for "qu'elle", but "aujourd'hui" as it is.
QString withoutElision(const QString &word);

// A word goes to the glossary, a bracketed key to the bibliography, also when only a part of the key is
// selected. Positions count in the whole text; a document that is not open is null. Without `wholeWord` a
// term that contains the word is found too. An empty selection gives neither a text nor a message.
LookupResult RechercheDefinitionSelection(const QString &text, qsizetype start, qsizetype end,
    const GlossaireDocument *glossaire, const BiblioDocument *bibliographie, bool wholeWord,
    const QString &clickedWord = {});
// Among the terms of one subject: the word itself, else the first term that contains it.
std::optional<RecordId> lookUpInSujet(const QString &selection, const GlossaireDocument &glossaire,
    const QString &sujet, const QString &clickedWord = {});
LookupResult RechercheReferenceSelection(
    const QString &selection, const BiblioDocument *bibliographie, bool wholeKey);
LookupResult lookUpAuteur(const QString &selection, const BiblioDocument *bibliographie, bool wholeField,
    const QString &clickedWord = {});
