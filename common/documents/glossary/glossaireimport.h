#pragma once

#include "common/core/outcome.h"
#include "common/documents/glossary/glossaire.h"

struct ImportedGlossaire {
    std::vector<TermeGlossaire> termes;
    QStringList sujets; // also those without a term: addSujet() keeps them in sight
};

// Two layouts of a text file. Failures say what the message box shows.

// Blocks separated by empty lines, a word and its definition below it; a line that stands alone names the
// subject of what follows. The text export of a glossary reads back this way.
Result<ImportedGlossaire> ImporteGlossaireLignesBlanches(const QString &source);

// "word : definition", continued on lines without a colon. Every term gets this subject; check it first.
Result<ImportedGlossaire> ImporteGlossaireDeuxPoints(const QString &sujet, const QString &source);
QString colonImportRefusal(const QString &sujet); // nothing when all is well

// The same from texts in memory.
ImportedGlossaire parseTermeBlocks(const QString &text);
ImportedGlossaire parseColonTermes(const QString &sujet, const QString &text);
