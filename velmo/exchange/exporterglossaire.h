#pragma once

namespace velmo
{

class Session;

// Exports the open glossary, or terms of one subject.
void showGlossaireExport(Session &session);

} // namespace velmo
