#pragma once

#include "tarnel/database/niveaurepository.h"

#include <QIcon>

namespace tarnel
{

// The picture of a node, with another one for the time that it is selected.
QIcon nodeIcon(NodeKind kind, bool hasText);

} // namespace tarnel
