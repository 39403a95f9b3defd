#pragma once

#include "tarnel/database/niveaurepository.h"

#include <QAbstractItemModel>
#include <functional>
#include <unordered_map>

namespace tarnel
{

class Base;

// The tree of one Document without its texts: one column of titles with their pictures. Nodes are known by
// their ids. Every change goes to the base first, so a failure leaves both as they were. Nothing here
// asks or shows anything, and painting never reads the base. Work on many nodes runs in whileWaiting.
class TreeModel : public QAbstractItemModel
{
    Q_OBJECT

public:
    TreeModel(Base &base, RecordId document, QObject *parent = nullptr);

    Base &base() const { return m_base; }
    RecordId document() const { return m_document; }

    Outcome load();
    // Takes in the nodes that were added to the base directly, as an import does. Views keep their
    // selection and what is folded.
    Outcome refresh();

    bool isEmpty() const { return childrenOf(noNode).empty(); }
    int count() const { return int(m_nodes.size()) - 1; }
    bool contains(RecordId id) const { return id != noNode && m_nodes.contains(id); }
    // Of a node that is there; good until the next change.
    const Niveau &node(RecordId id) const { return m_nodes.at(id).niveau; }
    const std::vector<RecordId> &childrenOf(RecordId id) const { return m_nodes.at(id).children; }
    // A node and all below it, each before its children; the whole tree for noNode.
    std::vector<Niveau> branch(RecordId top = noNode) const;

    // These answer noNode when there is none.
    RecordId firstNode() const;
    RecordId previousSibling(RecordId id) const;
    RecordId nextSibling(RecordId id) const;
    // What takes the selection when this node goes: the next sibling, else the previous, else the parent.
    RecordId neighbour(RecordId id) const;
    RecordId nodeAt(const QModelIndex &index) const;
    QModelIndex indexOf(RecordId id) const;

    // The RTF of a node, empty when it has none.
    Result<QByteArray> loadUnit(RecordId id) const;
    // Empty `rtf` discards the unit. The node's picture follows.
    Outcome storeUnit(RecordId id, const QByteArray &rtf);

    // `alongside` is further work for the same transaction.
    Result<RecordId> add(const NewNiveau &node, Place place, RecordId relative,
        const std::function<Outcome()> &alongside = {});
    // After the children of `parent`. Gives the id of the outline's first node.
    Result<RecordId> addOutline(RecordId parent, const std::vector<NewNiveau> &outline);
    Outcome rename(RecordId id, const QString &titre);
    Outcome setKind(RecordId id, NodeKind kind);
    Outcome sortChildren(RecordId id);
    // Makes every node with children a Noeud, every other a Feuille. A hidden child counts: it may come back.
    Outcome verify();
    // The node with all below it.
    Outcome removeBranch(RecordId id);
    void announceDeletion(); // of the whole tree, with its Document

    // Takes a node without children out of sight, as a cut does; its row stays. One node at a time.
    void hide(RecordId id);
    Outcome showAgain(Place place, RecordId relative);
    // Its row has been deleted.
    void forgetHidden() { m_hidden.reset(); }

    QModelIndex index(int row, int column, const QModelIndex &parent = {}) const override;
    QModelIndex parent(const QModelIndex &index) const override;
    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    bool hasChildren(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;
    // A title edited in place.
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;

signals:
    // A title edited in place was not stored; the node shows its former one.
    void renameFailed(const QString &reason);
    // Their texts can still be read.
    void aboutToDelete(const std::vector<RecordId> &nodes);

private:
    struct Node {
        Niveau niveau;
        int row = 0;
        std::vector<RecordId> children;
    };

    NiveauRepository niveaux() const;
    void attach(const Niveau &niveau);
    void append(const std::vector<Niveau> &nodes);
    void insert(Niveau niveau, Place place, RecordId relative);
    void takeOut(RecordId id);
    void renumber(RecordId parent, int fromRow);
    void change(RecordId id, const std::function<void(Niveau &)> &how);

    Base &m_base;
    RecordId m_document;
    std::unordered_map<RecordId, Node> m_nodes; // noNode holds the roots
    std::optional<Niveau> m_hidden;
};

} // namespace tarnel
