#pragma once

#include "common/documents/bibliography/fixedlayout.h"
#include "common/documents/bibliography/modeles.h"

// One reference becomes a text for one target. Lines end with LF.

// Through a model. What the model opens is closed at the end; an end without a start is passed over.
QString renderReference(const ReferenceBiblio &reference, const ParsedModele &modele, RenderTarget target,
    const RenderRules &rules);
// As its own model says, or the one named; in the fixed layout when there is none of that name.
QString renderReference(const ReferenceBiblio &reference, const ModelesReference &modeles,
    const QString &modeleName, RenderTarget target, const RenderRules &rules);

// The same for paper. Without `modeles` every reference takes the fixed layout.
Impression referencePassages(
    const ReferenceBiblio &reference, const ModelesReference *modeles, const RenderRules &rules);
