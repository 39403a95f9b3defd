#pragma once

#include "common/documents/bibliography/referencebiblio.h"
#include "common/documents/bibliography/renderrules.h"

#include <vector>

// References as lines of separated values, the exchange format of other programs: the chosen fields, in the
// order in which a line holds them.
using SeparatedFields = std::vector<QString ReferenceBiblio::*>;

// All that such a line can hold but the norm.
const SeparatedFields &defaultSeparatedFields();

// Each chosen field followed by the separator, the last one too, and the line's end. A field that holds the
// separator, a quote or a line break is quoted. Without a column of its own a norm takes the place of an
// author that is missing.
QString EcritChampsReference(const ReferenceBiblio &reference, const SeparatedFields &fields,
    const QString &separator, const RenderStyle &style = {});
