#pragma once

#include "tarnel/database/mediarepository.h"

namespace tarnel
{

// What the fields of a tab hold when its window opens.
MediaElement newElement(Domain domain);

// `element` after "Initialiser": its texts are emptied, what was chosen in lists and options stays.
MediaElement clearedElement(Domain domain, const MediaElement &element);

// A width, height or resolution: the number as typed, and the place of its unit in the list of units.
struct Measure {
    QString number;
    int unit = -1; // none
};
Measure measureOf(const QString &stored); // "12|2"
QString storedMeasure(const Measure &measure);

// The date of an element's file as its tab shows it.
QString shownFileDate(Domain domain, const QString &stored);

// Where `lines` stand whole in a text; -1 when they do not.
qsizetype placeOfLines(const QString &text, const QString &lines);

// What the last file gave the fields of a tab. It goes when another one is chosen.
struct FileFacts {
    MediaElement without, with; // the fields as the tab showed them last, without it and with it
    QString lines; // of it in the description

    // Where the user has changed a field since, it stays.
    MediaElement withdrawFrom(MediaElement present) const;
};

} // namespace tarnel
