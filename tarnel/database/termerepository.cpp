#include "tarnel/database/termerepository.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "tarnel/database/choicerepository.h"
#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"

namespace tarnel
{

namespace
{

const QString termesFailure = "Chargement de liste des Termes de la base impossible.";

QString addTermeFailure(const TermeRecord &terme)
{
    return "Ajout du nouveau terme <" + terme.terme + "> impossible.";
}

QByteArray termeSelection(const QByteArray &condition)
{
    return "SELECT e.IdentifiantTerme, e.IdentifiantDocument, e.Sujet,"
           " (SELECT Libelle FROM ListeSujet WHERE Identifiant = e.Sujet), e.Terme, e.Definition,"
           " (SELECT Libelle FROM ListeLangue WHERE Identifiant = e.Langue),"
           " e.Lematiser, e.Majuscule, e.MajusculeLettre1 FROM Terme e "
        + condition + " ORDER BY e.IdentifiantTerme";
}

TermeRecord readTerme(Statement &row)
{
    TermeRecord terme;
    row.read(terme.id, terme.document, terme.theme, terme.themeLabel, terme.terme, terme.definition,
        terme.langue, terme.lematiser, terme.majuscule, terme.majusculeLettre1);
    return terme;
}

RecordId langueOf(Connection &connection, const TermeRecord &terme)
{
    return need(ChoiceRepository(connection, Choice::Langue).numberFor(terme.langue));
}

Cells changeableCells(const TermeRecord &terme, RecordId langue)
{
    return {
        { "Definition", terme.definition },
        { "Sujet", terme.theme },
        { "Langue", langue },
        { "Lematiser", terme.lematiser },
        { "Majuscule", terme.majuscule },
        { "MajusculeLettre1", terme.majusculeLettre1 },
    };
}

} // namespace

TermeRepository::TermeRepository(Connection &connection)
    : ElementRepository(connection, Domain::Glossaire)
{
}

Result<TermeRecord> TermeRepository::get(RecordId id)
{
    return m_connection.attempt("Erreur de positionnement sur le Terme n°" + QString::number(id), [&] {
        Statement row(m_connection, termeSelection("WHERE e.IdentifiantTerme = ?"), id);
        if (!row.next())
            throwMissingRow("Terme", "IdentifiantTerme");
        return readTerme(row);
    });
}

Result<std::vector<TermeRecord>> TermeRepository::ofTheme(RecordId theme)
{
    const QByteArray sql = termeSelection(inRowOrder(m_domain, "Sujet"));
    return m_connection.attempt(
        termesFailure, [&] { return Statement(m_connection, sql, theme).all(readTerme); });
}

Result<std::vector<TermeRecord>> TermeRepository::ofDocument(RecordId document)
{
    const QByteArray sql = termeSelection(inRowOrder(m_domain, "IdentifiantDocument"));
    return m_connection.attempt(
        termesFailure, [&] { return Statement(m_connection, sql, document).all(readTerme); });
}

Outcome TermeRepository::forEach(const std::function<void(TermeRecord &&)> &visit)
{
    return m_connection.attempt(termesFailure, [&] {
        Statement rows(m_connection, termeSelection({}));
        while (rows.next())
            visit(readTerme(rows));
    });
}

Result<RecordId> TermeRepository::add(const TermeRecord &terme)
{
    return m_connection.transaction(addTermeFailure(terme), [&] { return insert(terme); });
}

Outcome TermeRepository::addAll(const std::vector<TermeRecord> &termes)
{
    return m_connection.transaction(storeFailure, [&] {
        for (const TermeRecord &terme : termes) {
            showProgress(u"Ajout du Terme : ", terme.terme);
            need(m_connection.attempt(addTermeFailure(terme), [&] { insert(terme); }));
        }
    });
}

RecordId TermeRepository::insert(const TermeRecord &terme)
{
    if (trimBlanks(terme.terme).isEmpty())
        throw DatabaseError{ "Le terme est vide" };
    checkOwners(terme.document, terme.theme);
    Cells cells = changeableCells(terme, std::max(0, langueOf(m_connection, terme)));
    cells.push_back({ "IdentifiantDocument", terme.document });
    cells.push_back({ "Terme", terme.terme });
    cells.push_back({ "Recherche", searchText(terme.terme) });
    return insertRow(m_connection, "Terme", cells);
}

Outcome TermeRepository::update(const TermeRecord &terme)
{
    return m_connection.transaction("Mise à jour du terme impossible.", [&] {
        updateRow(m_connection, "Terme", "IdentifiantTerme", terme.id,
            changeableCells(terme, langueOf(m_connection, terme)));
    });
}

} // namespace tarnel
