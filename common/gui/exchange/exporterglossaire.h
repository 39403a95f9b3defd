#pragma once

#include "common/gui/exchange/exportfile.h"
#include "common/gui/exchange/termechoice.h"

// Exports a glossary, or terms of one subject.
void showGlossaireExport(const GlossaireSource &glossaire, const ExportContext &context,
    DefinitionWrapping wrapping = DefinitionWrapping::ReadsBack, const TermeChoiceNames &names = {});
