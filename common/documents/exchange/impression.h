#pragma once

#include <QString>
#include <vector>

// What goes on paper, piece by piece, free of any printer: the windows hand it to the pages that they
// print or preview. Lines end with LF.
struct PrintedPassage {
    QString text;
    bool bold = false, underlined = false, italic = false;
    bool newPage = false; // begins at the top of a page
};
using Impression = std::vector<PrintedPassage>;
