#pragma once

#include "velmo/core/session.h"

namespace velmo
{

// Makes a glossary of a text file.
void showGlossaireImport(Session &session);

} // namespace velmo
