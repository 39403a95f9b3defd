#pragma once

namespace velmo
{

class Session;

// Exports the open glossary, or terms of one subject.
void ExporteGlossaire(Session &session);

} // namespace velmo
