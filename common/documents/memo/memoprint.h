#pragma once

#include "common/documents/exchange/impression.h"
#include "common/documents/memo/memo.h"

// One sheet with all that it holds, as a text file and on paper.
QString sheetAsText(const MemoNode &feuille);
Impression printedSheet(const MemoNode &feuille);
// What its viewer shows of it, under the viewer's own headings.
Impression printedSheetView(const MemoItem &feuille);

// An item with everything below it, drawn as an outline.
QString branchAsText(const MemoNode &noeud);
Impression printedBranch(const MemoNode &noeud);
