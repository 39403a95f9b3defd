#include "tarnel/core/tree/hierarchyclipboard.h"

#include "common/core/host.h"

namespace tarnel
{

HierarchyClipboard::HierarchyClipboard(Session &session)
    : m_session(session)
{
    connect(&session, &Session::baseClosed, this, [this] { m_source.reset(); });
}

void HierarchyClipboard::copy(DocumentSession &document)
{
    const Niveau &top = document.tree().node(document.currentNode());
    m_source = { { document.id(), document.title() }, { top.id, top.titre } };
}

std::optional<std::vector<NewNiveau>> HierarchyClipboard::outline()
{
    if (!m_source)
        return {};
    const auto [document, top] = *m_source;
    DocumentSession *source = m_session.findDocument(document.id);
    if (!source) {
        InfoMessage("Accès impossible à la fenêtre du Document : " + document.text
            + "\nPour effectuer la copie la fenêtre source doit être accessible.");
        return {};
    }
    const TreeModel &tree = source->tree();
    if (!tree.contains(top.id)) {
        m_source.reset();
        InfoMessage("La hiérarchie <" + top.text + "> à copier n'est plus accessible\ndans le Document <"
            + source->title() + "> ");
        return {};
    }
    std::vector<NewNiveau> outline;
    for (const Niveau &node : tree.branch(top.id))
        outline.push_back({ node.titre, node.kind, {}, node.depth - tree.node(top.id).depth });
    return outline;
}

} // namespace tarnel
