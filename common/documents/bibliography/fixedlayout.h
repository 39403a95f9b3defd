#pragma once

#include "common/documents/bibliography/referencebiblio.h"
#include "common/documents/bibliography/renderrules.h"
#include "common/documents/exchange/impression.h"

// A reference without a model. Lines end with LF.
QString renderFixedLayout(const ReferenceBiblio &reference, RenderTarget target, const RenderRules &rules);

// The same for paper, with a bold heading over a description in italics.
Impression fixedLayoutPassages(const ReferenceBiblio &reference, const RenderRules &rules);
