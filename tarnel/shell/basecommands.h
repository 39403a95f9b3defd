#pragma once

#include <QString>

namespace tarnel
{

class Workspace;

// The Base menu.
void CreeNouvelleBase(Workspace &workspace);
void SelectionneBase(Workspace &workspace);
// Closes the open base first, after a question.
void OuvreAncienFichier(Workspace &workspace, const QString &description);
void EnregistreBaseSous(Workspace &workspace);
// False when the user keeps it open.
bool FermeBaseCourante(Workspace &workspace);

// The base of the command line, else the last one when the preferences ask for it.
void openBaseAtStart(Workspace &workspace, const QString &commandLine);

} // namespace tarnel
