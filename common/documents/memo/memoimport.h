#pragma once

#include "common/core/markup/rtfreceivers.h"
#include "common/core/outcome.h"
#include "common/documents/memo/memo.h"

// A text whose headings are numbered (1, 1.2, 1.2.3…), and a word processor's document. The memo's root is
// named after the file. Failures say what the message box shows.
Result<MemoContent> importMemoTXT(const QString &source);
Result<MemoContent> importMemoRTF(const QString &source);

// The two steps of it. Texts stay below the heading that they follow; a level that is missing in the outline
// is no level in the memo.
std::vector<OutlineEntry> outlineOfNumberedText(const QString &texte);
MemoContent memoOfOutline(const std::vector<OutlineEntry> &entries, const QString &source);
