#include "common/documents/glossary/glossaireexport.h"

#include "common/core/host.h"
#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/text.h"

#include <QHash>
#include <algorithm>

namespace
{

constexpr int textWidth = 75;

void showExported(const TermeGlossaire &terme)
{
    if (isProgressDue())
        showProgress(u"Exportation du terme : ", terme.mot.toUpper());
}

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
    for (QStringView line : definition.tokenize(u'\n')) {
        while (line.size() > textWidth) {
            auto cut = line.first(textWidth).lastIndexOf(' ');
            if (cut <= 0)
                cut = line.indexOf(' ', textWidth);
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

QString exportText(const std::vector<ChosenSujet> &sujets, const GlossaireExportOptions &options)
{
    QString out;
    for (const ChosenSujet &chosen : sujets) {
        out += '\n';
        if (options.withTitles)
            out += oneLine(chosen.sujet).toUpper() + "\n\n";
        for (const TermeGlossaire &terme : chosen.termes) {
            showExported(terme);
            out += trimBlanks(oneLine(terme.mot)) + '\n';
            if (options.style.wrapping == DefinitionWrapping::ReadsBack)
                writeDefinition(out, terme.definition.text(), options.oneSujet);
            else
                out += (options.oneSujet ? "\t" : "") + sWrapText(terme.definition.text(), textWidth) + '\n';
            out += '\n';
        }
    }
    return out;
}

// --- RTF

QString definitionRtf(const QString &definition, const GlossaireExportStyle &style)
{
    return style.definitionsAsTyped ? "\\pard " + rtfEscape(definition) + " \\par"
                                    : sRtfParagraph(definition);
}

QString termesRtf(const std::vector<TermeGlossaire> &termes, const GlossaireExportStyle &style)
{
    QString out;
    for (const TermeGlossaire &terme : termes) {
        showExported(terme);
        out += "{\\b " + rtfEscape(terme.mot) + " } : \\par\n" + definitionRtf(terme.definition.text(), style)
            + "\\par\n";
    }
    return out;
}

QString exportWord(const std::vector<ChosenSujet> &sujets, const GlossaireExportOptions &options)
{
    QString out = sRtfDocumentStart(true) + '\n';
    for (const ChosenSujet &chosen : sujets) {
        if (options.withTitles)
            out += sRtfCenteredTitle(chosen.sujet.toUpper()) + '\n';
        out += termesRtf(chosen.termes, options.style);
        if (!options.oneSujet)
            out += "\\page\n";
    }
    return out + "}\n";
}

ExportFiles exportHelp(
    const std::vector<ChosenSujet> &sujets, const GlossaireExportOptions &options, const QString &path)
{
    const QString contents = "Glossaire";
    HelpFile help(options.typeRtf, path, contents);
    if (options.oneSujet) {
        for (const ChosenSujet &chosen : sujets) {
            if (options.withTitles)
                help.write(sRtfCenteredTitle(chosen.sujet.toUpper()));
            help.write(termesRtf(chosen.termes, options.style) + "\\page");
        }
        return help.finish();
    }

    QStringList ids;
    for (const ChosenSujet &chosen : sujets)
        ids << help.addTopic(chosen.sujet.toUpper());
    help.endTopic();
    for (size_t i = 0; i < sujets.size(); ++i) {
        help.startTopic(sujets[i].sujet.toUpper(), ids[qsizetype(i)], options.withTitles, contents);
        help.write(termesRtf(sujets[i].termes, options.style) + "\\page");
    }
    return help.finish();
}

// --- HTML

QString definitionHtml(const QString &definition, const GlossaireExportStyle &style)
{
    QString html = sHtmlEncode(trimBlanks(definition));
    return style.definitionsAsTyped ? html.replace("\n", "<BR>\n") : html;
}

QString termesHtml(
    const std::vector<TermeGlossaire> &termes, const GlossaireExportStyle &style, UniqueNames &anchors)
{
    QString out = "<UL>\n";
    for (const TermeGlossaire &terme : termes) {
        showExported(terme);
        out += "<LI>" + sHtmlAnchor(terme.mot, true, true, anchors.unique(htmlAnchorName(terme.mot)))
            + "\n<UL>\n" + definitionHtml(terme.definition.text(), style) + "\n</UL></LI><BR>\n";
    }
    return out + "</UL>\n";
}

QString exportHtml(
    const std::vector<ChosenSujet> &sujets, const GlossaireExportOptions &options, const HtmlOptions &html)
{
    UniqueNames anchors;
    QStringList names; // the subjects come first, so that they keep their plain names
    for (const ChosenSujet &chosen : sujets)
        names << anchors.unique(htmlAnchorName(chosen.sujet.toUpper()));

    QString out = sHtmlPageStart(html) + '\n';
    if (options.withSummary && !options.oneSujet) {
        out += "<UL>\n";
        for (size_t i = 0; i < sujets.size(); ++i)
            out += "<LI>" + sHtmlLinkToAnchor(sujets[i].sujet.toUpper(), true, names[qsizetype(i)])
                + "</LI>\n";
        out += "</UL>\n";
    }
    for (size_t i = 0; i < sujets.size(); ++i) {
        out += "<BR>\n<HR>\n";
        if (options.withTitles || !options.oneSujet)
            out += "<H3>"
                + sHtmlAnchor(sujets[i].sujet.toUpper(), false, options.withTitles, names[qsizetype(i)])
                + "</H3>\n";
        out += termesHtml(sujets[i].termes, options.style, anchors);
    }
    if (html.fin)
        out += sHtmlPageEnd() + '\n';
    return out;
}

} // namespace

std::vector<ChosenSujet> allSujets(const GlossaireDocument &glossaire, bool inFileOrder)
{
    std::vector<ChosenSujet> result;
    QHash<QString, size_t> places;
    for (const QString &sujet : glossaire.sujets()) {
        places.insert(sujet, result.size());
        result.push_back({ sujet, {} });
        if (!inFileOrder)
            result.back().termes = chosenTermes(glossaire, glossaire.termesOf(sujet));
    }
    if (inFileOrder)
        glossaire.forEach([&](RecordId, const TermeGlossaire &terme) {
            result[places.value(terme.sujet)].termes.push_back(terme);
        });
    return result;
}

std::vector<TermeGlossaire> chosenTermes(const GlossaireDocument &glossaire, const std::vector<RecordId> &ids)
{
    std::vector<TermeGlossaire> termes;
    termes.reserve(ids.size());
    for (const RecordId id : ids)
        if (glossaire.contains(id))
            termes.push_back(glossaire.terme(id));
    return termes;
}

bool hasNoTerme(const std::vector<ChosenSujet> &sujets)
{
    return std::all_of(
        sujets.begin(), sujets.end(), [](const ChosenSujet &chosen) { return chosen.termes.empty(); });
}

QString glossaireExportRefusal(const std::vector<ChosenSujet> &sujets, const GlossaireExportOptions &options)
{
    return options.oneSujet && hasNoTerme(sujets) ? "Vous devez sélectionner le(s) terme(s) à exporter."
                                                  : QString();
}

ExportFiles exportGlossaire(const std::vector<ChosenSujet> &sujets, const GlossaireExportOptions &options,
    const HtmlOptions &html, const QString &path)
{
    switch (options.format) {
    case FormatExport::Texte:
        return { { path, exportText(sujets, options) } };
    case FormatExport::Rtf:
        if (options.typeRtf == TypeRtf::Word)
            return { { path, exportWord(sujets, options) } };
        return exportHelp(sujets, options, path);
    case FormatExport::Html:
        break;
    }
    return { { path, exportHtml(sujets, options, html) } };
}
