#include "tarnel/database/choicerepository.h"

#include "common/core/text.h"
#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"

namespace tarnel
{

namespace
{

Cells labelCells(const QString &label)
{
    const QString trimmed = trimBlanks(label);
    if (trimmed.isEmpty())
        throw DatabaseError{ "Le libellé est vide" };
    return { { "Libelle", trimmed }, { "Recherche", searchText(trimmed) } };
}

QString choicesFailure(Choice table)
{
    return "Problème d'accès à la table : " + tableOf(table);
}

QString addChoiceFailure(const QString &label)
{
    return "Ajout d'un nouveau enregistrement <" + label + "> impossible.";
}

QString updateChoiceFailure(Choice table, const QString &column)
{
    return "Erreur de mise à jour de la table <" + tableOf(table) + "> sur l'item <" + column + '>';
}

} // namespace

ChoiceRepository::ChoiceRepository(Connection &connection, Choice table)
    : Repository(connection)
    , m_table(table)
{
}

Result<Labels> ChoiceRepository::list()
{
    const QByteArray sql = "SELECT Identifiant, Libelle FROM " + tableOf(m_table) + " ORDER BY Identifiant";
    return m_connection.attempt(
        choicesFailure(m_table), [&] { return Statement(m_connection, sql).labels(); });
}

Result<Label> ChoiceRepository::newest()
{
    const QByteArray sql
        = "SELECT Identifiant, Libelle FROM " + tableOf(m_table) + " ORDER BY Identifiant DESC LIMIT 1";
    return m_connection.attempt(choicesFailure(m_table), [&] {
        const Labels labels = Statement(m_connection, sql).labels();
        return labels.empty() ? Label() : labels.front();
    });
}

Result<QString> ChoiceRepository::label(RecordId id)
{
    const QByteArray table = tableOf(m_table);
    return m_connection.attempt("Problème de récupération du libellé de la Table : " + table, [&] {
        Statement row(m_connection, "SELECT Libelle FROM " + table + " WHERE Identifiant = ?", id);
        return row.first<QString>().value_or(QString());
    });
}

Found ChoiceRepository::find(const QString &label)
{
    const QString wanted = searchText(trimBlanks(label));
    if (wanted.isEmpty())
        return Found(std::nullopt);
    const QByteArray table = tableOf(m_table);
    const QByteArray sql = "SELECT Identifiant FROM " + table + " WHERE Recherche = ? ORDER BY Identifiant";
    return m_connection.attempt("Problème de récupération de l'idenfifiant de la table : " + table,
        [&] { return Statement(m_connection, sql, wanted).first<RecordId>(); });
}

Result<AddedLabel> ChoiceRepository::add(const QString &label)
{
    return m_connection.attempt(addChoiceFailure(label), [&]() -> AddedLabel {
        if (const auto found = need(find(label)))
            return { *found, false };
        return { insertRow(m_connection, tableOf(m_table), labelCells(label)), true };
    });
}

Result<RecordId> ChoiceRepository::numberFor(const QString &label)
{
    if (trimBlanks(label).isEmpty())
        return noRow;
    const auto added = add(label);
    return added ? Result(added->id) : Result<RecordId>::failed(added.reason());
}

Outcome ChoiceRepository::rename(RecordId id, const QString &label)
{
    return m_connection.attempt(updateChoiceFailure(m_table, "Libelle"),
        [&] { updateRow(m_connection, tableOf(m_table), "Identifiant", id, labelCells(label)); });
}

Outcome ChoiceRepository::respell(const QString &label)
{
    const Found found = find(label);
    if (!found)
        return Outcome::failed(found.reason());
    return *found ? rename(**found, label) : Outcome::done();
}

Outcome ChoiceRepository::remove(RecordId id)
{
    const QByteArray table = tableOf(m_table);
    return m_connection.attempt("Problème lors de la suppression d'un item de la Table : " + table,
        [&] { Statement(m_connection, "DELETE FROM " + table + " WHERE Identifiant = ?", id).run(); });
}

ModeleRepository::ModeleRepository(Connection &connection)
    : ChoiceRepository(connection, Choice::Modele)
{
}

Result<std::vector<ModeleRecord>> ModeleRepository::all()
{
    return m_connection.attempt(choicesFailure(Choice::Modele), [&] {
        Statement rows(
            m_connection, "SELECT Identifiant, Libelle, Modele FROM ListeModeleBiblio ORDER BY Identifiant");
        return rows.all([](Statement &row) {
            ModeleRecord modele;
            row.read(modele.id, modele.nom, modele.texte);
            return modele;
        });
    });
}

Outcome ModeleRepository::setText(RecordId id, const QString &texte)
{
    return m_connection.attempt(updateChoiceFailure(Choice::Modele, "Modele"), [&] {
        updateRow(m_connection, tableOf(Choice::Modele), "Identifiant", id, { { "Modele", texte } });
    });
}

Result<AddedLabel> ModeleRepository::store(const QString &nom, const QString &texte)
{
    return m_connection.transaction(addChoiceFailure(nom), [&] {
        const AddedLabel added = need(add(nom));
        need(setText(added.id, texte));
        return added;
    });
}

} // namespace tarnel
