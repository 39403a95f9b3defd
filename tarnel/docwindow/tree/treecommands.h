#pragma once

#include "tarnel/database/niveaurepository.h"

namespace tarnel
{

class EditionForm;

// Whether the tree has a current node; if not, the user is told what to do first.
bool bNodeSelectionne(EditionForm &window);

// Asks for its name. The current node stays current.
void AjouteNiveau(EditionForm &window, NodeKind kind, Place place);
void ConvertitNiveau(EditionForm &window);
void VerifieArborescence(EditionForm &window);
void SupprimeNodeTerminal(EditionForm &window);
void SupprimeSousArborescence(EditionForm &window);
void sortChildren(EditionForm &window);

} // namespace tarnel
