#pragma once

#include "common/gui/bibliography/modelebiblio.h"

namespace velmo
{

class Session;

// The editor of the reference models. What is saved in it reaches the session, and the references of the
// open bibliography, at once; the settings file when it closes.
std::unique_ptr<ModeleBiblio> newModeleEditor(Session &session);
void EditeModelesBiblio(Session &session);

} // namespace velmo
