#pragma once

#include "common/documents/exchange/impression.h"
#include "common/documents/glossary/glossaireexport.h"

// Why there is nothing to print, or nothing; `oneSujet` as in the print window. Ask before anything else.
QString glossairePrintRefusal(const std::vector<ChosenSujet> &sujets, bool oneSujet);

// Terms with their definitions: for a text file, and for paper with a heading for each subject.
QString glossaireText(const std::vector<ChosenSujet> &sujets);
Impression glossaireImpression(const std::vector<ChosenSujet> &sujets);

// The results of a search, block by block as the search window shows them.
QString foundTermesText(const std::vector<TermeGlossaire> &termes);
