#pragma once

namespace tarnel
{

class Workspace;

// Opens the window that searches the terms of the whole base, or brings it to the front. It offers the
// subjects of the Document in front, follows the changes of every Document, and closes with the last one.
void showGlossaireSearch(Workspace &workspace);

} // namespace tarnel
