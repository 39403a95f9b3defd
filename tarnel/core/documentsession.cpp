#include "tarnel/core/documentsession.h"

#include "common/core/host.h"
#include "common/core/markup/rtfcomposer.h"
#include "common/core/markup/rtfdocument.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/core/text/unitformat.h"

#include <QGuiApplication>

namespace tarnel
{

DocumentSession::DocumentSession(Session &session, Base &base, RecordId id, const QString &title)
    : m_session(session)
    , m_title(title)
    , m_tree(base, id)
{
    setUpUnitDocument(m_text);
    connect(&m_text, &QTextDocument::contentsChanged, &m_pause, qOverload<>(&QTimer::start));
    connect(&m_pause, &QTimer::timeout, this, &DocumentSession::storeInPause);
    connect(&m_tree, &TreeModel::rowsAboutToBeRemoved, this, &DocumentSession::releaseIfRemoved);
    connect(&m_tree, &TreeModel::rowsRemoved, this, &DocumentSession::takeSuccessor);
}

void DocumentSession::setTitle(const QString &title)
{
    m_title = title;
    emit titleChanged();
}

bool DocumentSession::ChangeNodeCourant(RecordId node)
{
    if (node == m_current)
        return true;
    if (m_successor || !SaveTextUnit())
        return false;
    m_current = m_tree.contains(node) ? node : noNode;
    LoadTextUnit();
    return true;
}

bool DocumentSession::SaveTextUnit()
{
    const Outcome stored = storeUnit();
    m_isFailureTold = !stored;
    return succeeded(stored);
}

QByteArray DocumentSession::unit() const
{
    return isBlankDocument(m_text) ? QByteArray() : writeRtf(m_text);
}

QByteArray DocumentSession::styledUnit() const
{
    RtfComposer composer;
    ReferenceStyler styler(composer, m_references.style());
    readDocument(m_text, styler);
    return composer.finish();
}

Outcome DocumentSession::storeUnit()
{
    if (!hasUnstoredText())
        return Outcome::done();
    const BusyScope busy(isBlankDocument(m_text)
            ? "Suppression de l'Unité Textuelle vide..."
            : "Enregistrement des données de l'Unité Textuelle : " + m_tree.node(m_current).titre);
    return writeUnit();
}

Outcome DocumentSession::writeUnit()
{
    const QByteArray rtf = unit();
    const Outcome stored = m_tree.storeUnit(m_current, rtf);
    setPauseFor(rtf.size());
    if (stored)
        m_text.setModified(false);
    return stored;
}

// So that a crash costs little. The user goes on writing: this shows nothing but a failure, and that once.
void DocumentSession::storeInPause()
{
    if (isWorkRunning() || QGuiApplication::modalWindow())
        return; // until the next timeout
    // An emptied text waits until the node is left: after Ctrl+A, Delete and a crash the old one is there.
    const bool isDue = hasUnstoredText() && !isBlankDocument(m_text);
    const Outcome stored = isDue ? writeUnit() : Outcome::done();
    if (stored) {
        m_pause.stop();
        m_isFailureTold = false;
    } else if (!m_isFailureTold && mayInterrupt()) {
        m_isFailureTold = true;
        succeeded(stored);
    }
}

// A text full of photos takes seconds to store, and typing must not wait for that too often.
void DocumentSession::setPauseFor(qsizetype rtfSize)
{
    using namespace std::chrono;
    m_pause.setInterval(std::max<milliseconds>(3s, duration_cast<milliseconds>(rtfSize * 2us)));
}

void DocumentSession::LoadTextUnit()
{
    m_editable = false;
    const Outcome read = m_current == noNode ? Outcome::done() : readUnit();
    m_editable = m_current != noNode && read;
    if (!m_editable)
        std::ignore = loadRtf({}, m_text);
    emit unitLoaded();
    succeeded(read);
}

Outcome DocumentSession::readUnit()
{
    const QString title = m_tree.node(m_current).titre;
    const BusyScope busy("Initialisation pour l'élément : " + title);
    const Result<QByteArray> rtf = m_tree.loadUnit(m_current);
    const Outcome loaded
        = rtf ? loadRtf(rtf->isEmpty() ? emptyUnit() : *rtf, m_text) : Outcome::failed(causeOf(rtf));
    if (!loaded)
        return Outcome::failed(
            "Chargement de l'unité textuelle impossible <" + title + ">\n\n" + loaded.reason());
    setPauseFor(rtf->size());
    // Only the node's picture is at stake: a full disk must not keep the user from writing here.
    if (m_tree.node(m_current).hasText && isBlankDocument(m_text)) {
        MainMsg("Mise à jour du Node...");
        std::ignore = m_tree.storeUnit(m_current, {});
    }
    return Outcome::done();
}

void DocumentSession::setReferenceStyle(const std::optional<ReferenceStyle> &style)
{
    const BusyScope busy("Mise à jour du style automatique des Références Temporelles de l'Unité Textuelle");
    m_references.AppliqueStyleReferences(style);
}

void DocumentSession::releaseIfRemoved(const QModelIndex &parent, int first, int last)
{
    for (QModelIndex index = m_tree.indexOf(m_current); index.isValid(); index = index.parent()) {
        if (index.parent() == parent && index.row() >= first && index.row() <= last) {
            m_successor = m_tree.neighbour(m_tree.nodeAt(index));
            m_current = noNode;
            m_editable = false;
            return;
        }
    }
}

void DocumentSession::takeSuccessor()
{
    if (const auto successor = std::exchange(m_successor, std::nullopt)) {
        m_current = m_tree.contains(*successor) ? *successor : noNode;
        LoadTextUnit();
    }
}

} // namespace tarnel
