#include "velmo/windows/memo/foundmodel.h"

namespace velmo
{

FoundModel::FoundModel(const MemoDocument &memo, QObject *parent)
    : QAbstractListModel(parent)
{
    connect(&memo, &MemoDocument::aboutToRemove, this, &FoundModel::forgetBranch);
    connect(&memo, &MemoDocument::aboutToReset, this, [this] { setFound({}); });
}

void FoundModel::setFound(const std::vector<MemoNode *> &nodes)
{
    beginResetModel();
    m_hits.clear();
    for (MemoNode *node : nodes)
        m_hits.push_back({ node, node->item().nom });
    endResetModel();
}

MemoNode *FoundModel::node(const QModelIndex &index) const
{
    return m_hits[size_t(index.row())].node;
}

int FoundModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(m_hits.size());
}

QVariant FoundModel::data(const QModelIndex &index, int role) const
{
    return index.isValid() && role == Qt::DisplayRole ? m_hits[size_t(index.row())].nom : QVariant();
}

void FoundModel::forgetBranch(const MemoNode *branch)
{
    for (Hit &hit : m_hits)
        for (const MemoNode *above = hit.node; above; above = above->parent())
            if (above == branch)
                hit.node = nullptr;
}

} // namespace velmo
