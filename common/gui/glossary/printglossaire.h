#pragma once

#include "common/gui/exchange/exportfile.h"
#include "common/gui/glossary/termechoice.h"

// Prints terms of a glossary, on paper or into a text file. `sujet` is the subject to begin with.
void showGlossairePrint(const GlossaireSource &glossaire, const QString &sujet, const ExportContext &context,
    const TermeChoiceNames &names = {});
