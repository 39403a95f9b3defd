#pragma once

#include "common/core/host.h"

namespace tarnel
{

// The answer of a command that has nothing behind it.
inline void tellUnavailable()
{
    InfoMessage("Fonctionnalité non disponible");
}

// The same when a package of the system would change that.
inline void tellMissingPackage(const QString &package)
{
    InfoMessage("Fonctionnalité non disponible\n\nInstallez le paquet " + package + ".");
}

} // namespace tarnel
