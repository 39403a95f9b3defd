#pragma once

#include "common/core/outcome.h"

namespace tarnel
{

// Each of these makes a closed base at `path`. A file that stands there is replaced only once the new one is
// complete and the password opens it.

// An empty one, from the schema.
Outcome createBase(const QString &path, const QString &password);

// A copy of a reference base that the user has named.
Outcome createBaseFrom(const QString &reference, const QString &path, const QString &password);

// A copy of the program's own reference base, which is made first when it is missing. When the password does
// not open that one, it is left alone and the schema serves.
Outcome createBaseFromDefault(const QString &reference, const QString &path, const QString &password);

} // namespace tarnel
