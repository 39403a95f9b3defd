#pragma once

#include "tarnel/core/session.h"

namespace tarnel
{

// What the message box says when a node stays although it was to go.
QString deletionFailure(const Niveau &node);

// The clipboard of one node without children, shared by all Documents and emptied when the base closes.
// A cut node only goes out of sight: its row stays until it is pasted or given up, so neither a crash nor
// closing loses its text. A copied node is pasted with the text of that time, one deleted since with its
// last. The commands act on a Document's current node, ask their own questions and report their own failures.
class TreeClipboard : public QObject
{
public:
    explicit TreeClipboard(Session &session);

    bool isEmpty() const { return !m_held; }

    void copy(DocumentSession &document);
    void cut(DocumentSession &document);
    // Into an empty tree the place is LastChild.
    void paste(DocumentSession &document, Place place);
    void undo(DocumentSession &document);

    // While there is a paste to undo: the Document that its node came from, with its title.
    std::optional<Label> sourceOfLastPaste() const;

private:
    enum class Operation { None, Copy, Cut, Paste };

    struct HeldNode {
        Label document;
        Niveau niveau;
        RecordId previous = noNode;
        RecordId next = noNode;
        Result<QByteArray> text = QByteArray(); // when it was copied or cut
        Result<QByteArray> lastText = QByteArray(); // read when its row is about to be deleted
    };

    struct PastedNode {
        RecordId document = 0;
        RecordId id = noNode;
        QByteArray rtf;
    };

    // Any other change of a tree makes it final: "Annuler" after that change is not meant for it.
    void keepLastPaste();
    bool giveUpWaitingCut();
    Outcome deleteCutRow();
    void forgetCutNode();
    void hold(DocumentSession &document, Operation operation);
    Result<QByteArray> heldText();
    Result<QByteArray> sourceText();
    void undoCut(DocumentSession &document);
    void undoPaste(DocumentSession &document);

    Session &m_session;
    std::optional<HeldNode> m_held;
    PastedNode m_pasted;
    Operation m_last = Operation::None;
};

} // namespace tarnel
