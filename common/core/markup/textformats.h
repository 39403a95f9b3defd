#pragma once

#include "common/core/markup/rtfparagraph.h"

#include <QTextFormat>

// Between the formats of RTF and those of a QTextDocument.

QTextCharFormat charFormatOf(const RtfLook &look);
// What the format leaves open comes from the document's default font.
RtfLook lookOf(const QTextCharFormat &format, const QFont &defaultFont);

QTextBlockFormat blockFormatOf(const RtfLayout &layout, int heading = 0);
RtfLayout layoutOf(const QTextBlockFormat &format);
