#pragma once

#include "common/documents/bibliography/bibliosource.h"
#include "common/gui/windowparts/wording.h"

#include <array>
#include <functional>
#include <memory>

class QDialog;

// What the search window needs to know of the program that opens it.
struct BiblioSearchContext {
    // Theme, author, norm, title, journal, edition, keywords, ISBN, year.
    using Ticks = std::array<bool, 9>;

    std::unique_ptr<BiblioSource> source;
    RenderStyle style;
    Wording wording;
    bool emptiesResultsFirst = false; // also when the search is then refused or declined

    Ticks ticks{};
    std::function<void(const Ticks &)> keepTicks;
    std::function<void(RecordId)> resultChosen;
    std::function<void(const BiblioSource &, const std::vector<RecordId> &)> exportResults;
};

// Null while there is none.
QDialog *findBiblioSearch(const QWidget &mainWindow);

// The window follows the source's changes and deletes itself when it is closed. Show it with showModeless.
QDialog *newBiblioSearch(BiblioSearchContext context, QWidget &mainWindow);
