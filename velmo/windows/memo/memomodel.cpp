#include "velmo/windows/memo/memomodel.h"

namespace velmo
{

MemoModel::MemoModel(MemoDocument &memo, QObject *parent)
    : QAbstractItemModel(parent)
    , m_memo(memo)
    , m_emptyNoeud(":/icons/node-closed.svg")
    , m_feuille(":/icons/sheet.svg")
{
    m_noeud.addFile(":/icons/node-closed.svg", {}, QIcon::Normal, QIcon::Off);
    m_noeud.addFile(":/icons/open.svg", {}, QIcon::Normal, QIcon::On); // a view's expanded item is "on"

    connect(&memo, &MemoDocument::aboutToInsert, this,
        [this](MemoNode *parent, int row) { beginInsertRows(index(parent), row, row); });
    connect(&memo, &MemoDocument::inserted, this, [this] { endInsertRows(); });
    connect(&memo, &MemoDocument::aboutToRemove, this, [this](MemoNode *node) {
        const int row = node->row();
        beginRemoveRows(index(node->parent()), row, row);
    });
    connect(&memo, &MemoDocument::removed, this, [this] { endRemoveRows(); });
    connect(&memo, &MemoDocument::aboutToMove, this, [this](MemoNode *node, MemoNode *newParent, int newRow) {
        const int row = node->row();
        beginMoveRows(index(node->parent()), row, row, index(newParent), newRow);
    });
    connect(&memo, &MemoDocument::moved, this, [this] { endMoveRows(); });
    connect(&memo, &MemoDocument::changed, this, [this](MemoNode *node) {
        const QModelIndex changed = index(node);
        emit dataChanged(changed, changed);
    });
    connect(&memo, &MemoDocument::aboutToReset, this, [this] { beginResetModel(); });
    connect(&memo, &MemoDocument::reset, this, [this] { endResetModel(); });
}

MemoNode *MemoModel::node(const QModelIndex &index) const
{
    return static_cast<MemoNode *>(index.internalPointer());
}

QModelIndex MemoModel::index(const MemoNode *node) const
{
    return node ? createIndex(node->isRoot() ? 0 : node->row(), 0, node) : QModelIndex();
}

QModelIndex MemoModel::index(int row, int column, const QModelIndex &parent) const
{
    if (row < 0 || row >= rowCount(parent) || column != 0)
        return {};
    return createIndex(row, 0, parent.isValid() ? node(parent)->child(row) : m_memo.root());
}

QModelIndex MemoModel::parent(const QModelIndex &index) const
{
    return index.isValid() ? this->index(node(index)->parent()) : QModelIndex();
}

int MemoModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? node(parent)->childCount() : m_memo.root() ? 1 : 0;
}

QVariant MemoModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid())
        return {};
    const MemoItem &item = node(index)->item();
    if (role == Qt::DisplayRole)
        return item.nom;
    if (role == Qt::DecorationRole) // a view may call an item expanded that has nothing below
        return item.feuille ? m_feuille : hasChildren(index) ? m_noeud : m_emptyNoeud;
    return {};
}

} // namespace velmo
