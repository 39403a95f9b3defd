#include "tarnel/core/tree/treemodel.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "tarnel/core/tree/nodeicons.h"
#include "tarnel/database/base.h"

#include <algorithm>

namespace tarnel
{

namespace
{

// A few rows are written faster than a thread starts.
template <class Work> auto waitingIfMany(size_t nodes, const QString &text, Work work)
{
    return nodes > 20 ? whileWaiting(text, work) : work();
}

std::vector<RecordId> idsOf(const std::vector<Niveau> &nodes)
{
    std::vector<RecordId> ids;
    std::ranges::transform(nodes, std::back_inserter(ids), &Niveau::id);
    return ids;
}

const QString readingText = "Recherche des niveaux d'arborescence du Document ouvert...";

} // namespace

TreeModel::TreeModel(Base &base, RecordId document, QObject *parent)
    : QAbstractItemModel(parent)
    , m_base(base)
    , m_document(document)
{
    m_nodes[noNode].niveau.depth = -1;
}

Outcome TreeModel::load()
{
    const auto tree = whileWaiting(readingText, [this] { return niveaux().tree(m_document); });
    if (!tree)
        return Outcome::failed(tree.reason());
    beginResetModel();
    m_hidden.reset();
    m_nodes.clear();
    m_nodes.reserve(tree->size() + 1);
    m_nodes[noNode].niveau.depth = -1;
    for (const Niveau &niveau : *tree)
        attach(niveau);
    endResetModel();
    return Outcome::done();
}

Outcome TreeModel::refresh()
{
    const auto tree = whileWaiting(readingText, [this] { return niveaux().tree(m_document); });
    if (!tree)
        return Outcome::failed(tree.reason());
    // New nodes stand after the siblings that were there, so they come in runs, one for each known parent.
    std::vector<Niveau> run;
    for (const Niveau &stored : *tree) {
        if (m_hidden && stored.id == m_hidden->id) {
            m_hidden = stored;
        } else if (!contains(stored.id)) {
            if (!run.empty() && stored.depth < run.front().depth)
                append(std::exchange(run, {}));
            run.push_back(stored);
        } else {
            append(std::exchange(run, {}));
            if (stored != node(stored.id))
                change(stored.id, [&](Niveau &niveau) { niveau = stored; });
        }
    }
    append(run);
    return Outcome::done();
}

std::vector<Niveau> TreeModel::branch(RecordId top) const
{
    std::vector<Niveau> nodes;
    std::vector<RecordId> waiting = { top };
    while (!waiting.empty()) {
        const Node &next = m_nodes.at(waiting.back());
        waiting.pop_back();
        if (next.niveau.id != noNode)
            nodes.push_back(next.niveau);
        waiting.insert(waiting.end(), next.children.rbegin(), next.children.rend());
    }
    return nodes;
}

RecordId TreeModel::firstNode() const
{
    return isEmpty() ? noNode : childrenOf(noNode).front();
}

RecordId TreeModel::previousSibling(RecordId id) const
{
    const QModelIndex index = indexOf(id);
    return nodeAt(index.siblingAtRow(index.row() - 1));
}

RecordId TreeModel::nextSibling(RecordId id) const
{
    const QModelIndex index = indexOf(id);
    return nodeAt(index.siblingAtRow(index.row() + 1));
}

RecordId TreeModel::neighbour(RecordId id) const
{
    for (const RecordId sibling : { nextSibling(id), previousSibling(id) }) {
        if (sibling != noNode)
            return sibling;
    }
    return node(id).parent;
}

RecordId TreeModel::nodeAt(const QModelIndex &index) const
{
    return index.isValid() ? RecordId(index.internalId()) : noNode;
}

QModelIndex TreeModel::indexOf(RecordId id) const
{
    return contains(id) ? createIndex(m_nodes.at(id).row, 0, quintptr(id)) : QModelIndex();
}

Result<QByteArray> TreeModel::loadUnit(RecordId id) const
{
    return niveaux().unit(m_document, id);
}

Outcome TreeModel::storeUnit(RecordId id, const QByteArray &rtf)
{
    const Outcome stored = niveaux().storeUnit(m_document, id, rtf);
    if (stored)
        change(id, [&](Niveau &niveau) { niveau.hasText = !rtf.isEmpty(); });
    return stored;
}

Result<RecordId> TreeModel::add(
    const NewNiveau &node, Place place, RecordId relative, const std::function<Outcome()> &alongside)
{
    const auto work = [&] {
        const auto id = niveaux().add(m_document, node, place, relative);
        const Outcome more = id && alongside ? alongside() : Outcome::done();
        return more ? id : Result<RecordId>::failed(more.reason());
    };
    const auto id = alongside ? m_base.transaction(work) : work();
    if (id)
        insert({ .id = *id, .titre = node.titre, .kind = node.kind, .hasText = !node.rtf.isEmpty() }, place,
            relative);
    return id;
}

Result<RecordId> TreeModel::addOutline(RecordId parent, const std::vector<NewNiveau> &outline)
{
    const auto ids = waitingIfMany(outline.size(), "Enregistrement des nouveaux Nodes...",
        [&] { return niveaux().addOutline(m_document, parent, outline); });
    if (!ids)
        return Result<RecordId>::failed(ids.reason());
    if (ids->empty())
        return noNode;

    const int topDepth = node(parent).depth + 1;
    std::vector<RecordId> ancestors = { parent };
    std::vector<Niveau> added;
    for (size_t i = 0; i < outline.size(); ++i) {
        const NewNiveau &given = outline[i];
        ancestors.resize(std::clamp<size_t>(size_t(given.depth) + 1, 1, ancestors.size()));
        const int depth = topDepth + int(ancestors.size()) - 1;
        added.push_back(
            { (*ids)[i], ancestors.back(), depth, given.titre, given.kind, !given.rtf.isEmpty() });
        ancestors.push_back((*ids)[i]);
    }
    change(parent, [](Niveau &niveau) { niveau.kind = NodeKind::Noeud; });
    append(added);
    return ids->front();
}

Outcome TreeModel::rename(RecordId id, const QString &titre)
{
    const Outcome renamed = niveaux().rename(m_document, id, titre);
    if (renamed)
        change(id, [&](Niveau &niveau) { niveau.titre = titre; });
    return renamed;
}

Outcome TreeModel::setKind(RecordId id, NodeKind kind)
{
    const Outcome converted = niveaux().setKind(m_document, id, kind);
    if (converted)
        change(id, [&](Niveau &niveau) { niveau.kind = kind; });
    return converted;
}

Outcome TreeModel::sortChildren(RecordId id)
{
    std::vector<Niveau> sorted;
    for (const RecordId child : childrenOf(id))
        sorted.push_back(node(child));
    // A hidden child is given a position too, or it would share one with a sibling.
    if (m_hidden && m_hidden->parent == id)
        sorted.push_back(*m_hidden);
    std::vector<RecordId> order;
    const Outcome stored = waitingIfMany(sorted.size(), "Mise à jour des positions...", [&] {
        std::ranges::stable_sort(sorted, frenchLess, &Niveau::titre);
        order = idsOf(sorted);
        return niveaux().setOrder(m_document, order);
    });
    if (!stored)
        return stored;

    std::erase_if(order, [this](RecordId child) { return !contains(child); });
    emit layoutAboutToBeChanged({ indexOf(id) }, VerticalSortHint);
    m_nodes.at(id).children = order;
    renumber(id, 0);
    const QModelIndexList before = persistentIndexList();
    QModelIndexList after;
    for (const QModelIndex &index : before)
        after += indexOf(nodeAt(index));
    changePersistentIndexList(before, after);
    emit layoutChanged({ indexOf(id) }, VerticalSortHint);
    return stored;
}

Outcome TreeModel::verify()
{
    std::vector<std::pair<RecordId, NodeKind>> repairs;
    for (const auto &[id, each] : m_nodes) {
        const bool isParent = !each.children.empty() || (m_hidden && m_hidden->parent == id);
        const NodeKind right = isParent ? NodeKind::Noeud : NodeKind::Feuille;
        if (id != noNode && each.niveau.kind != right)
            repairs.emplace_back(id, right);
    }
    const auto repairAll = [&] {
        for (const auto &[id, kind] : repairs) {
            if (const Outcome repaired = niveaux().setKind(m_document, id, kind); !repaired)
                return repaired;
        }
        return Outcome::done();
    };
    const Outcome stored = waitingIfMany(repairs.size(), "Vérification des Noeuds et Feuilles...",
        [&] { return m_base.transaction(repairAll); });
    if (!stored)
        return stored;
    for (const auto &repair : repairs)
        change(repair.first, [&](Niveau &niveau) { niveau.kind = repair.second; });
    return stored;
}

Outcome TreeModel::removeBranch(RecordId id)
{
    const std::vector<RecordId> doomed = idsOf(branch(id));
    emit aboutToDelete(doomed);
    // A hidden node is not deleted with its parent: it takes the place of the branch, where it can be found.
    const bool rescue = m_hidden && std::ranges::count(doomed, m_hidden->parent) > 0;
    const auto work = [&] {
        const Outcome moved
            = rescue ? niveaux().move(m_document, m_hidden->id, Place::After, id) : Outcome::done();
        return moved ? niveaux().remove(m_document, doomed) : moved;
    };
    const Outcome removed = waitingIfMany(doomed.size(), "Suppression des Nodes...",
        [&] { return rescue ? m_base.transaction(work) : work(); });
    if (!removed)
        return removed;
    if (rescue)
        m_hidden->parent = node(id).parent;
    takeOut(id);
    return removed;
}

void TreeModel::announceDeletion()
{
    std::vector<RecordId> doomed = idsOf(branch());
    if (m_hidden)
        doomed.push_back(m_hidden->id);
    emit aboutToDelete(doomed);
}

void TreeModel::hide(RecordId id)
{
    Q_ASSERT(childrenOf(id).empty());
    m_hidden = node(id);
    takeOut(id);
}

Outcome TreeModel::showAgain(Place place, RecordId relative)
{
    Q_ASSERT(m_hidden);
    const Outcome moved = niveaux().move(m_document, m_hidden->id, place, relative);
    if (moved)
        insert(*std::exchange(m_hidden, {}), place, relative);
    return moved;
}

QModelIndex TreeModel::index(int row, int column, const QModelIndex &parent) const
{
    const auto &children = childrenOf(nodeAt(parent));
    if (column != 0 || row < 0 || size_t(row) >= children.size())
        return {};
    return createIndex(row, 0, quintptr(children[size_t(row)]));
}

QModelIndex TreeModel::parent(const QModelIndex &index) const
{
    const RecordId id = nodeAt(index);
    return contains(id) ? indexOf(node(id).parent) : QModelIndex();
}

int TreeModel::rowCount(const QModelIndex &parent) const
{
    const auto found = m_nodes.find(nodeAt(parent));
    return found == m_nodes.end() ? 0 : int(found->second.children.size());
}

int TreeModel::columnCount(const QModelIndex &) const
{
    return 1;
}

bool TreeModel::hasChildren(const QModelIndex &parent) const
{
    return rowCount(parent) > 0;
}

QVariant TreeModel::data(const QModelIndex &index, int role) const
{
    if (!contains(nodeAt(index)))
        return {};
    const Niveau &niveau = node(nodeAt(index));
    switch (role) {
    case Qt::DisplayRole:
    case Qt::EditRole:
        return niveau.titre;
    case Qt::DecorationRole:
        return nodeIcon(niveau.kind, niveau.hasText);
    default:
        return {};
    }
}

Qt::ItemFlags TreeModel::flags(const QModelIndex &index) const
{
    return index.isValid() ? Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsEditable : Qt::NoItemFlags;
}

bool TreeModel::setData(const QModelIndex &index, const QVariant &value, int role)
{
    const RecordId id = nodeAt(index);
    const QString titre = oneLine(value.toString()); // a line end can be pasted
    if (role != Qt::EditRole || !contains(id) || titre.isEmpty() || titre == node(id).titre)
        return false;
    const BusyScope busy("Mise à jour du libellé...");
    const Outcome renamed = rename(id, titre);
    if (!renamed)
        emit renameFailed(renamed.reason());
    return bool(renamed);
}

NiveauRepository TreeModel::niveaux() const
{
    return m_base.niveaux();
}

void TreeModel::attach(const Niveau &niveau)
{
    auto &siblings = m_nodes.at(niveau.parent).children;
    m_nodes[niveau.id] = { niveau, int(siblings.size()), {} };
    siblings.push_back(niveau.id);
}

// `nodes` are new last children of one parent, each followed by what is below it.
void TreeModel::append(const std::vector<Niveau> &nodes)
{
    if (nodes.empty())
        return;
    const RecordId parent = nodes.front().parent;
    const int first = int(childrenOf(parent).size());
    beginInsertRows(
        indexOf(parent), first, first + int(std::ranges::count(nodes, parent, &Niveau::parent)) - 1);
    for (const Niveau &niveau : nodes)
        attach(niveau);
    endInsertRows();
}

void TreeModel::insert(Niveau niveau, Place place, RecordId relative)
{
    const bool below = place == Place::LastChild;
    niveau.parent = below ? relative : node(relative).parent;
    niveau.depth = node(niveau.parent).depth + 1;
    if (below)
        change(relative, [](Niveau &parent) { parent.kind = NodeKind::Noeud; });

    auto &siblings = m_nodes.at(niveau.parent).children;
    const int row = below ? int(siblings.size()) : m_nodes.at(relative).row + (place == Place::After ? 1 : 0);
    beginInsertRows(indexOf(niveau.parent), row, row);
    siblings.insert(siblings.begin() + row, niveau.id);
    m_nodes[niveau.id].niveau = niveau;
    renumber(niveau.parent, row);
    endInsertRows();
}

void TreeModel::takeOut(RecordId id)
{
    const RecordId parent = node(id).parent;
    const int row = m_nodes.at(id).row;
    beginRemoveRows(indexOf(parent), row, row);
    for (const Niveau &niveau : branch(id))
        m_nodes.erase(niveau.id);
    auto &siblings = m_nodes.at(parent).children;
    siblings.erase(siblings.begin() + row);
    renumber(parent, row);
    endRemoveRows();
}

void TreeModel::renumber(RecordId parent, int fromRow)
{
    const auto &children = childrenOf(parent);
    for (size_t row = size_t(fromRow); row < children.size(); ++row)
        m_nodes.at(children[row]).row = int(row);
}

void TreeModel::change(RecordId id, const std::function<void(Niveau &)> &how)
{
    if (m_hidden && m_hidden->id == id)
        how(*m_hidden);
    if (!contains(id))
        return;
    const Niveau before = node(id);
    how(m_nodes.at(id).niveau);
    if (node(id) != before)
        emit dataChanged(indexOf(id), indexOf(id));
}

} // namespace tarnel
