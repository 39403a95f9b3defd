#include "tarnel/docwindow/elementclipboard.h"

#include "common/core/host.h"
#include "tarnel/core/session.h"
#include "tarnel/docwindow/editionform.h"
#include "tarnel/shared/themedtab.h"

namespace tarnel
{

ElementClipboard::ElementClipboard(Session &session)
{
    connect(&session, &Session::baseClosed, this, [this] { m_copied.reset(); });
}

void ElementClipboard::MemoriseReference(EditionForm &window)
{
    if (const ThemedTab *tab = window.currentTab(); tab && tab->hasSelection())
        m_copied = { tab->domain(), *tab->selectedElement() };
}

bool ElementClipboard::canPaste(const EditionForm &window) const
{
    return m_copied && m_copied->domain == window.domain();
}

void ElementClipboard::ColleReference(EditionForm &window) const
{
    if (canPaste(window))
        window.currentTab()->pasteElement(m_copied->id);
    else
        InfoMessage("Copie impossible dans ce Domaine");
}

void ElementClipboard::DupliqueReference(EditionForm &window)
{
    MemoriseReference(window);
    if (ThemedTab *tab = window.currentTab())
        tab->duplicateElement();
}

} // namespace tarnel
