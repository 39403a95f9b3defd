#pragma once

#include "common/core/markup/reader/rtftokens.h"
#include "common/core/markup/rtfparagraph.h"

// The formats in force at a place of a file, with the numbers that its tables resolve.
struct RtfFormat {
    struct Characters {
        int font = -1; // the document's default
        int fontBefore = -1; // which \f has replaced
        int size = 24;
        int color = 0;
        bool bold = false;
        bool italic = false;
        bool underline = false;
        bool strike = false;
        bool hidden = false;
        int raised = 0;
    };
    struct Paragraph {
        int style = 0;
        int basedOn = -1; // in the style sheet
        int outlineLevel = -1;
        RtfLayout layout;
        RtfTab::Kind nextTab = RtfTab::Left;
        int list = 0; // an entry of the list table
        int listLevel = 0;
        int numbering = -1; // the older way to make a list, \pn
    };

    Characters characters;
    Paragraph paragraph;

    // False for a word that is no format.
    bool apply(const RtfWord &word);
};

// False for a word that does not describe a picture.
bool describePicture(RtfPicture &picture, const RtfWord &word);
