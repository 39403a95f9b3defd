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

// The text of a field that choosing a file fills. A new choice takes the place of the last one's text, and
// never of what the user typed or the base had.
class ProposedText
{
public:
    // A title: one that is the user's stays.
    QString replace(const QString &present, const QString &proposal);
    // A description: the proposal follows the user's text.
    QString append(const QString &present, const QString &proposal);

private:
    QString m_filled; // the whole field after the last choice
    QString m_own; // the user's part of it
};

// The fields that hold what a file tells about itself. Before the next file is read they get back what they
// held before the last one, except where the user has changed them since.
class FileFacts
{
public:
    MediaElement withdraw(MediaElement present);
    void filled(const MediaElement &fields) { m_filled = fields; }

private:
    MediaElement m_own, m_filled; // before and after the last choice
};

} // namespace tarnel
