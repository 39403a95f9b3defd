#pragma once

#include "common/documents/records/document.h"
#include "velmo/core/kind.h"

#include <optional>

namespace velmo
{

// Asks what shall happen to duplicates when a second bibliography or glossary is merged into the open one.
// Nothing when the user cancels.
std::optional<Insertion> askInsertion(Kind kind);

} // namespace velmo
