#pragma once

#include "tarnel/database/niveaurepository.h"

#include <vector>

namespace tarnel
{

// Makes a tree of the items of an imported file, which come in reading order, each with a level. An item
// goes below the nearest earlier one of a smaller level, else it is a root. What gets children is a Noeud,
// the rest a Feuille.
class OutlineBuilder
{
public:
    // `rtf` is empty for an item without text.
    void add(int level, const QString &title, QByteArray rtf);
    std::vector<NewNiveau> take() { return std::move(m_nodes); }

private:
    std::vector<NewNiveau> m_nodes;
    std::vector<int> m_levels; // of the last item and of those above it, the root first
};

} // namespace tarnel
