#pragma once

#include "common/documents/exchange/exchangefile.h"

#include <array>

class IniFile;

namespace velmo
{

// The notebook's options, with the values that they have before there is a settings file.
struct Options {
    // General
    bool sauvegardeAutomatique = false;
    int minutes = 15; // between two automatic saves
    bool rouvrirDernieresBases = false;
    bool afficherAide = true;
    bool garderPlaceFenetre = false; // of the main window
    bool garderPlacesDocuments = false;
    bool textesEnMemoire = false;
    bool confirmerFermeture = true;

    // Memo
    bool sansDifferenceMajMin = true; // when searching
    bool afficherNombreMemo = true;
    // Programs for linked files; empty or unknown here, the desktop's own
    QString visualiseur, lecteurSon, lecteurVideo;

    // Bibliography
    bool afficherNombreReferences = true;
    bool initialiserListes = true;
    // Theme, authors, norm, title, journal, publisher, keywords, ISBN, year
    std::array<bool, 9> rechercheBiblio{ true };

    // Glossary
    bool majuscules = false;
    bool afficherNombreMots = true;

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
