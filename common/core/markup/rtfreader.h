#pragma once

#include "common/core/markup/rtfparagraph.h"

struct RtfReport {
    bool isRtf = false; // begins as an RTF document does; other texts are read as a fragment
    bool isWhole = false; // every group that was opened is closed: else the file was cut short
    bool isMacintosh = false;
};

// Reads a document or a fragment of one. What it does not know it skips; no sequence of bytes harms it.
RtfReport readRtf(const QByteArray &rtf, RtfReceiver &receiver);
