#pragma once

#include "common/documents/memo/memo.h"

// The items of a memo that hold a text as typed, in outline order. It is looked for in names and keywords,
// and in a sheet's author, reference and text as well. An empty text is found nowhere.
std::vector<MemoNode *> findInMemo(const MemoDocument &memo, const QString &sought, bool ignoreCase);
