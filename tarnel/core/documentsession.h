#pragma once

#include "tarnel/core/references/referencestyle.h"
#include "tarnel/core/tree/treemodel.h"
#include "tarnel/database/domain.h"

#include <QTextDocument>
#include <QTimer>
#include <functional>

namespace tarnel
{

class Session;

// One open Document: its tree without the texts, and the text unit of the current node, which is the only
// part of a Document that waits in memory to be stored.
class DocumentSession : public QObject
{
    Q_OBJECT

public:
    DocumentSession(Session &session, Base &base, RecordId id, const QString &title);

    Session &session() const { return m_session; }
    Base &base() const { return m_tree.base(); }
    RecordId id() const { return m_tree.document(); }
    const QString &title() const { return m_title; }
    QString caption() const { return m_title + " : " + QString::number(id()); } // of its window
    void setTitle(const QString &title); // once the row has it

    // When the current node leaves the tree its unit goes unsaved, and its neighbour becomes current: whoever
    // wants to keep the text stores it first.
    TreeModel &tree() { return m_tree; }
    QTextDocument &text() { return m_text; }
    QByteArray unit() const; // the same as RTF, empty when it is blank
    QByteArray styledUnit() const; // with the style of its references, for paper and other programs
    RecordId currentNode() const { return m_current; }
    // False while no node is current, and after its unit could not be read.
    bool isEditable() const { return m_editable; }
    bool hasUnstoredText() const { return m_editable && m_text.isModified(); }

    // These two report their failure, after which the node and its changed text stay as they are and the
    // command that called them stops.
    bool ChangeNodeCourant(RecordId node); // stores the unit that it leaves
    bool SaveTextUnit(); // does nothing when the unit is unchanged
    // The same without the report.
    Outcome storeUnit();

    // Reads the current node's unit again, after it was rewritten in the base.
    void LoadTextUnit();
    // For the unit on show and those that follow.
    void setReferenceStyle(const std::optional<ReferenceStyle> &style);

    // Whether a message may come up that no command has asked for. The window answers.
    std::function<bool()> mayInterrupt = [] { return true; };

signals:
    void titleChanged();
    // Another node is current, or none, or the same was read again: text() holds its unit.
    void unitLoaded();
    // Emitted by whoever has changed themes or elements of this Document in the base. `element` is
    // set when only that one was added, changed or deleted.
    void elementsChanged(tarnel::Domain domain, RecordId element = 0);

private:
    Outcome readUnit();
    Outcome writeUnit();
    void storeInPause();
    void setPauseFor(qsizetype rtfSize);
    void releaseIfRemoved(const QModelIndex &parent, int first, int last);
    void takeSuccessor();

    Session &m_session;
    QString m_title;
    TreeModel m_tree;
    QTimer m_pause{ this }; // since the last change; before the text, which signals while it is destroyed
    QTextDocument m_text;
    ReferenceHighlighter m_references{ m_text };
    RecordId m_current = noNode;
    bool m_editable = false;
    bool m_isFailureTold = false; // of storing the text as it stands
    std::optional<RecordId> m_successor; // while the current node is being removed
};

} // namespace tarnel
