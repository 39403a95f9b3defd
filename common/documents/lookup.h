#pragma once

#include "common/documents/biblio/bibliographie.h"
#include "common/documents/glossaire/glossaire.h"

// --- The blocks of text that show a record in a result field. Several are joined by `entreBlocs`.

inline const QString entreBlocs = "\n\t\n";
QString AfficheTermeDansTexte(const TermeGlossaire &terme);
QString AfficheReferenceDansTexte(const ReferenceBiblio &reference);

// --- Looking up what is selected in a text. Letter case never hinders; the exact match comes first.

struct ResultatRecherche {
    QString cherche; // the word or key that was found, or the one that is missing
    std::vector<RecordId> termes; // only one of the two lists holds anything
    std::vector<RecordId> references;
    QString texte; // the blocks of all that was found
    QString message; // nothing found: the sentence that tells it

    bool trouve() const { return !termes.empty() || !references.empty(); }
};

// A word goes to the glossary, a bracketed key to the bibliography, also when only a part of the key is
// selected. Positions count in the whole text; a document that is not open is null. Without `motEntier` a
// term that contains the word is found too. An empty selection gives neither a text nor a message.
ResultatRecherche RechercheDefinitionSelection(const QString &texte, qsizetype debut, qsizetype fin,
    const GlossaireDocument *glossaire, const BiblioDocument *bibliographie, bool motEntier);
// Among the terms of one subject: the word itself, else the first term that contains it.
std::optional<RecordId> RechercheTermeDuSujet(
    const QString &selection, const GlossaireDocument &glossaire, const QString &sujet);
ResultatRecherche RechercheReferenceSelection(
    const QString &cle, const BiblioDocument *bibliographie, bool cleEntiere);
ResultatRecherche RechercheAuteurSelection(
    const QString &selection, const BiblioDocument *bibliographie, bool auteursEntiers);
