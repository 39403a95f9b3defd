#pragma once

#include "tarnel/database/records.h"

#include <QByteArray>

namespace tarnel
{

// The parent of the roots, and the id of no node.
constexpr RecordId noNode = 0;

// The style of the nodes of a Document that has none.
constexpr RecordId fallbackStyle = 1;

enum class NodeKind { Noeud, Feuille };

// Where a node goes, seen from another one. The last child of noNode is the last root.
enum class Place { Before, After, LastChild };

// A node without its text.
struct Niveau {
    RecordId id = noNode;
    RecordId parent = noNode;
    int depth = 0; // 0 for a root
    QString titre;
    NodeKind kind = NodeKind::Noeud;
    bool hasText = false;

    bool operator==(const Niveau &) const = default;
};

struct NewNiveau {
    QString titre;
    NodeKind kind = NodeKind::Feuille;
    QByteArray rtf = {}; // empty for a node without text
    int depth = 0; // in an outline: 0 at its top, and at most one more than the node before
};

// The nodes of the Documents' trees and their text units. A node is known by its Document and its id.
// A tree that is on show is changed through its TreeModel.
class NiveauRepository : public Repository
{
public:
    using Repository::Repository;

    // Each node before its children, siblings in their order. No text is read; rows that no root leads to
    // are left out.
    Result<std::vector<Niveau>> tree(RecordId document);
    Result<bool> contains(RecordId document, RecordId node);

    // The RTF of a node, empty when it has none. A damaged text is a failure.
    Result<QByteArray> unit(RecordId document, RecordId node);
    // Empty `rtf` discards the unit. The node is marked full or empty in the same step.
    Outcome storeUnit(RecordId document, RecordId node, const QByteArray &rtf);

    // New nodes take their Document's style; a Feuille that they are put under becomes a Noeud.
    Result<RecordId> add(RecordId document, const NewNiveau &node, Place place, RecordId relative);
    // Many nodes in one transaction, after the children that `parent` has, each of the kind that it says.
    // Gives their ids.
    Result<std::vector<RecordId>> addOutline(
        RecordId document, RecordId parent, const std::vector<NewNiveau> &outline);
    // With all that is below it.
    Outcome move(RecordId document, RecordId node, Place place, RecordId relative);
    // Siblings get the positions 1 to n in this order.
    Outcome setOrder(RecordId document, const std::vector<RecordId> &siblings);
    // Exactly these rows, with their texts.
    Outcome remove(RecordId document, const std::vector<RecordId> &nodes);

    Outcome rename(RecordId document, RecordId node, const QString &titre); // refuses an empty title
    Outcome setKind(RecordId document, RecordId node, NodeKind kind);
    Result<RecordId> style(RecordId document, RecordId node);
    Outcome setStyle(RecordId document, RecordId node, RecordId style);
};

} // namespace tarnel
