#pragma once

namespace tarnel
{

class EditionForm;
class Workspace;

// The Document menu. Each command needs an open base.
void NouveauDocument(Workspace &workspace);
void OpenDocumentFromList(Workspace &workspace);
void AfficheProprietesDocument(EditionForm &window);
bool bSupprimeDocument(EditionForm &window);

// What a base shows when it opens: its only Document, the list of several, or the dialog for its first.
void openFirstDocument(Workspace &workspace);

} // namespace tarnel
