#include "tarnel/docwindow/tree/clipboardcommands.h"

#include "common/core/host.h"
#include "common/gui/dialogs/dialogs.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/docwindow/tree/treecommands.h"
#include "tarnel/docwindow/workspace.h"

namespace tarnel
{

namespace
{

std::optional<Place> iDemandeTypeInsertion()
{
    constexpr Place places[] = { Place::Before, Place::LastChild, Place::After };
    const auto chosen = iGetDialogSelect("Sélectionnez le type d'insertion du nouveau Node à \"Coller\"",
        { "Avant le Node sélectionné", "En tant qu'Enfant du Node sélectionné", "Après le Node sélectionné" },
        2);
    return chosen ? std::optional(places[*chosen]) : std::nullopt;
}

// Before a paste is undone, the Document that its node came from is shown again, behind `window`.
bool bringBackSource(Workspace &workspace, EditionForm &window)
{
    const auto source = workspace.treeClipboard().sourceOfLastPaste();
    if (!source)
        return true;
    const EditionForm *open = workspace.windowOf(source->id);
    if (open && !open->parentWidget()->isMinimized())
        return true;
    if (const auto exists = workspace.session().base().documents().contains(source->id); exists && !*exists) {
        InfoMessage("Accès impossible à la fenêtre du Document : " + source->text);
        return false;
    }
    const bool shown = workspace.OuvreFenetreDocument(source->id);
    workspace.activate(window);
    return shown;
}

} // namespace

void TreeCutCopyPaste(Workspace &workspace, EditionForm &window, Qt::Key key, bool withControl)
{
    TreeClipboard &clipboard = workspace.treeClipboard();
    DocumentSession &document = window.document();
    const BusyScope busy;
    if (document.tree().isEmpty()) {
        if (key == Qt::Key_V)
            clipboard.paste(document, Place::LastChild);
    } else if (document.currentNode() == noNode) {
        InfoMessage("Vous devez sélectionnez un élément de l'arborescence\n"
                    "pour effectuer des opérations de annuler/couper/copier/coller");
    } else if (!withControl) {
        return;
    } else if (key == Qt::Key_C) {
        clipboard.copy(document);
    } else if (key == Qt::Key_X) {
        clipboard.cut(document);
    } else if (key == Qt::Key_Z) {
        if (bringBackSource(workspace, window))
            clipboard.undo(document);
    } else if (!clipboard.isEmpty()) {
        if (const auto place = iDemandeTypeInsertion())
            clipboard.paste(document, *place);
    }
}

bool canCopySubTree(EditionForm &window)
{
    const RecordId node = window.document().currentNode();
    return node == noNode || !window.document().tree().childrenOf(node).empty();
}

void copySubTree(Workspace &workspace, EditionForm &window)
{
    if (bNodeSelectionne(window))
        workspace.hierarchyClipboard().copy(window.document());
}

void PasteSubTree(Workspace &workspace, EditionForm &window)
{
    DocumentSession &document = window.document();
    const BusyScope busy;
    const auto outline = workspace.hierarchyClipboard().outline();
    if (!outline || !(document.tree().isEmpty() || bNodeSelectionne(window)) || !document.SaveTextUnit())
        return;
    const auto top = document.tree().addOutline(document.currentNode(), *outline);
    if (succeeded(top))
        document.ChangeNodeCourant(*top);
}

} // namespace tarnel
