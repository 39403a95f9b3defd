#pragma once

#include <Qt>

namespace tarnel
{

class EditionForm;
class Workspace;

// C, V, X or Z, pressed in the tree of `window`.
void TreeCutCopyPaste(Workspace &workspace, EditionForm &window, Qt::Key key, bool withControl);

// Not for a node without children. Without a current node the command itself asks for one.
bool canCopySubTree(EditionForm &window);
void copySubTree(Workspace &workspace, EditionForm &window);
void PasteSubTree(Workspace &workspace, EditionForm &window);

} // namespace tarnel
