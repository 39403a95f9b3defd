#pragma once

#include "common/gui/bibliography/modelebiblio.h"

namespace tarnel
{

class Session;

// The editor of the open base's models. Only its buttons store; closing it saves nothing.
std::unique_ptr<ModeleBiblio> newModeleEditor(Session &session);

} // namespace tarnel
