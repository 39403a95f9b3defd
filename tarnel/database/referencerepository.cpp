#include "tarnel/database/referencerepository.h"

#include "common/core/host.h"
#include "tarnel/database/choicerepository.h"
#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"

namespace tarnel
{

namespace
{

const QString referencesFailure
    = "Chargement de liste des Références Bibliographiquess de la base impossible.";

QString addReferenceFailure(const ReferenceRecord &reference)
{
    return "Ajout d'un nouveau enregistrement <" + reference.reference + "> impossible.";
}

const TextColumns<ReferenceRecord> referenceTexts = {
    { "Reference", &ReferenceRecord::reference },
    { "Titre", &ReferenceRecord::titre },
    { "Volume", &ReferenceRecord::volume },
    { "Pays/Ville", &ReferenceRecord::pays },
    { "Pages", &ReferenceRecord::pages },
    { "Date", &ReferenceRecord::date },
    { "Annee", &ReferenceRecord::annee },
    { "Nombre pages", &ReferenceRecord::nombrePages },
    { "Nombre tomes", &ReferenceRecord::nombreTomes },
    { "Mots cles", &ReferenceRecord::motsCles },
    { "Notes", &ReferenceRecord::notes },
};

// A column that holds the id of a label.
struct LabelColumn {
    const char *name;
    Choice table;
    QString ReferenceRecord::*field;
};

constexpr LabelColumn referenceLabels[] = {
    { "Auteur", Choice::Auteur, &ReferenceRecord::auteur },
    { "Revue", Choice::Revue, &ReferenceRecord::revue },
    { "Collection/Edition", Choice::Collection, &ReferenceRecord::edition },
    { "Genre", Choice::Genre, &ReferenceRecord::genre },
    { "Langue", Choice::Langue, &ReferenceRecord::langue },
    { "ISBN", Choice::ISBN, &ReferenceRecord::isbn },
    { "Modele", Choice::Modele, &ReferenceRecord::modele },
};

QByteArray referenceSelection(const QByteArray &condition)
{
    static const QByteArray head = [] {
        QByteArray sql = "SELECT e.Identifiant, e.IdentifiantDocument, e.Theme, e.Norme,"
                         " (SELECT Libelle FROM ListeSujet WHERE Identifiant = e.Theme)"
            + selectionOf(referenceTexts);
        for (const LabelColumn &label : referenceLabels)
            sql += ", (SELECT Libelle FROM " + tableOf(label.table) + " WHERE Identifiant = e.[" + label.name
                + "])";
        return sql;
    }();
    return head + " FROM Bibliographie e " + condition + " ORDER BY e.Identifiant";
}

ReferenceRecord readReference(Statement &row)
{
    ReferenceRecord reference;
    row.read(reference.id, reference.document, reference.theme, reference.norme, reference.themeLabel);
    readTexts(row, referenceTexts, reference);
    for (const LabelColumn &label : referenceLabels)
        row.read(reference.*label.field);
    return reference;
}

QStringList readColumn(Statement &&rows)
{
    QStringList values;
    while (const auto value = rows.first<QString>())
        values += *value;
    return values;
}

// Adds the labels that are new.
Cells cellsToStore(Connection &connection, const ReferenceRecord &reference)
{
    Cells cells = cellsOf(referenceTexts, reference);
    cells.push_back({ "Recherche", searchText(reference.reference) });
    cells.push_back({ "Theme", reference.theme });
    cells.push_back({ "Norme", reference.norme });
    for (const LabelColumn &label : referenceLabels) {
        ChoiceRepository choices(connection, label.table);
        const QString &text = reference.*label.field;
        cells.push_back({ label.name,
            label.table == Choice::Modele ? need(choices.find(text)).value_or(noRow)
                                          : need(choices.numberFor(text)) });
    }
    return cells;
}

} // namespace

ReferenceRepository::ReferenceRepository(Connection &connection)
    : ElementRepository(connection, Domain::Bibliographie)
{
}

Result<ReferenceRecord> ReferenceRepository::get(RecordId id)
{
    return m_connection.attempt(
        "Erreur de positionnement sur l'enregistrement n°" + QString::number(id), [&] {
            Statement row(m_connection, referenceSelection("WHERE e.Identifiant = ?"), id);
            if (!row.next())
                throwMissingRow("Bibliographie", "Identifiant");
            return readReference(row);
        });
}

Result<std::vector<ReferenceRecord>> ReferenceRepository::present(const std::vector<RecordId> &ids)
{
    return m_connection.attempt(referencesFailure, [&] {
        const QByteArray sql = referenceSelection("WHERE e.Identifiant = ?");
        std::vector<ReferenceRecord> references;
        for (const RecordId id : ids)
            if (Statement row(m_connection, sql, id); row.next())
                references.push_back(readReference(row));
        return references;
    });
}

Result<bool> ReferenceRepository::isEmpty()
{
    return m_connection.attempt(referencesFailure,
        [&] { return !Statement(m_connection, "SELECT 1 FROM Bibliographie LIMIT 1").next(); });
}

Result<std::vector<ReferenceRecord>> ReferenceRepository::ofTheme(RecordId theme)
{
    return m_connection.attempt(referencesFailure, [&] {
        return Statement(m_connection, referenceSelection(inRowOrder(m_domain, "Theme")), theme)
            .all(readReference);
    });
}

Result<std::vector<ReferenceRecord>> ReferenceRepository::ofDocument(RecordId document)
{
    return m_connection.attempt(referencesFailure, [&] {
        return Statement(
            m_connection, referenceSelection(inRowOrder(m_domain, "IdentifiantDocument")), document)
            .all(readReference);
    });
}

Outcome ReferenceRepository::forEach(const std::function<void(ReferenceRecord &&)> &visit)
{
    return m_connection.attempt(referencesFailure, [&] {
        Statement rows(m_connection, referenceSelection({}));
        while (rows.next())
            visit(readReference(rows));
    });
}

Result<QStringList> ReferenceRepository::annees()
{
    const QByteArray sql = "SELECT DISTINCT Annee FROM Bibliographie WHERE Annee <> ''";
    return m_connection.attempt(referencesFailure, [&] { return readColumn(Statement(m_connection, sql)); });
}

Result<QStringList> ReferenceRepository::isbns()
{
    const QByteArray sql
        = "SELECT Libelle FROM ListeISBN WHERE Identifiant IN (SELECT ISBN FROM Bibliographie)";
    return m_connection.attempt(referencesFailure, [&] { return readColumn(Statement(m_connection, sql)); });
}

Result<RecordId> ReferenceRepository::add(const ReferenceRecord &reference)
{
    return m_connection.transaction(addReferenceFailure(reference), [&] { return insert(reference); });
}

Outcome ReferenceRepository::addAll(const std::vector<ReferenceRecord> &references)
{
    return m_connection.transaction(storeFailure, [&] {
        for (const ReferenceRecord &reference : references) {
            showProgress(u"Importation et enregistrement référence : ", reference.reference);
            need(m_connection.attempt(addReferenceFailure(reference), [&] { insert(reference); }));
        }
    });
}

RecordId ReferenceRepository::insert(const ReferenceRecord &reference)
{
    checkOwners(reference.document, reference.theme);
    Cells cells = cellsToStore(m_connection, reference);
    cells.push_back({ "IdentifiantDocument", reference.document });
    return insertRow(m_connection, "Bibliographie", cells);
}

Outcome ReferenceRepository::update(const ReferenceRecord &reference)
{
    return m_connection.transaction("Mise à jour de la table <Bibliographie> impossible.", [&] {
        updateRow(m_connection, "Bibliographie", "Identifiant", reference.id,
            cellsToStore(m_connection, reference));
    });
}

} // namespace tarnel
