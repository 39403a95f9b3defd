#pragma once

#include "common/documents/exchange/impression.h"
#include "common/documents/memo/memo.h"

// One sheet with all that it holds, as a text file and on paper.
QString texteFeuille(const MemoNode &feuille);
Impression imprimeFeuille(const MemoNode &feuille);
// What its viewer shows of it, under the viewer's own headings.
Impression imprimeConsultation(const MemoItem &feuille);

// An item with everything below it, drawn as an outline.
QString texteBranche(const MemoNode &noeud);
Impression imprimeBranche(const MemoNode &noeud);
