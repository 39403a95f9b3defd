#pragma once

namespace velmo
{

class GlossaireForm;
class Session;

// Opens the window that searches the open glossary, or brings it to the front. It stays open beside the
// glossary's window, follows what changes there, shows there what is chosen here, and goes with it.
void showGlossaireSearch(const Session &session, GlossaireForm &glossaireForm);

} // namespace velmo
