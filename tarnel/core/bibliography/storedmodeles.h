#pragma once

#include "common/core/outcome.h"
#include "common/documents/bibliography/modeles.h"

// The reference models of a base. The reason of a failure is a whole message.

namespace tarnel
{

class Base;

// When a base opens: moves the models that the settings file holds into it, where each replaces
// its namesake, and gives a base without any the default ones. The caller saves the settings.
Outcome InitModelesBiblio(Base &base, IniFile &settings);

// Does nothing in a base that has a model, whatever its name.
Outcome AjouteModelesParDefaut(Base &base);

Result<ModelesReference> readModeles(Base &base);

} // namespace tarnel
