#pragma once

#include "common/core/host.h"

namespace tarnel
{

// The answer of a command that has nothing behind it.
inline void tellUnavailable()
{
    InfoMessage("Fonctionnalité non disponible");
}

} // namespace tarnel
