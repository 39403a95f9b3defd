#include "tarnel/database/mediarepository.h"

#include "common/core/text.h"
#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"

#include <QFileInfo>

namespace tarnel
{

namespace
{

const TextColumns<MediaElement> imageTexts = {
    { "largeur", &MediaElement::largeur },
    { "hauteur", &MediaElement::hauteur },
    { "resolution", &MediaElement::resolution },
    { "format", &MediaElement::format },
    { "mode", &MediaElement::mode },
    { "couleurs", &MediaElement::couleurs },
};

// Of a sound, and of a film's track.
const TextColumns<MediaElement> soundTexts = {
    { "format", &MediaElement::format },
    { "canal", &MediaElement::canal },
    { "taux", &MediaElement::taux },
    { "Taille", &MediaElement::taille },
};

const TextColumns<MediaElement> filmTexts = {
    { "Auteur", &MediaElement::auteur },
    { "realisateur", &MediaElement::realisateur },
    { "acteur", &MediaElement::acteur },
    { "Date", &MediaElement::date },
    { "duree", &MediaElement::duree },
    { "Categorie", &MediaElement::categorie },
    { "type", &MediaElement::type },
    { "Commentaire", &MediaElement::commentaire },
    { "numerique", &MediaElement::numerique },
    { "image", &MediaElement::image },
    { "participant", &MediaElement::participant },
    { "lieu", &MediaElement::lieu },
    { "jour_nuit", &MediaElement::jourNuit },
    { "interieur_exterieur", &MediaElement::interieurExterieur },
    { "decor", &MediaElement::decor },
    { "plan", &MediaElement::plan },
    { "effets", &MediaElement::effets },
    { "technique", &MediaElement::technique },
};

TextColumns<MediaElement> textsOf(Domain domain)
{
    TextColumns<MediaElement> texts
        = { { "Libelle", &MediaElement::libelle }, { "info", &MediaElement::info } };
    const auto append = [&](const auto &more) { texts.insert(texts.end(), more.begin(), more.end()); };
    if (domain == Domain::Image)
        append(imageTexts);
    if (domain == Domain::Son || domain == Domain::Film)
        append(soundTexts);
    if (domain == Domain::Film)
        append(filmTexts);
    return texts;
}

Cells cellsToStore(Domain domain, const MediaElement &element)
{
    if (trimBlanks(element.libelle).isEmpty())
        throw DatabaseError{ "Le titre est vide" };
    Cells cells = cellsOf(textsOf(domain), element);
    cells.push_back({ "Recherche", searchText(element.libelle) });
    cells.push_back({ "Sujet", element.theme });
    if (domain == Domain::Film)
        cells.push_back({ "sonorise", element.sonorise });
    return cells;
}

// The file reference that `stored` has once its path is `path`.
RecordId followPath(FileRepository files, const MediaElement &stored, const QString &path)
{
    if (!path.isEmpty() && path == stored.path) {
        need(files.refresh(stored.fichier));
        return stored.fichier.id;
    }
    need(files.remove(stored.fichier.id));
    return path.isEmpty() ? noRow : need(files.add(stored.document, path));
}

} // namespace

Result<MediaElement> MediaRepository::get(RecordId id)
{
    const QByteArray &table = tableOf(m_domain).name;
    const auto texts = textsOf(m_domain);
    const QByteArray sql = QByteArray("SELECT Identifiant, IdentifiantDocument, Sujet, IdentifiantFichier, ")
        + (m_domain == Domain::Film ? "sonorise" : "0") + selectionOf(texts) + " FROM " + table
        + " e WHERE Identifiant = ?";
    return m_connection.attempt(
        "Erreur de positionnement sur l'enregistrement n°" + QString::number(id), [&] {
            Statement row(m_connection, sql, id);
            if (!row.next())
                throwMissingRow(table, "Identifiant");
            MediaElement element;
            RecordId file = noRow;
            row.read(element.id, element.document, element.theme, file, element.sonorise);
            readTexts(row, texts, element);
            element.fichier = need(FileRepository(m_connection).find(file)).value_or(ReferenceFichier());
            element.path = element.fichier.path();
            return element;
        });
}

Found MediaRepository::findByPath(RecordId theme, const QString &path)
{
    const QByteArray &table = tableOf(m_domain).name;
    // CROSS JOIN and "+" make the engine start from the file's name, not from all elements of the theme.
    const QByteArray sql = "SELECT e.Identifiant FROM ReferenceFichier f CROSS JOIN " + table
        + " e ON e.IdentifiantFichier = f.Identifiant"
          " WHERE f.Nom = ? AND f.Localisation = ? AND +e.Sujet = ? ORDER BY e.Identifiant";
    const QFileInfo place(path);
    return m_connection.attempt("Problème d'accès à la table : " + table, [&] {
        return Statement(m_connection, sql, place.fileName(), place.path(), theme).first<RecordId>();
    });
}

Result<RecordId> MediaRepository::add(const MediaElement &element)
{
    const QByteArray &table = tableOf(m_domain).name;
    return m_connection.transaction("Erreur lors de l'ajout d'un enregistrement " + table, [&] {
        checkOwners(element.document, element.theme);
        Cells cells = cellsToStore(m_domain, element);
        const RecordId file = need(FileRepository(m_connection).add(element.document, element.path));
        cells.push_back({ "IdentifiantFichier", file });
        cells.push_back({ "IdentifiantDocument", element.document });
        return insertRow(m_connection, table, cells);
    });
}

Outcome MediaRepository::update(const MediaElement &element)
{
    const QByteArray &table = tableOf(m_domain).name;
    return m_connection.transaction("Erreur lors de la mise à jour d'un enregistrement " + table, [&] {
        Cells cells = cellsToStore(m_domain, element);
        const RecordId file = followPath(FileRepository(m_connection), need(get(element.id)), element.path);
        cells.push_back({ "IdentifiantFichier", file });
        updateRow(m_connection, table, "Identifiant", element.id, cells);
    });
}

} // namespace tarnel
