#include "tarnel/database/stylerepository.h"

#include "tarnel/database/engine/statement.h"

namespace tarnel
{

namespace
{

Cells cellsOf(const TextStyle &style)
{
    return {
        { "Police", style.police },
        { "Taille", style.taille },
        { "Gras", style.gras },
        { "Italique", style.italique },
        { "Souligne", style.souligne },
        { "Barre", style.barre },
        { "Alignement", alignementWord(style.alignement) },
        { "Couleur", colourNumber(style.couleur) },
    };
}

struct AppearanceRow {
    RecordId id = 0;
    RecordId fontStyle = 0;
    TreeAppearance appearance; // without its font
};

std::optional<AppearanceRow> findAppearance(Connection &connection, RecordId document)
{
    Statement row(connection,
        "SELECT IdentifiantTreeView, IdentifiantStyle, Style, Indentation, LineStyle FROM ListeTreeView"
        " WHERE IdentifiantDocument = ?",
        document);
    if (!row.next())
        return {};
    AppearanceRow found;
    TreeAppearance &look = found.appearance;
    row.read(found.id, found.fontStyle, look.style, look.indentation, look.lineStyle);
    return found;
}

} // namespace

Result<std::optional<TextStyle>> StyleRepository::find(RecordId id)
{
    const QString failure = "Erreur de récupération des informations sur le Style n°" + QString::number(id);
    return m_connection.attempt(failure, [&]() -> std::optional<TextStyle> {
        Statement row(m_connection,
            "SELECT Police, Taille, Gras, Italique, Souligne, Barre, Alignement, Couleur FROM ListeStyle"
            " WHERE IdentifiantStyle = ?",
            id);
        if (!row.next())
            return {};
        TextStyle style;
        QString alignement, couleur;
        row.read(style.police, style.taille, style.gras, style.italique, style.souligne, style.barre,
            alignement, couleur);
        style.alignement = alignementOf(alignement);
        style.couleur = colourOfNumber(couleur);
        return style;
    });
}

Result<RecordId> StyleRepository::add(const TextStyle &style)
{
    return m_connection.attempt("Ajout d'un nouveaul Style impossible.",
        [&] { return insertRow(m_connection, "ListeStyle", cellsOf(style)); });
}

Outcome StyleRepository::update(RecordId id, const TextStyle &style)
{
    return m_connection.attempt("Mise à jour de la table <ListeStyle> impossible.",
        [&] { updateRow(m_connection, "ListeStyle", "IdentifiantStyle", id, cellsOf(style)); });
}

Outcome StyleRepository::removeUnused(const std::vector<RecordId> &styles)
{
    const QByteArray sql = "DELETE FROM ListeStyle WHERE IdentifiantStyle = ?1"
                           " AND NOT EXISTS (SELECT 1 FROM Document WHERE IdentifiantStyle = ?1)"
                           " AND NOT EXISTS (SELECT 1 FROM ListeNiveau WHERE IdentifiantStyle = ?1)"
                           " AND NOT EXISTS (SELECT 1 FROM ListeTreeView WHERE IdentifiantStyle = ?1)";
    const QString failure = "Erreur lors de la suppression de l'enregistrement du Style";
    return m_connection.transaction(failure, [&] {
        for (const RecordId id : styles) {
            need(m_connection.attempt(
                failure + " n°" + QString::number(id), [&] { Statement(m_connection, sql, id).run(); }));
        }
    });
}

Result<TreeAppearance> AppearanceRepository::get(RecordId document)
{
    return m_connection.attempt(
        "Probléme lors de l'initialisation du style par défaut de l'arborescence", [&]() -> TreeAppearance {
            auto row = findAppearance(m_connection, document);
            if (!row) {
                need(store(document, {}));
                return {};
            }
            row->appearance.font
                = need(StyleRepository(m_connection).find(row->fontStyle)).value_or(TextStyle());
            return row->appearance;
        });
}

Outcome AppearanceRepository::store(RecordId document, const TreeAppearance &appearance)
{
    return m_connection.transaction("Erreur lors de la mise à jour d'informations sur l'arborescence", [&] {
        StyleRepository styles(m_connection);
        const auto row = findAppearance(m_connection, document);
        const bool hasFont = row && need(styles.find(row->fontStyle));
        if (hasFont)
            need(styles.update(row->fontStyle, appearance.font));
        const Cells cells = {
            { "IdentifiantDocument", document },
            { "IdentifiantStyle", hasFont ? row->fontStyle : need(styles.add(appearance.font)) },
            { "Style", appearance.style },
            { "Indentation", appearance.indentation },
            { "LineStyle", appearance.lineStyle },
        };
        if (row)
            updateRow(m_connection, "ListeTreeView", "IdentifiantTreeView", row->id, cells);
        else
            insertRow(m_connection, "ListeTreeView", cells);
    });
}

} // namespace tarnel
