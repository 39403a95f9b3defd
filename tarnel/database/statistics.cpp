#include "tarnel/database/statistics.h"

#include "tarnel/database/engine/statement.h"

namespace tarnel
{

Result<Statistics> countRows(Connection &connection)
{
    return connection.attempt("Erreur calcul nombre d'enregistrement", [&] {
        const auto count = [&](const QByteArray &rows) {
            return Statement(connection, "SELECT count(*) FROM " + rows).count();
        };
        const auto countNodes = [&](const QByteArray &types) {
            return count("ListeNiveau WHERE TypeNiveau IN (" + types + ')');
        };
        return Statistics{
            .documents = count("Document"),
            .styles = count("ListeStyle"),
            .arborescences = count("ListeTreeView"),
            .niveaux = count("ListeNiveau"),
            .unitesTextuelles = countNodes("'Noeud', 'Feuille'"),
            .feuilles = countNodes("'Feuille', 'Feuille vide'"),
            .noeuds = countNodes("'Noeud', 'Noeud vide'"),
            .references = count("Bibliographie"),
            .termes = count("Terme"),
            .images = count("Image"),
            .sons = count("Son"),
            .films = count("Film"),
            .fichiers = count("Fichier"),
            .referencesFichiers = count("ReferenceFichier"),
        };
    });
}

} // namespace tarnel
