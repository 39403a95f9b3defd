#pragma once

#include "tarnel/core/description.h"

namespace tarnel
{

class Base;

// The open base and its description under the name `target`, the database beside it. Both files or none:
// what stands under these names is replaced only once the two copies are complete, and by no damaged base.
Outcome copyBase(Base &base, const QString &description, const QString &target);

} // namespace tarnel
