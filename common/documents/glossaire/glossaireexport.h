#pragma once

#include "common/documents/exchange/exchangefile.h"
#include "common/documents/glossaire/glossaire.h"

struct HtmlOptions;

// A subject with the terms of it that are to be exported or printed, in the order to write them.
struct SujetChoisi {
    QString sujet;
    std::vector<TermeGlossaire> termes;
};

// The whole glossary, subject by subject. Terms come in French order, or in that of the file, which the
// text export keeps.
std::vector<SujetChoisi> tousLesSujets(const GlossaireDocument &glossaire, bool ordreDuFichier = false);

// Chosen terms, without those that have gone meanwhile.
std::vector<TermeGlossaire> termesChoisis(
    const GlossaireDocument &glossaire, const std::vector<RecordId> &ids);

bool sansTerme(const std::vector<SujetChoisi> &sujets);

struct OptionsExportGlossaire {
    FormatExport format = FormatExport::Html;
    TypeRtf typeRtf = TypeRtf::ForeHelp;
    bool unSujet = false; // chosen terms of one subject, not the whole glossary
    bool listeSujet = true; // a summary of the subjects (HTML)
    bool intituleSujet = true; // a title for each subject
};

// Why there is nothing to export, or nothing. Ask before asking for a file.
QString refusExportGlossaire(const std::vector<SujetChoisi> &sujets, const OptionsExportGlossaire &options);

// `html` counts for HTML only.
ExportFiles exportGlossaire(const std::vector<SujetChoisi> &sujets, const OptionsExportGlossaire &options,
    const HtmlOptions &html, const QString &path);
