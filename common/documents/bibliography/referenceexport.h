#pragma once

#include "common/documents/bibliography/bibliographie.h"
#include "common/documents/bibliography/referencerenderer.h"
#include "common/documents/bibliography/separatedreferences.h"
#include "common/documents/exchange/helpproject.h"

struct HtmlOptions;

// A theme with the references of it that are to be exported or printed, in the order to write them.
struct ThemeSelection {
    QString theme;
    std::vector<ReferenceBiblio> references;
};

// The whole bibliography, theme by theme.
std::vector<ThemeSelection> allThemes(const BiblioDocument &bibliographie);
// Chosen references, without those that have gone meanwhile.
std::vector<ReferenceBiblio> chosenReferences(
    const BiblioDocument &bibliographie, const std::vector<RecordId> &ids);

bool hasNoReference(const std::vector<ThemeSelection> &themes);

// How each reference is laid out.
struct ReferenceLayout {
    bool description = false;
    bool modeles = true; // through the export models, else in the fixed layout
    QString singleModele; // one model for all; empty: each reference's own
};

// How the files of one program differ from those of the other.
struct BiblioExportStyle {
    RenderStyle references;
    QString textHeadingEnd = "\n \n \n"; // behind the theme's label
    QString htmlHeadingEnd = "\n"; // for one theme
    bool pagePerContentsEntry = false; // in a help file; else one page break ends the contents
    bool closesResultList = true; // in HTML
    QString sortingText = "Trie des références..."; // on the status line
};

struct BiblioExportOptions {
    enum class Scope {
        AllThemes,
        OneTheme, // chosen references of one theme
        Results, // what a search found: the references alone
    };

    FormatExport format = FormatExport::Html;
    TypeRtf typeRtf = TypeRtf::ForeHelp;
    Scope scope = Scope::AllThemes;
    bool withSummary = true; // of the themes
    bool withTitles = true; // one for each theme
    bool sorted = false; // by key, across the themes; counts for all themes without titles
    ReferenceLayout presentation;
    BiblioExportStyle style;
};

// Why there is nothing to export, or nothing. Ask before asking for a file.
QString biblioExportRefusal(const std::vector<ThemeSelection> &themes, const BiblioExportOptions &options);

// `html` counts for HTML only.
ExportFiles exportBiblio(const std::vector<ThemeSelection> &themes, const BiblioExportOptions &options,
    const ModelesReference &modeles, const HtmlOptions &html, const QString &path);

// One reference a line.
QString ExporteReferencesSeparees(const std::vector<ReferenceBiblio> &references,
    const SeparatedFields &fields, const QString &separator, const RenderStyle &style = {});
