#pragma once

#include "common/gui/exchange/exportfile.h"
#include "velmo/core/session.h"

namespace velmo
{

// For exporting the open document of this kind: beside it, under its name, and never over an open one.
ExportContext exportContext(Session &session, Kind kind);

} // namespace velmo
