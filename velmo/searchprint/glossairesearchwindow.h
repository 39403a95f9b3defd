#pragma once

#include "common/documents/glossary/glossaire.h"

#include <functional>

class QWidget;

namespace velmo
{

// Opens the window that searches the open glossary, or brings it to the front. It stays open beside `owner`,
// the glossary's window, follows the changes of the glossary and closes with it. `reveal` gets each result
// that the user chooses.
void showGlossaireSearch(
    const GlossaireDocument &glossaire, QWidget &owner, std::function<void(RecordId)> reveal);

} // namespace velmo
