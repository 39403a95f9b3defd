#pragma once

#include <QString>

namespace tarnel
{

// Whether every page of a closed base is as the engine once wrote it under this password. The engine's own
// checks read only what they need, and take a damaged page at the end of a long text for zeros.
bool hasIntactPages(const QString &path, const QString &password);

} // namespace tarnel
