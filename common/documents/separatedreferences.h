#pragma once

#include "common/documents/bibliographie.h"

// One reference as a line of separated values, the exchange format of other programs. The fields stand in
// this order, whichever are chosen.
struct ChampsSepares {
    bool auteurs = true;
    bool norme = false;
    bool titre = true;
    bool revue = true;
    bool edition = true;
    bool pays = true;
    bool volume = true;
    bool date = true;
    bool pages = true;
    bool annee = true;
    bool isbn = true;
    bool description = true;
};

// Each chosen field followed by the separator, the last one too, and the line's end. A field that holds the
// separator, a quote or a line break is quoted.
QString EcritChampsReference(
    const ReferenceBiblio &reference, const ChampsSepares &champs, const QString &separateur);
