#pragma once

#include <QString>

namespace tarnel
{

// The whole seconds of a film; 0 when it is missing, cannot be read, or takes more than a minute to load.
// Meanwhile the windows paint and take no command. Any thread may call it.
int iGetMovieDuration(const QString &path);

} // namespace tarnel
