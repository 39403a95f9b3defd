#pragma once

namespace tarnel
{

class EditionForm;
class Workspace;

// Each asks for its file and reports its own failure.

// A word processor's file becomes a new Document, whose window opens.
void ImporteFichierRTF(Workspace &workspace);
// A memo of the notebook is appended to the window's tree.
void ImporteFichierMMO(EditionForm &window);
// Opens the file and stores nothing: its menu entry is hidden.
void ImporteFichierINI(Workspace &workspace);

} // namespace tarnel
