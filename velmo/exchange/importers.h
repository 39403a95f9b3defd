#pragma once

#include "velmo/core/kind.h"

namespace velmo
{

class Session;

// Shows the import window of a kind. What is imported is open afterwards, and has never been saved.
using Importer = void (*)(Session &session);

// None for a kind that has no import window.
Importer importerOf(Kind kind);

} // namespace velmo
