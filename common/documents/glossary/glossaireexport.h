#pragma once

#include "common/documents/exchange/helpproject.h"
#include "common/documents/glossary/glossaire.h"

struct HtmlOptions;

// A subject with the terms of it that are to be exported or printed, in the order to write them.
struct ChosenSujet {
    QString sujet;
    std::vector<TermeGlossaire> termes;
};

// The whole glossary, subject by subject. Terms come in French order, or in that of the file, which the
// text export keeps.
std::vector<ChosenSujet> allSujets(const GlossaireDocument &glossaire, bool inFileOrder = false);

// Chosen terms, without those that have gone meanwhile.
std::vector<TermeGlossaire> chosenTermes(
    const GlossaireDocument &glossaire, const std::vector<RecordId> &ids);

bool hasNoTerme(const std::vector<ChosenSujet> &sujets);

// How the text export breaks the lines of a definition.
enum class DefinitionWrapping {
    ReadsBack, // the text import gives the same definition again
    Plain, // as sWrapText does
};

// How the files of one program differ from those of the other.
struct GlossaireExportStyle {
    DefinitionWrapping wrapping = DefinitionWrapping::ReadsBack;
    bool definitionsAsTyped = false; // their apostrophes stay straight in RTF, their lines show in HTML
};

struct GlossaireExportOptions {
    FormatExport format = FormatExport::Html;
    TypeRtf typeRtf = TypeRtf::ForeHelp;
    bool oneSujet = false; // chosen terms of one subject, not the whole glossary
    bool withSummary = true; // a summary of the subjects (HTML)
    bool withTitles = true; // a title for each subject
    GlossaireExportStyle style;
};

// Why there is nothing to export, or nothing. Ask before asking for a file.
QString glossaireExportRefusal(const std::vector<ChosenSujet> &sujets, const GlossaireExportOptions &options);

// `html` counts for HTML only.
ExportFiles exportGlossaire(const std::vector<ChosenSujet> &sujets, const GlossaireExportOptions &options,
    const HtmlOptions &html, const QString &path);
