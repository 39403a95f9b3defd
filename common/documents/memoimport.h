#pragma once

#include "common/core/outcome.h"
#include "common/documents/memo.h"

// A heading of an outline with the text that stands below it. Depth 1 is the top, 0 the text before the
// first heading.
struct OutlineEntry {
    int depth = 0;
    QString title;
    QString text;
};

// A text whose headings are numbered (1, 1.2, 1.2.3…), and a word processor's document. The memo's root is
// named after the file. Failures say what an error box shows.
Result<MemoContenu> importMemoTXT(const QString &source);
Result<MemoContenu> importMemoRTF(const QString &source);

// The same from texts in memory.
std::vector<OutlineEntry> outlineOfNumberedText(const QString &texte);
MemoContenu memoOfOutline(const std::vector<OutlineEntry> &entries, const QString &source);
