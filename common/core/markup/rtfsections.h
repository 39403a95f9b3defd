#pragma once

#include "common/core/markup/rtfreceivers.h"

// A document cut at its headings, with all the formats that an editor keeps.

// Text before the first heading comes as a first section of level 0, without title.
struct RtfSection {
    int level = 0; // 1 to 9
    QString title; // on one line; empty for an empty heading
    // A document of its own, in ASCII; empty when the section holds only blanks and line ends. The pictures
    // and notes of the heading, for which a title has no place, begin it.
    QByteArray rtf;
};

struct RtfSections {
    std::vector<RtfSection> sections;
    RtfInformation information;
    RtfReport report;
};

RtfSections rtfSections(const QByteArray &rtf);
