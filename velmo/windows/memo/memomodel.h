#pragma once

#include "common/documents/memo/memo.h"

#include <QAbstractItemModel>
#include <QIcon>

namespace velmo
{

// A memo as a tree view shows it. It holds nothing of its own: an index points to the document's item.
class MemoModel : public QAbstractItemModel
{
    Q_OBJECT

public:
    explicit MemoModel(MemoDocument &memo, QObject *parent = nullptr);

    // None for an invalid index.
    MemoNode *node(const QModelIndex &index) const;
    QModelIndex index(const MemoNode *node) const;

    using QAbstractItemModel::index;
    QModelIndex index(int row, int column, const QModelIndex &parent) const override;
    QModelIndex parent(const QModelIndex &index) const override;
    int rowCount(const QModelIndex &parent) const override;
    int columnCount(const QModelIndex &) const override { return 1; }
    bool hasChildren(const QModelIndex &parent) const override { return rowCount(parent) > 0; }
    QVariant data(const QModelIndex &index, int role) const override;

private:
    MemoDocument &m_memo;
    QIcon m_noeud, m_emptyNoeud, m_feuille;
};

} // namespace velmo
