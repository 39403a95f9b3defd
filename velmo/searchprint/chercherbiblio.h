#pragma once

namespace velmo
{

class BiblioForm;
class Session;

// Opens the window that searches the open bibliography, or brings it to the front. It stays open beside the
// bibliography's window, follows what changes there, shows there what is chosen here, and goes with it.
void ChercheReferences(Session &session, BiblioForm &biblioForm);

} // namespace velmo
