#include "common/documents/glossaire/glossaireexport.h"

#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/text.h"
#include "common/documents/exchange/helpproject.h"

#include <QHash>
#include <algorithm>

namespace
{

constexpr int largeurTexte = 75;

// --- Text

// The import joins the lines of a definition by blanks, so each line ends where a blank or a line end
// stood, and a word that is too long stays whole. A tab guards what the import would skip or trim.
void writeLine(QString &out, QStringView line, bool guarded)
{
    if (guarded || line.isEmpty() || line.front() == ' ' || line.front() == '\t' || line.back() == ' ')
        out += '\t';
    out += line;
    out += '\n';
}

void writeDefinition(QString &out, const QString &definition, bool tabFirst)
{
    bool guarded = tabFirst;
    for (qsizetype from = 0, to; from <= definition.size(); from = to + 1) {
        to = definition.indexOf('\n', from);
        if (to < 0)
            to = definition.size();
        QStringView line = QStringView(definition).mid(from, to - from);
        while (line.size() > largeurTexte) {
            auto cut = line.first(largeurTexte).lastIndexOf(' ');
            if (cut <= 0)
                cut = line.indexOf(' ', largeurTexte);
            if (cut < 0)
                break;
            writeLine(out, line.first(cut), guarded);
            guarded = false;
            line = line.mid(cut + 1);
        }
        writeLine(out, line, guarded);
        guarded = false;
    }
}

QString exportTexte(const std::vector<SujetChoisi> &sujets, const OptionsExportGlossaire &options)
{
    QString out;
    for (const SujetChoisi &choisi : sujets) {
        out += '\n';
        if (options.intituleSujet)
            out += oneLine(choisi.sujet).toUpper() + "\n\n";
        for (const TermeGlossaire &terme : choisi.termes) {
            out += trimBlanks(oneLine(terme.mot)) + '\n';
            writeDefinition(out, terme.definition.text(), options.unSujet);
            out += '\n';
        }
    }
    return out;
}

// --- RTF

QString termesRtf(const std::vector<TermeGlossaire> &termes)
{
    QString out;
    for (const TermeGlossaire &terme : termes)
        out += "{\\b " + rtfEscape(terme.mot) + " } : \\par\n" + sRtfParagraph(terme.definition.text())
            + "\\par\n";
    return out;
}

QString exportWord(const std::vector<SujetChoisi> &sujets, const OptionsExportGlossaire &options)
{
    QString out = sRtfDocumentStart(true) + '\n';
    for (const SujetChoisi &choisi : sujets) {
        if (options.intituleSujet)
            out += sRtfCenteredTitle(choisi.sujet.toUpper()) + '\n';
        out += termesRtf(choisi.termes);
        if (!options.unSujet)
            out += "\\page\n";
    }
    return out + "}\n";
}

ExportFiles exportAide(
    const std::vector<SujetChoisi> &sujets, const OptionsExportGlossaire &options, const QString &path)
{
    const QString sommaire = "Glossaire";
    HelpFile help(options.typeRtf, path, sommaire);
    if (options.unSujet) {
        for (const SujetChoisi &choisi : sujets) {
            if (options.intituleSujet)
                help.write(sRtfCenteredTitle(choisi.sujet.toUpper()));
            help.write(termesRtf(choisi.termes) + "\\page");
        }
        return help.finish();
    }

    QStringList ids;
    for (const SujetChoisi &choisi : sujets)
        ids << help.addTopic(choisi.sujet.toUpper());
    help.endTopic();
    for (size_t i = 0; i < sujets.size(); ++i) {
        help.startTopic(sujets[i].sujet.toUpper(), ids[qsizetype(i)], options.intituleSujet, sommaire);
        help.write(termesRtf(sujets[i].termes) + "\\page");
    }
    return help.finish();
}

// --- HTML

QString termesHtml(const std::vector<TermeGlossaire> &termes, UniqueNames &anchors)
{
    QString out = "<UL>\n";
    for (const TermeGlossaire &terme : termes)
        out += "<LI>" + sHtmlAnchor(terme.mot, true, true, anchors.unique(htmlAnchorName(terme.mot)))
            + "\n<UL>\n" + sHtmlEncode(trimBlanks(terme.definition.text())) + "\n</UL></LI><BR>\n";
    return out + "</UL>\n";
}

QString exportHtml(
    const std::vector<SujetChoisi> &sujets, const OptionsExportGlossaire &options, const HtmlOptions &html)
{
    UniqueNames anchors;
    QStringList names; // the subjects come first, so that they keep their plain names
    for (const SujetChoisi &choisi : sujets)
        names << anchors.unique(htmlAnchorName(choisi.sujet.toUpper()));

    QString out = sHtmlPageStart(html) + '\n';
    if (options.listeSujet && !options.unSujet) {
        out += "<UL>\n";
        for (size_t i = 0; i < sujets.size(); ++i)
            out += "<LI>" + sHtmlLinkToAnchor(sujets[i].sujet.toUpper(), true, names[qsizetype(i)])
                + "</LI>\n";
        out += "</UL>\n";
    }
    for (size_t i = 0; i < sujets.size(); ++i) {
        out += "<BR>\n<HR>\n";
        if (options.intituleSujet || !options.unSujet)
            out += "<H3>"
                + sHtmlAnchor(sujets[i].sujet.toUpper(), false, options.intituleSujet, names[qsizetype(i)])
                + "</H3>\n";
        out += termesHtml(sujets[i].termes, anchors);
    }
    if (html.fin)
        out += sHtmlPageEnd() + '\n';
    return out;
}

} // namespace

std::vector<SujetChoisi> tousLesSujets(const GlossaireDocument &glossaire, bool ordreDuFichier)
{
    std::vector<SujetChoisi> result;
    QHash<QString, size_t> places;
    for (const QString &sujet : glossaire.sujets()) {
        places.insert(sujet, result.size());
        result.push_back({ sujet, {} });
        if (!ordreDuFichier)
            result.back().termes = termesChoisis(glossaire, glossaire.termesDuSujet(sujet));
    }
    if (ordreDuFichier)
        glossaire.forEach([&](RecordId, const TermeGlossaire &terme) {
            result[places.value(terme.sujet)].termes.push_back(terme);
        });
    return result;
}

std::vector<TermeGlossaire> termesChoisis(
    const GlossaireDocument &glossaire, const std::vector<RecordId> &ids)
{
    std::vector<TermeGlossaire> termes;
    termes.reserve(ids.size());
    for (const RecordId id : ids)
        if (glossaire.contains(id))
            termes.push_back(glossaire.terme(id));
    return termes;
}

bool sansTerme(const std::vector<SujetChoisi> &sujets)
{
    return std::all_of(
        sujets.begin(), sujets.end(), [](const SujetChoisi &choisi) { return choisi.termes.empty(); });
}

QString refusExportGlossaire(const std::vector<SujetChoisi> &sujets, const OptionsExportGlossaire &options)
{
    return options.unSujet && sansTerme(sujets) ? "Vous devez sélectionner le(s) terme(s) à exporter."
                                                : QString();
}

ExportFiles exportGlossaire(const std::vector<SujetChoisi> &sujets, const OptionsExportGlossaire &options,
    const HtmlOptions &html, const QString &path)
{
    switch (options.format) {
    case FormatExport::Texte:
        return { { path, exportTexte(sujets, options) } };
    case FormatExport::Rtf:
        if (options.typeRtf == TypeRtf::Word)
            return { { path, exportWord(sujets, options) } };
        return exportAide(sujets, options, path);
    case FormatExport::Html:
        break;
    }
    return { { path, exportHtml(sujets, options, html) } };
}
