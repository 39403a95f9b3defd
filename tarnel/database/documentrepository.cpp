#include "tarnel/database/documentrepository.h"

#include "common/core/dates.h"
#include "common/core/text.h"
#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"
#include "tarnel/database/stylerepository.h"

namespace tarnel
{

namespace
{

const QString documentsFailure = "Chargement de la liste des Documents impossible.";
const QString updateDocumentFailure = "Erreur de mise à jour du Document";

const TextColumns<DocumentRecord> properties = {
    { "Titre", &DocumentRecord::titre },
    { "Sujet", &DocumentRecord::sujet },
    { "Auteur", &DocumentRecord::auteur },
    { "Manager", &DocumentRecord::manager },
    { "Organisation", &DocumentRecord::organisation },
    { "Categorie", &DocumentRecord::categorie },
    { "Mots cles", &DocumentRecord::motsCles },
    { "Commentaire", &DocumentRecord::commentaire },
    { "Version", &DocumentRecord::version },
};

const QByteArray documentSelection
    = "SELECT Identifiant, IdentifiantStyle, [Date de creation], [Date de modification]"
    + selectionOf(properties) + " FROM Document e ";

DocumentRecord readDocument(Statement &row)
{
    DocumentRecord document;
    row.read(document.id, document.style, document.dateCreation, document.dateModification);
    readTexts(row, properties, document);
    return document;
}

Cells cellsToStore(const DocumentRecord &document)
{
    if (trimBlanks(document.titre).isEmpty())
        throw DatabaseError{ "Le titre est vide" };
    Cells cells = cellsOf(properties, document);
    cells.push_back({ "Date de modification", sDateDuJour() });
    return cells;
}

QString readFailure(RecordId id)
{
    return "Erreur de positionnement sur le Document n°" + QString::number(id);
}

} // namespace

Result<std::vector<DocumentRecord>> DocumentRepository::all()
{
    return m_connection.attempt(documentsFailure, [&] {
        return Statement(m_connection, documentSelection + "ORDER BY Identifiant").all(readDocument);
    });
}

Result<int> DocumentRepository::count()
{
    return m_connection.attempt("Erreur sur le calcul du nombre de Document",
        [&] { return Statement(m_connection, "SELECT count(*) FROM Document").count(); });
}

Result<bool> DocumentRepository::contains(RecordId id)
{
    return m_connection.attempt(readFailure(id),
        [&] { return Statement(m_connection, "SELECT 1 FROM Document WHERE Identifiant = ?", id).next(); });
}

Result<DocumentRecord> DocumentRepository::get(RecordId id)
{
    return m_connection.attempt(readFailure(id), [&] {
        Statement row(m_connection, documentSelection + "WHERE Identifiant = ?", id);
        if (!row.next())
            throwMissingRow("Document", "Identifiant");
        return readDocument(row);
    });
}

Found DocumentRepository::find(const QString &titre)
{
    return m_connection.attempt(documentsFailure, [&]() -> std::optional<RecordId> {
        Statement titles(m_connection, "SELECT Identifiant, Titre FROM Document ORDER BY Identifiant");
        for (const Label &title : titles.labels()) {
            if (searchText(title.text) == searchText(titre))
                return title.id;
        }
        return {};
    });
}

Result<RecordId> DocumentRepository::add(const DocumentRecord &document)
{
    return m_connection.transaction("Ajout d'un nouveau Document impossible.", [&] {
        Cells cells = cellsToStore(document);
        cells.push_back({ "Date de creation", sDateDuJour() });
        cells.push_back({ "IdentifiantStyle", need(StyleRepository(m_connection).add({})) });
        const RecordId id = insertRow(m_connection, "Document", cells);
        need(AppearanceRepository(m_connection).store(id, {}));
        return id;
    });
}

Outcome DocumentRepository::update(const DocumentRecord &document)
{
    return m_connection.attempt(updateDocumentFailure,
        [&] { updateRow(m_connection, "Document", "Identifiant", document.id, cellsToStore(document)); });
}

Outcome DocumentRepository::setStyle(RecordId id, RecordId style)
{
    return m_connection.attempt(updateDocumentFailure, [&] {
        updateRow(m_connection, "Document", "Identifiant", id, { { "IdentifiantStyle", style } });
    });
}

Outcome DocumentRepository::remove(RecordId id)
{
    const QString failure
        = "Erreur lors de la suppression de l'enregistrement du Document n°" + QString::number(id);
    return m_connection.transaction(failure, [&] {
        const QByteArray stylesNamed
            = "SELECT IdentifiantStyle FROM Document WHERE Identifiant = ?1"
              " UNION SELECT IdentifiantStyle FROM ListeNiveau WHERE IdentifiantDocument = ?1"
              " UNION SELECT IdentifiantStyle FROM ListeTreeView WHERE IdentifiantDocument = ?1";
        const std::vector<RecordId> styles = Statement(m_connection, stylesNamed, id).ids();

        QByteArrayList tables = { "ListeNiveau", "ListeTreeView", "ListeSujet", "ReferenceFichier" };
        for (const Domain domain : themedDomains)
            tables += tableOf(domain).name;
        for (const QByteArray &table : tables)
            Statement(m_connection, "DELETE FROM " + table + " WHERE IdentifiantDocument = ?", id).run();
        Statement(m_connection, "DELETE FROM Document WHERE Identifiant = ?", id).run();
        need(StyleRepository(m_connection).removeUnused(styles));
    });
}

} // namespace tarnel
