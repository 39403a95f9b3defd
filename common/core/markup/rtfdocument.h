#pragma once

#include "common/core/markup/rtfparagraph.h"
#include "common/core/outcome.h"

class QTextCursor;
class QTextDocument;

// Between RTF and the document of an editor. Every character stays, with its font, size, colour, bold,
// italic, underlining, strike-out and raising; so do headings, alignment, indents, the space around a
// paragraph, tab stops with their kinds, the font of an empty paragraph, and pictures with their own bytes
// and measures.
//
// On the way in, tables become lines with tabs; bullets and numbers become typed text; notes and text boxes
// stand in the text, in parentheses; page and column breaks become line breaks; links and other fields keep
// their text only; of styles only the heading level remains. These go: headers, footers, comments, hidden and
// deleted text, drawn shapes, the data of embedded objects (their picture stays), capitals as a format,
// letter spacing, language, writing direction, tab leaders, backgrounds, borders, line spacing, page formats.

// Makes a stored text the whole document, unmodified and without an undo step. Bytes that are no RTF are
// taken as plain text. A damaged text (a NUL, unclosed groups) fails and leaves the document empty.
Outcome loadRtf(const QByteArray &rtf, QTextDocument &document);
// Whether `loadRtf` would fail, for those who pass a stored text through a receiver of their own.
Outcome readStoredRtf(const QByteArray &rtf, RtfReceiver &receiver);

// In ASCII. Loaded and written again, these are the same bytes.
QByteArray writeRtf(const QTextDocument &document);

// No picture, and no character but blanks and line ends.
bool isBlankDocument(const QTextDocument &document);

// Flat paragraphs (see RtfFlattener), as they go into a document and come out of it.
using RichText = std::vector<RtfParagraph>;

// Of a file or the clipboard; fails when that is no RTF or is cut short.
Result<RichText> richTextOf(const QByteArray &rtf);
RichText richTextOf(const QTextDocument &document);
RichText richTextOf(const QTextCursor &selection);
QByteArray writeRtf(const RichText &text);
// Hands on the paragraphs of a document, as `readRtf` does with those of a file.
void readDocument(const QTextDocument &document, RtfReceiver &receiver);

// In place of the cursor's selection, as one undo step. A paragraph that holds other text too keeps its
// layout.
void insertRichText(QTextCursor &cursor, const RichText &text);
