#pragma once

namespace tarnel
{

class EditionForm;

void ModifieApparenceArborescence(EditionForm &window);
// A node that still has its Document's style gets one of its own.
void ModifieStyleNiveau(EditionForm &window);
void ModifieStyleDocument(EditionForm &window);

} // namespace tarnel
