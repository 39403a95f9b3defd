#pragma once

#include "common/documents/exchange/impression.h"
#include "common/documents/glossaire/glossaireexport.h"

// Why there is nothing to print, or nothing; `unSujet` as in the print window. Ask before anything else.
QString refusImpressionGlossaire(const std::vector<SujetChoisi> &sujets, bool unSujet);

// Terms with their definitions: for a text file, and for paper with a heading for each subject.
QString texteGlossaire(const std::vector<SujetChoisi> &sujets);
Impression imprimeGlossaire(const std::vector<SujetChoisi> &sujets);

// The results of a search, block by block as the search window shows them.
QString texteImpressionResultats(const std::vector<TermeGlossaire> &termes);
