#pragma once

#include "tarnel/database/documentrepository.h"

#include <functional>

namespace tarnel
{

// Stores what the user has confirmed and reports its own failure. On false the dialog stays, with what was
// typed.
using StoreDocument = std::function<bool(const DocumentRecord &)>;

// The dialog with the nine properties of a Document. False when it was cancelled.
bool askNewDocument(const StoreDocument &store);
bool askDocumentProperties(const DocumentRecord &document, const StoreDocument &store);

} // namespace tarnel
