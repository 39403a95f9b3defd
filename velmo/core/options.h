#pragma once

#include "common/documents/exchange/exchangefile.h"

#include <array>

class IniFile;

namespace velmo
{

// The notebook's options, with the values that they have before there is a settings file.
struct Options {
    // General
    bool autosave = false;
    int minutes = 15; // between two automatic saves
    bool reopenLastFiles = false;
    bool helpLines = true;
    bool keepMainWindowPlace = false; // of the main window
    bool keepDocumentPlaces = false;
    bool textsInMemory = false;
    bool confirmClosing = true;

    // Memo
    bool ignoreCase = true; // when searching
    bool showMemoCount = true;
    // Programs for linked files; empty or unknown here, the desktop's own
    QString imageViewer, soundPlayer, videoPlayer;

    // Bibliography
    bool showReferenceCount = true;
    bool fillChoiceLists = true;
    // Theme, authors, norm, title, journal, publisher, keywords, ISBN, year
    std::array<bool, 9> biblioSearchFields{ true };

    // Glossary
    bool termsInCapitals = false;
    bool showTermCount = true;

    // Export
    int formatExport = int(FormatExport::Html);
    int typeRtf = int(TypeRtf::ForeHelp);
    int indexExport = 0;

    void load(const IniFile &settings);
    // Writes the options that differ from `before` and those that the settings lack. The others may have
    // been changed by another running program.
    void store(IniFile &settings, const Options &before) const;
};

} // namespace velmo
