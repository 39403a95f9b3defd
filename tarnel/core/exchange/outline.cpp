#include "tarnel/core/exchange/outline.h"

namespace tarnel
{

namespace
{

// Deeper nesting comes from a damaged file, and views recurse into it. Such items stay, side by side.
constexpr size_t deepestLevel = 1000;

} // namespace

void OutlineBuilder::add(int level, const QString &title, QByteArray rtf)
{
    while (!m_levels.empty() && (m_levels.back() >= level || m_levels.size() >= deepestLevel))
        m_levels.pop_back();
    const int depth = int(m_levels.size());
    if (!m_nodes.empty() && depth > m_nodes.back().depth)
        m_nodes.back().kind = NodeKind::Noeud;
    m_levels.push_back(level);
    m_nodes.push_back({ title.isEmpty() ? "sans titre" : title, NodeKind::Feuille, std::move(rtf), depth });
}

} // namespace tarnel
