#pragma once

#include "common/documents/biblio/modeles.h"
#include "common/documents/biblio/separatedreferences.h"
#include "common/documents/exchange/exchangefile.h"

struct HtmlOptions;

// A theme with the references of it that are to be exported or printed, in the order to write them.
struct ThemeChoisi {
    QString theme;
    std::vector<ReferenceBiblio> references;
};

// The whole bibliography, theme by theme.
std::vector<ThemeChoisi> tousLesThemes(const BiblioDocument &bibliographie);
// Chosen references, without those that have gone meanwhile.
std::vector<ReferenceBiblio> referencesChoisies(
    const BiblioDocument &bibliographie, const std::vector<RecordId> &ids);

// How each reference is laid out.
struct PresentationReferences {
    bool description = false;
    bool modeles = true; // through the export models, else in the fixed layout
    QString modeleUnique; // one model for all; empty: each reference's own
};

struct OptionsExportBiblio {
    enum class Etendue {
        TousLesThemes,
        UnTheme, // chosen references of one theme
        Resultats, // what a search found: the references alone
    };

    FormatExport format = FormatExport::Html;
    TypeRtf typeRtf = TypeRtf::ForeHelp;
    Etendue etendue = Etendue::TousLesThemes;
    bool listeTheme = true; // a summary of the themes
    bool intituleTheme = true; // a title for each theme
    bool trie = false; // by key, across the themes; counts for all themes without titles
    PresentationReferences presentation;
};

// Why there is nothing to export, or nothing. Ask before asking for a file.
QString refusExportBiblio(const std::vector<ThemeChoisi> &themes, const OptionsExportBiblio &options);

// `html` counts for HTML only.
ExportFiles exportBiblio(const std::vector<ThemeChoisi> &themes, const OptionsExportBiblio &options,
    const ModelesReference &modeles, const HtmlOptions &html, const QString &path);

// One reference a line.
QString ExporteReferencesSeparees(
    const std::vector<ReferenceBiblio> &references, const ChampsSepares &champs, const QString &separateur);

// --- Printing, with a heading for each theme

// `unTheme`: chosen references of one theme.
QString refusImpressionBiblio(const std::vector<ThemeChoisi> &themes, bool unTheme);
// On paper every theme begins a page.
Impression imprimeBiblio(const std::vector<ThemeChoisi> &themes, bool unTheme,
    const PresentationReferences &presentation, const ModelesReference &modeles);
// Into a text file.
QString texteImpressionBiblio(const std::vector<ThemeChoisi> &themes, bool unTheme,
    const PresentationReferences &presentation, const ModelesReference &modeles);
// The results of a search, each as the search window shows it.
QString foundTermesText(const std::vector<ReferenceBiblio> &references);
