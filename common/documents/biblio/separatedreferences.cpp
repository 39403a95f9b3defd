#include "common/documents/biblio/separatedreferences.h"

#include "common/core/table.h"
#include "common/core/text.h"

const ChampsSepares &champsParDefaut()
{
    static const ChampsSepares champs{ &ReferenceBiblio::auteurs, &ReferenceBiblio::titre,
        &ReferenceBiblio::revue, &ReferenceBiblio::edition, &ReferenceBiblio::pays, &ReferenceBiblio::volume,
        &ReferenceBiblio::date, &ReferenceBiblio::pages, &ReferenceBiblio::annee, &ReferenceBiblio::isbn,
        &ReferenceBiblio::description };
    return champs;
}

QString EcritChampsReference(
    const ReferenceBiblio &reference, const ChampsSepares &champs, const QString &separateur)
{
    QString line;
    line.reserve(300); // most references fit
    for (const auto champ : champs)
        line += quotedField(trimBlanks(reference.*champ), separateur) + separateur;
    return line + '\n';
}
