#pragma once

#include "tarnel/core/options.h"

namespace tarnel
{

// Shows the preferences and returns them as the user left them. The window has no cancel.
Options editPreferences(const Options &options);

} // namespace tarnel
