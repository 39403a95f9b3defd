#include "tarnel/database/elementrepository.h"

#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"
#include "tarnel/database/filerepository.h"

namespace tarnel
{

namespace
{

struct Sentences {
    QString find;
    QString remove;
};

Sentences sentencesOf(Domain domain)
{
    const QString find = "Erreur de recherche sur ";
    const QString remove = "Erreur lors de la suppression ";
    switch (domain) {
    case Domain::Glossaire:
        return { find + "le Terme ", remove + "de l'enregistrement du Terme n°" };
    case Domain::Image:
        return { find + "l'Image ", remove + "de l'enregistrement de l'Image n°" };
    case Domain::Son:
        return { find + "l'enregistrement Son ", remove + "de l'enregistrement du Son n°" };
    case Domain::Film:
        return { find + "l'enregistrement Film ", remove + "de l'enregistrement du Film n°" };
    case Domain::Fichier:
        return { find + "l'enregistrement Fichier ", remove + "d'un enregistrement Fichier n°" };
    default:
        return { find + "le Courant ", remove + "de la Référence Bibliographique n°" };
    }
}

QString elementsFailure(const ElementTable &table)
{
    return "Problème d'accès à la table : " + table.name;
}

Result<int> countWhere(Connection &connection, Domain domain, const QByteArray &column, RecordId value)
{
    const QString failure = domain == Domain::Glossaire ? "Erreur sur le calcul du nombre de Terme"
        : domain == Domain::Bibliographie ? "Erreur sur le calcul du nombre de Référence Bibliographique"
                                          : "Erreur calcul nombre d'enregistrement";
    const QByteArray sql = "SELECT count(*) FROM " + tableOf(domain).name + " WHERE " + column + " = ?";
    return connection.attempt(failure, [&] { return Statement(connection, sql, value).count(); });
}

QByteArray elementSelection(const ElementTable &table, const QByteArray &condition)
{
    return "SELECT " + table.key + ", " + table.theme + ", " + table.text + " FROM " + table.name + " e "
        + condition + " ORDER BY " + table.key;
}

ListedElement readListed(Statement &row)
{
    ListedElement element;
    row.read(element.id, element.theme, element.text);
    return element;
}

} // namespace

ElementRepository::ElementRepository(Connection &connection, Domain domain)
    : Repository(connection)
    , m_domain(domain)
{
}

Result<Labels> ElementRepository::list(RecordId theme)
{
    const ElementTable &table = tableOf(m_domain);
    const QByteArray sql = "SELECT " + table.key + ", " + table.text + " FROM " + table.name + " WHERE "
        + table.theme + " = ?";
    return m_connection.attempt(
        elementsFailure(table), [&] { return Statement(m_connection, sql, theme).labels(); });
}

Result<std::optional<ListedElement>> ElementRepository::listed(RecordId id)
{
    const ElementTable &table = tableOf(m_domain);
    return m_connection.attempt(elementsFailure(table), [&] {
        Statement row(m_connection, elementSelection(table, "WHERE " + table.key + " = ?"), id);
        return row.next() ? std::optional(readListed(row)) : std::nullopt;
    });
}

Result<int> ElementRepository::countInTheme(RecordId theme)
{
    return countWhere(m_connection, m_domain, tableOf(m_domain).theme, theme);
}

Result<int> ElementRepository::countInDocument(RecordId document)
{
    return countWhere(m_connection, m_domain, "IdentifiantDocument", document);
}

Found ElementRepository::find(RecordId theme, const QString &text, RecordId except)
{
    const ElementTable &table = tableOf(m_domain);
    const QByteArray sql = "SELECT " + table.key + " FROM " + table.name + " WHERE " + table.theme
        + " = ? AND " + table.text + " = ? AND " + table.key + " <> ? ORDER BY " + table.key;
    return m_connection.attempt(sentencesOf(m_domain).find + text,
        [&] { return Statement(m_connection, sql, theme, text, except).first<RecordId>(); });
}

Result<std::vector<ListedElement>> ElementRepository::findInDocument(RecordId document, const QString &text)
{
    const QByteArray sql
        = elementSelection(tableOf(m_domain), "WHERE IdentifiantDocument = ? AND Recherche = ?");
    return m_connection.attempt(sentencesOf(m_domain).find + text,
        [&] { return Statement(m_connection, sql, document, searchText(text)).all(readListed); });
}

Result<std::vector<ListedElement>> ElementRepository::findContaining(RecordId document, const QString &part)
{
    const QByteArray sql
        = elementSelection(tableOf(m_domain), "WHERE IdentifiantDocument = ? AND instr(Recherche, ?) > 0");
    return m_connection.attempt(sentencesOf(m_domain).find + part,
        [&] { return Statement(m_connection, sql, document, searchText(part)).all(readListed); });
}

Outcome ElementRepository::remove(RecordId id)
{
    const ElementTable &table = tableOf(m_domain);
    const QByteArray row = " FROM " + table.name + " WHERE " + table.key + " = ?";
    return m_connection.transaction(sentencesOf(m_domain).remove + QString::number(id), [&] {
        if (isMedia(m_domain)) {
            const auto file
                = Statement(m_connection, "SELECT IdentifiantFichier" + row, id).first<RecordId>();
            need(FileRepository(m_connection).remove(file.value_or(noRow)));
        }
        if (Statement(m_connection, "DELETE" + row, id).run() == 0)
            throwMissingRow(table.name, table.key);
    });
}

void ElementRepository::checkOwners(RecordId document, RecordId theme)
{
    if (document < 1)
        throwMissingRow("Document", "Identifiant");
    if (theme < 1)
        throwMissingRow("ListeSujet", "Identifiant");
}

} // namespace tarnel
