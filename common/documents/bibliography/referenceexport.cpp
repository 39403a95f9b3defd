#include "common/documents/bibliography/referenceexport.h"

#include "common/core/host.h"
#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/markup/uniquenames.h"
#include "common/core/text.h"

#include <algorithm>

using Scope = BiblioExportOptions::Scope;

namespace
{

// Writes references one behind the other for one target.
class ReferenceWriter
{
public:
    ReferenceWriter(RenderTarget target, const BiblioExportOptions &options, const ModelesReference &modeles,
        UniqueNames *anchors = nullptr)
        : m_target(target)
        , m_presentation(options.presentation)
        , m_modeles(modeles)
        , m_rules{ options.presentation.description, options.style.references, anchors }
    {
    }

    void write(QString &out, const ReferenceBiblio &reference) const
    {
        showProgress(
            m_target == RenderTarget::Html ? u"Exportation de la référence : " : u"Exportation référence : ",
            reference.reference);
        out += m_presentation.modeles
            ? renderReference(reference, m_modeles, m_presentation.singleModele, m_target, m_rules)
            : renderFixedLayout(reference, m_target, m_rules);
    }

    template <class References> void writeAll(QString &out, const References &references) const
    {
        for (const ReferenceBiblio &reference : references)
            write(out, reference);
    }

private:
    RenderTarget m_target;
    const ReferenceLayout &m_presentation;
    const ModelesReference &m_modeles;
    RenderRules m_rules;
};

// What is exported, with the options as they count together.
struct Content {
    Content(const std::vector<ThemeSelection> &selections, const BiblioExportOptions &options)
        : themes(selections)
        , isAllThemes(options.scope == Scope::AllThemes)
        , sorted(isAllThemes && options.sorted && !options.withTitles)
        , withSummary(isAllThemes && options.withSummary && !sorted)
        , withTitles(options.scope != Scope::Results && options.withTitles)
    {
    }

    const std::vector<ThemeSelection> &themes;
    bool isAllThemes;
    bool sorted;
    bool withSummary;
    bool withTitles;
};

QString headingOf(const ThemeSelection &selection)
{
    return selection.theme.toUpper();
}

// All references by key, those with the same one by theme.
std::vector<std::reference_wrapper<const ReferenceBiblio>> TrieReferencesBiblio(
    const std::vector<ThemeSelection> &themes)
{
    std::vector<std::pair<QString, const ReferenceBiblio *>> entries;
    for (const ThemeSelection &selection : themes)
        for (const ReferenceBiblio &reference : selection.references)
            entries.emplace_back(reference.reference + trimBlanks(reference.theme), &reference);
    std::stable_sort(entries.begin(), entries.end(),
        [](const auto &one, const auto &other) { return frenchLess(one.first, other.first); });
    std::vector<std::reference_wrapper<const ReferenceBiblio>> sorted;
    sorted.reserve(entries.size());
    for (const auto &[entry, reference] : entries)
        sorted.emplace_back(*reference);
    return sorted;
}

QString ExportBiblioTXT(
    const Content &content, const ReferenceWriter &writer, const BiblioExportOptions &options)
{
    QString out;
    if (content.withSummary)
        for (const ThemeSelection &selection : content.themes)
            out += headingOf(selection) + "\n";
    if (content.sorted) {
        writer.writeAll(out, TrieReferencesBiblio(content.themes));
        return out;
    }
    for (const ThemeSelection &selection : content.themes) {
        if (options.scope != Scope::Results)
            out += " \n" + headingOf(selection) + options.style.textHeadingEnd;
        writer.writeAll(out, selection.references);
    }
    return out;
}

QString ExportBiblioHTML(const Content &content, const BiblioExportOptions &options,
    const ModelesReference &modeles, const HtmlOptions &html)
{
    UniqueNames anchors;
    const ReferenceWriter writer(RenderTarget::Html, options, modeles, &anchors);
    QString out;
    if (html.entete)
        out += sHtmlPageStart(html) + (content.isAllThemes ? "\n" : "<BR>\n");

    if (!content.isAllThemes) {
        out += "<HR>\n";
        for (const ThemeSelection &selection : content.themes) {
            if (content.withTitles)
                out += sHtmlHeading(headingOf(selection), 3) + options.style.htmlHeadingEnd;
            out += "<UL>\n";
            writer.writeAll(out, selection.references);
            if (options.scope != Scope::Results || options.style.closesResultList)
                out += "</UL>\n";
        }
    } else if (content.sorted) {
        writer.writeAll(out, TrieReferencesBiblio(content.themes));
    } else {
        QStringList names; // the themes come first, so that they keep their plain names
        for (const ThemeSelection &selection : content.themes)
            names += anchors.unique(htmlAnchorName(headingOf(selection)));
        if (content.withSummary) {
            out += "<UL>\n";
            for (size_t i = 0; i < content.themes.size(); ++i)
                out += "<LI>" + sHtmlLinkToAnchor(headingOf(content.themes[i]), true, names[qsizetype(i)])
                    + "</LI>\n";
            out += "</UL>\n";
        }
        for (size_t i = 0; i < content.themes.size(); ++i) {
            const ThemeSelection &selection = content.themes[i];
            const QString anchor
                = sHtmlAnchor(headingOf(selection), false, content.withTitles, names[qsizetype(i)]);
            out += "<BR>\n<HR>\n" + htmlHeadingAround(anchor, 3) + "\n<UL>\n";
            writer.writeAll(out, selection.references);
            out += "</UL>\n";
        }
    }
    if (html.fin)
        out += sHtmlPageEnd() + "\n";
    return out;
}

QString ExportBiblioRTFWord(const Content &content, const ReferenceWriter &writer)
{
    QString out = sRtfDocumentStart(true) + "\n";
    if (content.withSummary) {
        for (const ThemeSelection &selection : content.themes)
            out += "{\\b " + rtfEscape(headingOf(selection)) + "}\\par\n";
        out += "\\page\n";
    }
    if (content.sorted) {
        writer.writeAll(out, TrieReferencesBiblio(content.themes));
        return out + "}\n";
    }
    for (const ThemeSelection &selection : content.themes) {
        if (content.withTitles)
            out += sRtfCenteredTitle(headingOf(selection)) + "\n";
        writer.writeAll(out, selection.references);
        if (content.isAllThemes)
            out += "\\page\n";
    }
    return out + "}\n";
}

ExportFiles ExportBiblioRTFAide(const Content &content, const ReferenceWriter &writer,
    const BiblioExportOptions &options, const QString &path)
{
    HelpFile help(options.typeRtf, path, "BIBLIOGRAPHIE");
    const auto writeAll = [&](const auto &references) {
        QString out;
        writer.writeAll(out, references);
        if (!out.isEmpty())
            help.write(out.chopped(1)); // it ends the line itself
    };

    if (!content.isAllThemes) {
        for (const ThemeSelection &selection : content.themes) {
            if (content.withTitles)
                help.write(sRtfCenteredTitle(headingOf(selection)));
            writeAll(selection.references);
            if (options.scope == Scope::OneTheme)
                help.endTopic();
        }
        return help.finish();
    }

    QStringList ids;
    for (const ThemeSelection &selection : content.themes) {
        ids += help.addTopic(headingOf(selection), content.withSummary);
        if (options.style.pagePerContentsEntry)
            help.endTopic();
    }
    if (!options.style.pagePerContentsEntry)
        help.endTopic();
    if (content.sorted) {
        writeAll(TrieReferencesBiblio(content.themes));
        return help.finish();
    }
    for (size_t i = 0; i < content.themes.size(); ++i) {
        help.startTopic(headingOf(content.themes[i]), ids[qsizetype(i)], content.withTitles, "Bibliographie",
            "\\par\\par");
        writeAll(content.themes[i].references);
        help.endTopic();
    }
    return help.finish();
}

} // namespace

std::vector<ThemeSelection> allThemes(const BiblioDocument &bibliographie)
{
    std::vector<ThemeSelection> selections;
    for (const QString &theme : bibliographie.themes())
        selections.push_back(
            { theme, chosenReferences(bibliographie, bibliographie.referencesOfTheme(theme)) });
    return selections;
}

std::vector<ReferenceBiblio> chosenReferences(
    const BiblioDocument &bibliographie, const std::vector<RecordId> &ids)
{
    std::vector<ReferenceBiblio> references;
    references.reserve(ids.size());
    for (const RecordId id : ids)
        if (bibliographie.contains(id))
            references.push_back(bibliographie.reference(id));
    return references;
}

bool hasNoReference(const std::vector<ThemeSelection> &themes)
{
    return std::all_of(themes.begin(), themes.end(),
        [](const ThemeSelection &selection) { return selection.references.empty(); });
}

QString biblioExportRefusal(const std::vector<ThemeSelection> &themes, const BiblioExportOptions &options)
{
    return options.scope == Scope::OneTheme && hasNoReference(themes)
        ? "Vous devez sélectionner le(s) référence(s) à exporter."
        : QString();
}

ExportFiles exportBiblio(const std::vector<ThemeSelection> &themes, const BiblioExportOptions &options,
    const ModelesReference &modeles, const HtmlOptions &html, const QString &path)
{
    const Content content(themes, options);
    if (content.sorted)
        showProgress(options.style.sortingText);
    switch (options.format) {
    case FormatExport::Texte:
        return { { path,
            ExportBiblioTXT(content, ReferenceWriter(RenderTarget::Text, options, modeles), options) } };
    case FormatExport::Rtf: {
        const ReferenceWriter writer(RenderTarget::Rtf, options, modeles);
        if (options.typeRtf == TypeRtf::Word)
            return { { path, ExportBiblioRTFWord(content, writer) } };
        return ExportBiblioRTFAide(content, writer, options, path);
    }
    case FormatExport::Html:
        break;
    }
    return { { path, ExportBiblioHTML(content, options, modeles, html) } };
}

QString ExporteReferencesSeparees(const std::vector<ReferenceBiblio> &references,
    const SeparatedFields &fields, const QString &separator, const RenderStyle &style)
{
    QString out;
    for (const ReferenceBiblio &reference : references) {
        showProgress(u"Exportation référence : ", reference.reference);
        out += EcritChampsReference(reference, fields, separator, style);
    }
    return out;
}
