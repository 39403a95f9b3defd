#pragma once

#include "common/documents/records/recordlist.h"

#include <functional>

class QWidget;

namespace velmo
{

class Session;

// Opens the window that searches the open bibliography, or brings it to the front. It stays open beside the
// bibliography's window, `owner`, and goes with it. `onChosen` gets each result that the user clicks.
void showBiblioSearch(Session &session, QWidget &owner, std::function<void(RecordId)> onChosen);

} // namespace velmo
