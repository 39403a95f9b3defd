#pragma once

#include "tarnel/search/findcommands.h"

namespace tarnel
{

class EditionForm;

// Opens `FindForm`, and remembers from one time to the next what it held.
class TextFinder
{
public:
    explicit TextFinder(Workspace &workspace)
        : m_workspace(workspace)
    {
    }

    // "Rechercher" on the first tab: it proposes the beginning of the selection.
    void findFromMenu(EditionForm &window);
    // The toolbar proposes all of it.
    void findFromToolbar(EditionForm &window);
    void RemplaceChaine(EditionForm &window);

private:
    void RechercheChaine(const QString &text, bool hasUnit);

    Workspace &m_workspace;
    QString m_lastText;
    SearchScope m_lastScope = SearchScope::Unit;
    SearchOrder m_lastReplacing;
};

} // namespace tarnel
