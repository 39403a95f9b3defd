#pragma once

#include "common/documents/biblio/modeles.h"
#include "common/documents/exchange/impression.h"

class UniqueNames;

// One reference becomes a text for one target. Lines end with LF.

enum class RenderTarget { Text, Printer, Html, Rtf };

struct RenderRules {
    bool description = false; // with the description
    // The anchors of the page that the references go to. Without it each keeps its plain name.
    UniqueNames *anchors = nullptr;
    // The composer's references are a little different.
    QString separator = ","; // what a comma of the model becomes
    bool composerTags = false; // its own field tags are known
};

// Through a model.
QString renderReference(const ReferenceBiblio &reference, const ParsedModele &modele, RenderTarget target,
    const RenderRules &rules);
// In the fixed layout, without a model.
QString renderFixedLayout(const ReferenceBiblio &reference, RenderTarget target, const RenderRules &rules);
// As its own model says, or the one named; in the fixed layout when there is none of that name.
QString renderReference(const ReferenceBiblio &reference, const ModelesReference &modeles,
    const QString &modeleName, RenderTarget target, const RenderRules &rules);

// The same for paper, where the fixed layout has a bold heading over a description in italics. Without
// `modeles` every reference takes the fixed layout.
Impression referencePassages(
    const ReferenceBiblio &reference, const ModelesReference *modeles, const RenderRules &rules);
