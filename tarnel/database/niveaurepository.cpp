#include "tarnel/database/niveaurepository.h"

#include "common/core/host.h"
#include "tarnel/database/engine/statement.h"

#include <QSet>
#include <algorithm>
#include <cstring>
#include <unordered_map>

namespace tarnel
{

namespace
{

constexpr qsizetype longestPath = 255;
const QString addNiveauFailure = "Ajout d'un nouveau Niveau dans la base impossible.";
const QString positionsFailure = "Erreur sur la mise à jour des positions";
const QByteArray thisNode = " WHERE IdentifiantDocument = ? AND IdentifiantNiveau = ?";

QByteArray typeNiveau(NodeKind kind, bool hasText)
{
    return QByteArray(kind == NodeKind::Feuille ? "Feuille" : "Noeud") + (hasText ? "" : " vide");
}

QString updateNiveauFailure(const QString &column)
{
    return "Erreur de mise à jour d'informations sur le champ <" + column + "> Node";
}

[[noreturn]] void throwMissingNode()
{
    throwMissingRow("ListeNiveau", "IdentifiantNiveau");
}

// Pages of different ages can leave a text without its end.
bool isWholeRtf(const QByteArray &rtf)
{
    qsizetype openGroups = 0;
    for (const char *c = rtf.constData(); (c = std::strpbrk(c, "\\{}")); ++c) {
        if (*c != '\\')
            openGroups += *c == '{' ? 1 : -1;
        else if (c[1] != '\0')
            ++c;
    }
    return openGroups <= 0;
}

// `rows` come with the children of one parent together and in their order.
std::vector<Niveau> inTreeOrder(std::vector<Niveau> rows)
{
    std::unordered_map<RecordId, size_t> firstChild;
    for (size_t i = 0; i < rows.size(); ++i) {
        if (i == 0 || rows[i].parent != rows[i - 1].parent)
            firstChild.emplace(rows[i].parent, i);
    }
    std::vector<Niveau> tree;
    tree.reserve(rows.size());
    // For each level that is being walked, its parent and its next row: no recursion, whatever the depth.
    std::vector<std::pair<RecordId, size_t>> levels;
    const auto descend = [&](RecordId parent) {
        if (const auto entry = firstChild.extract(parent))
            levels.emplace_back(parent, entry.mapped());
    };
    descend(noNode);
    while (!levels.empty()) {
        auto &[parent, next] = levels.back();
        if (next == rows.size() || rows[next].parent != parent) {
            levels.pop_back();
            continue;
        }
        tree.push_back(std::move(rows[next++]));
        tree.back().depth = int(levels.size()) - 1;
        descend(tree.back().id);
    }
    return tree;
}

// The rows of one Document's tree.
class TreeRows
{
public:
    TreeRows(Connection &connection, RecordId document)
        : m_connection(connection)
        , m_document(document)
    {
    }

    template <class T> T field(RecordId node, const QByteArray &column)
    {
        Statement row(m_connection, "SELECT " + column + " FROM ListeNiveau" + thisNode, m_document, node);
        auto value = row.first<T>();
        if (!value)
            throwMissingNode();
        return std::move(*value);
    }

    template <class... Values> void set(RecordId node, const QByteArray &assignments, const Values &...values)
    {
        const QByteArray sql = "UPDATE ListeNiveau SET " + assignments + thisNode;
        if (Statement(m_connection, sql, values..., m_document, node).run() == 0)
            throwMissingNode();
    }

    void setKind(RecordId node, NodeKind kind)
    {
        const QByteArray type = field<QByteArray>(node, "TypeNiveau");
        const QByteArray wanted = typeNiveau(kind, type == "Noeud" || type == "Feuille");
        if (type != wanted)
            set(node, "TypeNiveau = ?", wanted);
    }

    // The titles from the root down to `parent`, each followed by a backslash.
    QString pathBelow(RecordId parent)
    {
        QString path;
        QSet<RecordId> seen = { noNode }; // damaged rows may name each other as parents
        for (RecordId node = parent; !seen.contains(node); node = field<RecordId>(node, "IdPere")) {
            seen.insert(node);
            path = (field<QString>(node, "Titre") + '\\' + path).left(longestPath);
        }
        return path;
    }

    RecordId parentFor(Place place, RecordId relative)
    {
        return place == Place::LastChild ? relative : field<RecordId>(relative, "IdPere");
    }

    int lastPosition(RecordId parent)
    {
        const QByteArray sql
            = "SELECT max(PositionFils) FROM ListeNiveau WHERE IdentifiantDocument = ? AND IdPere = ?";
        return Statement(m_connection, sql, m_document, parent).count();
    }

    // Numbers the children of `parent` from 1, all but `moving`, and gives the position that it left free.
    int makeRoom(RecordId parent, Place place, RecordId relative, RecordId moving = noNode)
    {
        Statement rows(m_connection,
            "SELECT IdentifiantNiveau, PositionFils FROM ListeNiveau"
            " WHERE IdentifiantDocument = ? AND IdPere = ? AND IdentifiantNiveau <> ? ORDER BY PositionFils",
            m_document, parent, moving);
        const auto siblings = rows.all([](Statement &row) {
            std::pair<RecordId, int> sibling;
            row.read(sibling.first, sibling.second);
            return sibling;
        });
        int last = 0, free = 0;
        for (const auto &[sibling, position] : siblings) {
            if (sibling == relative && place == Place::Before)
                free = ++last;
            if (position != ++last)
                set(sibling, "PositionFils = ?", last);
            if (sibling == relative && place == Place::After)
                free = ++last;
        }
        return free > 0 ? free : last + 1;
    }

    RecordId documentStyle()
    {
        Statement row(
            m_connection, "SELECT IdentifiantStyle FROM Document WHERE Identifiant = ?", m_document);
        const auto style = row.first<RecordId>();
        if (!style)
            throwMissingRow("Document", "Identifiant");
        return *style > 0 ? *style : fallbackStyle;
    }

    RecordId insert(
        const NewNiveau &node, RecordId parent, int position, const QString &above, RecordId style)
    {
        return insertRow(m_connection, "ListeNiveau",
            {
                { "IdentifiantDocument", m_document },
                { "IdPere", parent },
                { "PositionFils", position },
                { "TypeNiveau", typeNiveau(node.kind, !node.rtf.isEmpty()) },
                { "Titre", node.titre },
                { "CheminNiveau", (above + node.titre).left(longestPath) },
                { "IdentifiantStyle", style },
                { "Donnees", node.rtf },
            });
    }

private:
    Connection &m_connection;
    RecordId m_document;
};

} // namespace

Result<std::vector<Niveau>> NiveauRepository::tree(RecordId document)
{
    return m_connection.attempt("Erreur pendant la création de l'arborescence", [&] {
        Statement rows(m_connection,
            "SELECT IdentifiantNiveau, IdPere, Titre, TypeNiveau IN ('Feuille', 'Feuille vide'),"
            " TypeNiveau IN ('Feuille', 'Noeud') FROM ListeNiveau"
            " WHERE IdentifiantDocument = ? ORDER BY IdPere, PositionFils",
            document);
        return inTreeOrder(rows.all([](Statement &row) {
            Niveau node;
            bool feuille = false;
            row.read(node.id, node.parent, node.titre, feuille, node.hasText);
            showProgress(node.parent == noNode ? u"Création Racine : " : u"Création élément : ", node.titre);
            node.kind = feuille ? NodeKind::Feuille : NodeKind::Noeud;
            return node;
        }));
    });
}

Result<bool> NiveauRepository::contains(RecordId document, RecordId node)
{
    return m_connection.attempt("Problème d'accès à la table : ListeNiveau", [&] {
        return Statement(m_connection, "SELECT 1 FROM ListeNiveau" + thisNode, document, node).next();
    });
}

Result<QByteArray> NiveauRepository::unit(RecordId document, RecordId node)
{
    return m_connection.attempt("Chargement de l'unité textuelle impossible", [&] {
        const auto rtf = TreeRows(m_connection, document).field<QByteArray>(node, "Donnees");
        if (!isWholeRtf(rtf))
            m_connection.throwDamaged();
        return rtf == "-1" ? QByteArray() : rtf;
    });
}

Outcome NiveauRepository::storeUnit(RecordId document, RecordId node, const QByteArray &rtf)
{
    return m_connection.attempt("Enregistrement de l'unité textuelle impossible", [&] {
        const bool hasText = !rtf.isEmpty();
        TreeRows(m_connection, document)
            .set(node,
                "Donnees = ?, TypeNiveau = CASE WHEN TypeNiveau IN ('Feuille', 'Feuille vide') THEN ? ELSE ? "
                "END",
                rtf, typeNiveau(NodeKind::Feuille, hasText), typeNiveau(NodeKind::Noeud, hasText));
    });
}

Result<RecordId> NiveauRepository::add(
    RecordId document, const NewNiveau &node, Place place, RecordId relative)
{
    return m_connection.transaction(addNiveauFailure, [&] {
        TreeRows rows(m_connection, document);
        const RecordId parent = rows.parentFor(place, relative);
        const QString above = rows.pathBelow(parent);
        if (place == Place::LastChild && parent != noNode)
            rows.setKind(parent, NodeKind::Noeud);
        return rows.insert(node, parent, rows.makeRoom(parent, place, relative), above, rows.documentStyle());
    });
}

Result<std::vector<RecordId>> NiveauRepository::addOutline(
    RecordId document, RecordId parent, const std::vector<NewNiveau> &outline)
{
    struct Level {
        RecordId parent;
        int lastPosition;
        QString path;
    };
    return m_connection.transaction(addNiveauFailure, [&] {
        TreeRows rows(m_connection, document);
        const RecordId style = rows.documentStyle();
        std::vector<Level> levels = { { parent, rows.lastPosition(parent), rows.pathBelow(parent) } };
        if (parent != noNode && !outline.empty())
            rows.setKind(parent, NodeKind::Noeud);

        std::vector<RecordId> ids;
        for (const NewNiveau &node : outline) {
            showProgress(u"Enregistrement de l'Unité Textuelle : ", node.titre);
            levels.resize(std::clamp<size_t>(size_t(node.depth) + 1, 1, levels.size()));
            Level &level = levels.back();
            ids.push_back(rows.insert(node, level.parent, ++level.lastPosition, level.path, style));
            levels.push_back({ ids.back(), 0, (level.path + node.titre + '\\').left(longestPath) });
        }
        return ids;
    });
}

Outcome NiveauRepository::move(RecordId document, RecordId node, Place place, RecordId relative)
{
    return m_connection.transaction(positionsFailure, [&] {
        TreeRows rows(m_connection, document);
        const RecordId parent = rows.parentFor(place, relative);
        if (place == Place::LastChild && parent != noNode)
            rows.setKind(parent, NodeKind::Noeud);
        rows.set(node, "IdPere = ?, PositionFils = ?", parent, rows.makeRoom(parent, place, relative, node));
    });
}

Outcome NiveauRepository::setOrder(RecordId document, const std::vector<RecordId> &siblings)
{
    return m_connection.transaction(positionsFailure, [&] {
        int position = 0;
        for (const RecordId node : siblings)
            TreeRows(m_connection, document).set(node, "PositionFils = ?", ++position);
    });
}

Outcome NiveauRepository::remove(RecordId document, const std::vector<RecordId> &nodes)
{
    return m_connection.transaction("Erreur lors de la suppression du node", [&] {
        for (const RecordId node : nodes)
            Statement(m_connection, "DELETE FROM ListeNiveau" + thisNode, document, node).run();
    });
}

Outcome NiveauRepository::rename(RecordId document, RecordId node, const QString &titre)
{
    return m_connection.attempt(updateNiveauFailure("Titre"), [&] {
        if (titre.isEmpty())
            throw DatabaseError{ "Le titre est vide" };
        TreeRows(m_connection, document).set(node, "Titre = ?", titre);
    });
}

Outcome NiveauRepository::setKind(RecordId document, RecordId node, NodeKind kind)
{
    return m_connection.attempt(
        updateNiveauFailure("TypeNiveau"), [&] { TreeRows(m_connection, document).setKind(node, kind); });
}

Result<RecordId> NiveauRepository::style(RecordId document, RecordId node)
{
    return m_connection.attempt("Récupération impossible du champ <IdentifiantStyle>",
        [&] { return TreeRows(m_connection, document).field<RecordId>(node, "IdentifiantStyle"); });
}

Outcome NiveauRepository::setStyle(RecordId document, RecordId node, RecordId style)
{
    return m_connection.attempt(updateNiveauFailure("IdentifiantStyle"),
        [&] { TreeRows(m_connection, document).set(node, "IdentifiantStyle = ?", style); });
}

} // namespace tarnel
