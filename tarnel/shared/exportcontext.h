#pragma once

#include "common/gui/exchange/exportfile.h"

namespace tarnel
{

class Session;

// For every export of the composer: never over the open base or its description. The chosen format lasts
// until the program ends.
ExportContext exportContext(Session &session);

} // namespace tarnel
