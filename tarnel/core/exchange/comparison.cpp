#include "tarnel/core/exchange/comparison.h"

#include "common/core/host.h"
#include "tarnel/core/session.h"

#include <algorithm>

namespace tarnel
{

namespace
{

// The node of `common` from which the trees differ: the first when one has more nodes.
const Niveau *firstDifference(const std::vector<Niveau> &common, const std::vector<Niveau> &other)
{
    if (common.size() != other.size())
        return &common.front();
    // Nobody sees the blanks around a title, and an import from RTF drops them.
    const auto title = [](const Niveau &node) { return node.titre.trimmed(); };
    const auto differing = std::ranges::mismatch(common, other, {}, title, title).in1;
    return differing == common.end() ? nullptr : &*differing;
}

} // namespace

Comparison::Comparison(Session &session)
    : m_session(session)
{
}

Result<QString> Comparison::choose(int column, RecordId document)
{
    m_columns[column] = {};
    if (std::ranges::any_of(m_columns, [&](const Column &other) { return other.document == document; }))
        return QString("Le Document n° %1 est déjà sélectioné.").arg(document);

    if (!m_tree || m_tree->isEmpty()) {
        if (const Outcome taken = takeTreeOf(document); !taken)
            return Result<QString>::failed(taken.reason());
        return join(column, document, m_tree->branch());
    }
    const auto nodes = nodesOf(document);
    return nodes ? join(column, document, *nodes) : Result<QString>::failed(nodes.reason());
}

// The tree of an open Document counts as its window shows it: a node that waits to be pasted is not in it.
Result<std::vector<Niveau>> Comparison::nodesOf(RecordId document) const
{
    if (DocumentSession *open = m_session.findDocument(document))
        return open->tree().branch();
    return whileWaiting("Vérification des corespondances avec l'arborescence de référence...",
        [&base = m_session.base(), document] { return base.niveaux().tree(document); });
}

Outcome Comparison::takeTreeOf(RecordId document)
{
    const BusyScope busy("Création de l'arborescence de référence...");
    if (DocumentSession *open = m_session.findDocument(document)) {
        m_tree = &open->tree();
    } else {
        auto tree = std::make_unique<TreeModel>(m_session.base(), document);
        if (const Outcome loaded = tree->load(); !loaded)
            return loaded;
        m_loadedTree = std::move(tree);
        m_tree = m_loadedTree.get();
    }
    if (!m_tree->isEmpty())
        m_columns = {}; // they hold Documents without nodes, which no longer match
    return Outcome::done();
}

Result<QString> Comparison::join(int column, RecordId document, const std::vector<Niveau> &nodes)
{
    const std::vector<Niveau> common = m_tree->branch();
    if (const Niveau *differing = firstDifference(common, nodes)) {
        return "Ajout du Document n° " + QString::number(document)
            + " impossible.\n\nLa structure hiérarchique n'est pas identique à celle de référence à partir "
              "du "
              "libellé : \n\t"
            + differing->titre;
    }
    m_columns[column].document = document;
    for (size_t i = 0; i < common.size(); ++i)
        m_columns[column].nodes.emplace(common[i].id, nodes[i].id);
    return QString();
}

Result<QByteArray> Comparison::unit(int column, RecordId node) const
{
    const Column &chosen = m_columns[column];
    const auto own = chosen.nodes.find(node);
    return own == chosen.nodes.end() ? QByteArray()
                                     : m_session.base().niveaux().unit(*chosen.document, own->second);
}

} // namespace tarnel
