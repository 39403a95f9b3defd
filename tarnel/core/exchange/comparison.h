#pragma once

#include "tarnel/core/tree/treemodel.h"

#include <array>
#include <memory>
#include <unordered_map>

namespace tarnel
{

class Session;

// Up to three Documents that hold the same titles in the same order, however these are nested. The first one
// chosen gives the common tree, which stays when its column takes another. Nothing is written to the base,
// and no Document may close or change meanwhile.
class Comparison
{
public:
    static constexpr int columnCount = 3;

    explicit Comparison(Session &session);

    // Gives the message that refuses the Document, or an empty text. Unless it is accepted, the column is
    // empty afterwards.
    Result<QString> choose(int column, RecordId document);

    TreeModel *tree() const { return m_tree; } // null before the first choice
    std::optional<RecordId> document(int column) const { return m_columns[column].document; }
    // The column's unit for a node of the common tree; empty when it has none.
    Result<QByteArray> unit(int column, RecordId node) const;

private:
    struct Column {
        std::optional<RecordId> document;
        std::unordered_map<RecordId, RecordId> nodes; // its own, by those of the common tree
    };

    Result<std::vector<Niveau>> nodesOf(RecordId document) const;
    Outcome takeTreeOf(RecordId document);
    Result<QString> join(int column, RecordId document, const std::vector<Niveau> &nodes);

    Session &m_session;
    TreeModel *m_tree = nullptr;
    std::unique_ptr<TreeModel> m_loadedTree; // when that is the tree of a Document that is not open
    std::array<Column, columnCount> m_columns;
};

} // namespace tarnel
