#pragma once

#include "common/core/markup/rtfparagraph.h"
#include "common/core/textstyle.h"

#include <QTextCursor>
#include <functional>

namespace tarnel
{

// The format of a selection or, without one, of what is typed next. Each change is one undo step; one that
// would change nothing leaves the document unmodified.

// Of its first character, with only those effects that all of it has.
TextStyle characterStyle(const QTextCursor &selection);
// Applies what differs between the two styles, and nothing else.
void changeCharacterStyle(QTextCursor &selection, const TextStyle &from, const TextStyle &to);

// Of its first paragraph.
RtfLayout paragraphLayout(const QTextCursor &selection);
// Left when its paragraphs differ.
Qt::Alignment paragraphAlignment(const QTextCursor &selection);
void changeParagraphs(const QTextCursor &selection, const std::function<void(RtfLayout &)> &change);

} // namespace tarnel
