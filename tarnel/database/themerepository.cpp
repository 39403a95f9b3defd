#include "tarnel/database/themerepository.h"

#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"

namespace tarnel
{

namespace
{

const QString themesFailure = "Chargement de la liste des Sujets de la base impossible.";

void refuseEmpty(const QString &label)
{
    if (label.isEmpty())
        throw DatabaseError{ "Le libellé est vide" };
}

} // namespace

Result<Labels> ThemeRepository::list(RecordId document, Domain domain)
{
    const QByteArray sql = "SELECT Identifiant, Libelle FROM ListeSujet"
                           " WHERE IdentifiantDocument = ? AND [Type Sujet] = ? ORDER BY Identifiant";
    return m_connection.attempt(themesFailure,
        [&] { return Statement(m_connection, sql, document, tableOf(domain).typeSujet).labels(); });
}

Result<Labels> ThemeRepository::listInBase(Domain domain)
{
    const QByteArray sql
        = "SELECT Identifiant, Libelle FROM ListeSujet WHERE [Type Sujet] = ? ORDER BY Identifiant";
    return m_connection.attempt(
        themesFailure, [&] { return Statement(m_connection, sql, tableOf(domain).typeSujet).labels(); });
}

Result<QString> ThemeRepository::label(RecordId theme)
{
    return m_connection.attempt("Erreur de positionnement sur le Sujet n°" + QString::number(theme), [&] {
        Statement row(m_connection, "SELECT Libelle FROM ListeSujet WHERE Identifiant = ?", theme);
        return row.first<QString>().value_or(QString());
    });
}

Found ThemeRepository::find(RecordId document, Domain domain, const QString &label)
{
    const QByteArray sql = "SELECT Identifiant FROM ListeSujet WHERE IdentifiantDocument = ?"
                           " AND [Type Sujet] = ? AND Libelle = ? ORDER BY Identifiant";
    return m_connection.attempt("Erreur de recherche sur le libellé " + label, [&] {
        return Statement(m_connection, sql, document, tableOf(domain).typeSujet, label).first<RecordId>();
    });
}

Result<AddedLabel> ThemeRepository::add(RecordId document, Domain domain, const QString &label)
{
    return m_connection.attempt("Ajout d'un nouveau sujet <" + label + "> impossible.", [&]() -> AddedLabel {
        refuseEmpty(label);
        if (document < 1)
            throwMissingRow("Document", "Identifiant");
        if (const auto found = need(find(document, domain, label)))
            return { *found, false };
        const Cells cells = {
            { "IdentifiantDocument", document },
            { "Libelle", label },
            { "Type Sujet", tableOf(domain).typeSujet },
        };
        return { insertRow(m_connection, "ListeSujet", cells), true };
    });
}

Outcome ThemeRepository::rename(RecordId theme, const QString &label)
{
    const auto former = this->label(theme);
    if (!former)
        return Outcome::failed(former.reason());
    return m_connection.attempt("Erreur lors de la modification du libellé " + *former, [&] {
        refuseEmpty(label);
        updateRow(m_connection, "ListeSujet", "Identifiant", theme, { { "Libelle", label } });
    });
}

Outcome ThemeRepository::remove(RecordId theme)
{
    const QString failure
        = "Erreur lors de la suppression de l'enregistrement du Sujet n°" + QString::number(theme);
    return m_connection.transaction(failure, [&] {
        for (const Domain domain : themedDomains) {
            const ElementTable &table = tableOf(domain);
            const QByteArray elements = " FROM " + table.name + " WHERE " + table.theme + " = ?";
            if (isMedia(domain)) {
                const QByteArray files = "SELECT IdentifiantFichier" + elements;
                Statement(
                    m_connection, "DELETE FROM ReferenceFichier WHERE Identifiant IN (" + files + ')', theme)
                    .run();
            }
            Statement(m_connection, "DELETE" + elements, theme).run();
        }
        Statement(m_connection, "DELETE FROM ListeSujet WHERE Identifiant = ?", theme).run();
    });
}

} // namespace tarnel
