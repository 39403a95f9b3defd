#include "tarnel/core/tree/treeclipboard.h"

#include "common/core/cutquestion.h"
#include "common/core/host.h"
#include "tarnel/core/succeeded.h"

namespace tarnel
{

namespace
{

bool checkTerminal(DocumentSession &document)
{
    const bool terminal = document.tree().childrenOf(document.currentNode()).empty();
    if (!terminal) {
        InfoMessage("Action impossible sur une arborescence, seuls les Nodes terminaux peuvent être "
                    "\"Couper ou Copier\"");
    }
    return terminal;
}

} // namespace

QString deletionFailure(const Niveau &node)
{
    return "Suppression du Node <" + node.titre + "> interrompue";
}

TreeClipboard::TreeClipboard(Session &session)
    : m_session(session)
{
    connect(&session, &Session::baseClosed, this, [this] {
        m_held.reset();
        m_last = Operation::None;
    });
    connect(&session, &Session::documentOpened, this, [this](DocumentSession &document) {
        // Opened again, it shows the cut node in its place.
        if (m_last == Operation::Cut && m_held->document.id == document.id())
            m_last = Operation::Copy;
        connect(&document.tree(), &TreeModel::aboutToDelete, this,
            [this, id = document.id()](const std::vector<RecordId> &nodes) {
                if (m_held && m_held->document.id == id && std::ranges::count(nodes, m_held->niveau.id) > 0)
                    m_held->lastText = sourceText();
            });
        connect(&document.tree(), &TreeModel::rowsInserted, this, &TreeClipboard::keepLastPaste);
        connect(&document.tree(), &TreeModel::rowsRemoved, this, &TreeClipboard::keepLastPaste);
        connect(&document.tree(), &TreeModel::dataChanged, this, &TreeClipboard::keepLastPaste);
        connect(&document.tree(), &TreeModel::layoutChanged, this, &TreeClipboard::keepLastPaste);
    });
}

void TreeClipboard::copy(DocumentSession &document)
{
    if (checkTerminal(document) && giveUpWaitingCut())
        hold(document, Operation::Copy);
}

void TreeClipboard::cut(DocumentSession &document)
{
    if (!checkTerminal(document) || !document.SaveTextUnit() || !giveUpWaitingCut())
        return;
    hold(document, Operation::Cut);
    document.tree().hide(document.currentNode());
}

void TreeClipboard::paste(DocumentSession &document, Place place)
{
    if (!m_held || !document.SaveTextUnit())
        return;
    const Result<QByteArray> text = heldText();
    if (!succeeded(text))
        return;
    const bool wasCut = m_last == Operation::Cut;
    const bool wasEmpty = document.tree().isEmpty();
    const NewNiveau node = { m_held->niveau.titre, m_held->niveau.kind, *text };
    const auto added = document.tree().add(
        node, place, document.currentNode(), [&] { return wasCut ? deleteCutRow() : Outcome::done(); });
    if (!succeeded(added, "Ajout d'un nouveau Niveau dans la base impossible."))
        return;
    if (wasCut)
        forgetCutNode();
    m_last = Operation::Paste;
    m_pasted = { document.id(), *added, node.rtf };
    const BusyScope busy("Affichage des données...");
    if (document.ChangeNodeCourant(*added) && (wasCut || wasEmpty))
        hold(document, Operation::Copy);
}

void TreeClipboard::undo(DocumentSession &document)
{
    if (m_last == Operation::Cut)
        undoCut(document);
    else if (m_last == Operation::Paste)
        undoPaste(document);
}

std::optional<Label> TreeClipboard::sourceOfLastPaste() const
{
    return m_last == Operation::Paste ? std::optional(m_held->document) : std::nullopt;
}

void TreeClipboard::keepLastPaste()
{
    if (m_last == Operation::Paste)
        m_last = Operation::None;
}

bool TreeClipboard::giveUpWaitingCut()
{
    if (m_last != Operation::Cut)
        return true;
    if (!mayGiveUpCut("le Node", m_held->niveau.titre)
        || !succeeded(deleteCutRow(), deletionFailure(m_held->niveau)))
        return false;
    forgetCutNode();
    return true;
}

Outcome TreeClipboard::deleteCutRow()
{
    return m_session.base().niveaux().remove(m_held->document.id, { m_held->niveau.id });
}

void TreeClipboard::forgetCutNode()
{
    if (DocumentSession *source = m_session.findDocument(m_held->document.id))
        source->tree().forgetHidden();
}

void TreeClipboard::hold(DocumentSession &document, Operation operation)
{
    const TreeModel &tree = document.tree();
    const RecordId id = document.currentNode();
    m_held = { { document.id(), document.title() }, tree.node(id), tree.previousSibling(id),
        tree.nextSibling(id) };
    m_held->text = sourceText();
    m_last = operation;
}

Result<QByteArray> TreeClipboard::heldText()
{
    const Result<bool> exists = m_session.base().niveaux().contains(m_held->document.id, m_held->niveau.id);
    if (!exists)
        return Result<QByteArray>::failed(exists.reason());
    if (!*exists)
        return m_held->lastText;
    // Replacing in a whole base also changes a cut node's row, once its Document has been closed.
    return m_last == Operation::Cut ? sourceText() : m_held->text;
}

// With what was typed there and not stored yet.
Result<QByteArray> TreeClipboard::sourceText()
{
    const RecordId node = m_held->niveau.id;
    const DocumentSession *source = m_session.findDocument(m_held->document.id);
    if (source && source->currentNode() == node && source->hasUnstoredText())
        return source->unit();
    return m_session.base().niveaux().unit(m_held->document.id, node);
}

void TreeClipboard::undoCut(DocumentSession &document)
{
    const auto [place, relative] = m_held->previous != noNode ? std::pair(Place::After, m_held->previous)
        : m_held->next != noNode                              ? std::pair(Place::Before, m_held->next)
                                 : std::pair(Place::LastChild, m_held->niveau.parent);
    if (relative == noNode)
        return InfoMessage("Annulation de la dernière opération sur l'arborescence impossible.");
    if (!document.tree().contains(relative) || !document.SaveTextUnit()
        || !succeeded(document.tree().showAgain(place, relative)))
        return;
    m_last = Operation::None;
    document.ChangeNodeCourant(m_held->niveau.id);
}

void TreeClipboard::undoPaste(DocumentSession &document)
{
    if (document.id() != m_pasted.document)
        return keepLastPaste();
    // A text that is only stored now may be the change after which the paste stays.
    if (!document.SaveTextUnit() || m_last != Operation::Paste)
        return;
    // A copy that the user has written in stays, too, and so does the only copy of a text.
    const auto text = document.tree().loadUnit(m_pasted.id), original = sourceText();
    if (!text || *text != m_pasted.rtf || !original || *original != m_pasted.rtf
        || !document.ChangeNodeCourant(m_pasted.id))
        return;
    const Niveau pasted = document.tree().node(m_pasted.id);
    succeeded(document.tree().removeBranch(pasted.id), deletionFailure(pasted));
}

} // namespace tarnel
