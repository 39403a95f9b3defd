#pragma once

#include "common/core/markup/rtfparagraph.h"
#include "common/core/textstyle.h"

#include <QTextCursor>
#include <functional>

namespace tarnel
{

// The format of a selection or, without one, of what is typed next. Each change is one undo step; one that
// would change nothing leaves the document unmodified.

// What all of its characters share.
PartialStyle characterStyle(const QTextCursor &selection);
void changeCharacterStyle(QTextCursor &selection, const PartialStyle &change);

// Of its first paragraph.
RtfLayout paragraphLayout(const QTextCursor &selection);
// Nothing when its paragraphs differ.
std::optional<int> commonLength(const QTextCursor &selection, int RtfLayout::*length);
// Left when its paragraphs differ.
Qt::Alignment paragraphAlignment(const QTextCursor &selection);
void changeParagraphs(const QTextCursor &selection, const std::function<void(RtfLayout &)> &change);

} // namespace tarnel
