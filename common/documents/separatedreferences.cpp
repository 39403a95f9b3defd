#include "common/documents/separatedreferences.h"

#include "common/core/table.h"
#include "common/core/text.h"

QString EcritChampsReference(
    const ReferenceBiblio &reference, const ChampsSepares &champs, const QString &separateur)
{
    QString line;
    const auto write = [&](bool chosen, const QString &field) {
        if (chosen)
            line += quotedField(trimBlanks(field), separateur) + separateur;
    };
    write(champs.auteurs, reference.auteurs);
    write(champs.norme, reference.norme);
    write(champs.titre, reference.titre);
    write(champs.revue, reference.revue);
    write(champs.edition, reference.edition);
    write(champs.pays, reference.pays);
    write(champs.volume, reference.volume);
    write(champs.date, reference.date);
    write(champs.pages, reference.pages);
    write(champs.annee, reference.annee);
    write(champs.isbn, reference.isbn);
    write(champs.description, reference.description);
    return line + '\n';
}
