#pragma once

#include "tests/support/testbase.h"

// Into the theme of its `themeLabel`, without the tab and its keys.
inline RecordId addReference(tarnel::Base &base, RecordId document, tarnel::ReferenceRecord reference)
{
    reference.document = document;
    reference.theme
        = must(base.themes().add(document, tarnel::Domain::Bibliographie, reference.themeLabel)).id;
    return must(base.references().add(reference));
}

// A reference with every field and no model, a norm, and a bare one in another theme.
inline void addSampleReferences(tarnel::Base &base, RecordId document)
{
    addReference(base, document,
        { .themeLabel = "Histoire",
            .reference = "[Dupont 98]",
            .titre = "L'eau & {le} feu",
            .volume = "3",
            .pays = "Paris",
            .pages = "12-15",
            .date = "mai",
            .annee = "1998",
            .nombrePages = "240",
            .nombreTomes = "2",
            .motsCles = "Roman, histoire",
            .notes = "Un;\n\"deux\"",
            .auteur = "Dupont J.",
            .revue = "Revue",
            .edition = "Seuil",
            .genre = "Essai",
            .langue = "Français",
            .isbn = "2-02" });
    addReference(base, document,
        { .themeLabel = "Histoire",
            .reference = "[AFNOR 95]",
            .norme = true,
            .titre = "Z 44",
            .annee = "1995",
            .auteur = "AFNOR",
            .modele = "Référence sur une ligne" });
    addReference(base, document,
        { .themeLabel = "Été",
            .reference = "[Martin 95]",
            .titre = "Le jazz",
            .annee = "1995",
            .nombrePages = "0",
            .motsCles = "roman",
            .auteur = "Martin P.",
            .modele = "Modèle par défaut" });
}
