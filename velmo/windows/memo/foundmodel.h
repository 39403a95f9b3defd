#pragma once

#include "common/documents/memo/memo.h"

#include <QAbstractListModel>

namespace velmo
{

// The items that a search found, under the names that they had then.
class FoundModel : public QAbstractListModel
{
public:
    FoundModel(const MemoDocument &memo, QObject *parent);

    void setFound(const std::vector<MemoNode *> &nodes);
    // Null for an item that has been deleted since.
    MemoNode *node(const QModelIndex &index) const;

    int rowCount(const QModelIndex &parent) const override;
    QVariant data(const QModelIndex &index, int role) const override;

private:
    void forgetBranch(const MemoNode *branch);

    struct Hit {
        MemoNode *node;
        QString nom;
    };
    std::vector<Hit> m_hits;
};

} // namespace velmo
