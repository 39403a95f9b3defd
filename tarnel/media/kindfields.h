#pragma once

#include "tarnel/database/domain.h"

class QWidget;

namespace tarnel
{

class FieldBindings;

// Fills an empty panel with the controls that only this kind of media has, and binds them.
void setUpKindFields(Domain domain, QWidget *panel, FieldBindings &bindings);

} // namespace tarnel
