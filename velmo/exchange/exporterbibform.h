#pragma once

#include "common/documents/records/recordlist.h"

#include <vector>

namespace velmo
{

class Session;

// Lets the user choose what of the open bibliography is exported, and how.
void showBiblioExport(Session &session);

// The same for what a search found: the references alone, all of them.
void exportBiblioResults(Session &session, const std::vector<RecordId> &results);

} // namespace velmo
