#pragma once

#include <QString>

inline const QString modeleNonDefini = "Non défini";

struct ReferenceBiblio {
    QString theme;
    QString reference; // the key, "[Dupont 98]"
    QString auteurs, norme, titre, revue, motsCles, edition, pays, volume, date, annee, pages, isbn;
    QString description;
    QString modele = modeleNonDefini;
    // The extended fields, which a .BIB file does not hold.
    QString nombrePages, nombreTomes, genre, langue;

    bool operator==(const ReferenceBiblio &) const = default;
};

// How a list of references shows one.
QString keyAndTitle(const ReferenceBiblio &reference);
// The order of the lists of references: by key, then title, French, without regard to letter case.
bool referenceLess(const ReferenceBiblio &one, const ReferenceBiblio &other);
