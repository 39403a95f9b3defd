#include "common/documents/biblio/referenceexport.h"

#include "common/core/markup/html.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/markup/uniquenames.h"
#include "common/core/text.h"
#include "common/documents/exchange/helpproject.h"
#include "common/documents/lookup.h"

#include <algorithm>

using Etendue = OptionsExportBiblio::Etendue;

namespace
{

// Writes references one behind the other for one target.
class Redacteur
{
public:
    Redacteur(Cible cible, const PresentationReferences &presentation, const ModelesReference &modeles,
        UniqueNames *ancres = nullptr)
        : m_cible(cible)
        , m_presentation(presentation)
        , m_modeles(modeles)
    {
        m_regles.description = presentation.description;
        m_regles.ancres = ancres;
    }

    void write(QString &out, const ReferenceBiblio &reference) const
    {
        out += m_presentation.modeles
            ? renderReference(reference, m_modeles, m_presentation.modeleUnique, m_cible, m_regles)
            : renderReferenceDefaut(reference, m_cible, m_regles);
    }

    template <class References> void writeAll(QString &out, const References &references) const
    {
        for (const ReferenceBiblio &reference : references)
            write(out, reference);
    }

private:
    Cible m_cible;
    const PresentationReferences &m_presentation;
    const ModelesReference &m_modeles;
    ReglesRendu m_regles;
};

// What is exported, with the options as they count together.
struct Contenu {
    Contenu(const std::vector<ThemeChoisi> &choisis, const OptionsExportBiblio &options)
        : themes(choisis)
        , tousLesThemes(options.etendue == Etendue::TousLesThemes)
        , trie(tousLesThemes && options.trie && !options.intituleTheme)
        , listeTheme(tousLesThemes && options.listeTheme && !trie)
        , intituleTheme(options.etendue != Etendue::Resultats && options.intituleTheme)
    {
    }

    const std::vector<ThemeChoisi> &themes;
    bool tousLesThemes;
    bool trie;
    bool listeTheme;
    bool intituleTheme;
};

QString titre(const ThemeChoisi &choisi)
{
    return choisi.theme.toUpper();
}

// All references by key, those with the same one by theme.
std::vector<std::reference_wrapper<const ReferenceBiblio>> TrieReferencesBiblio(
    const std::vector<ThemeChoisi> &themes)
{
    std::vector<std::pair<QString, const ReferenceBiblio *>> entries;
    for (const ThemeChoisi &choisi : themes)
        for (const ReferenceBiblio &reference : choisi.references)
            entries.emplace_back(reference.reference + trimBlanks(reference.theme), &reference);
    std::stable_sort(entries.begin(), entries.end(),
        [](const auto &one, const auto &other) { return frenchLess(one.first, other.first); });
    std::vector<std::reference_wrapper<const ReferenceBiblio>> sorted;
    sorted.reserve(entries.size());
    for (const auto &[entry, reference] : entries)
        sorted.emplace_back(*reference);
    return sorted;
}

QString ExportBiblioTXT(const Contenu &contenu, const Redacteur &redacteur, Etendue etendue)
{
    QString out;
    if (contenu.listeTheme)
        for (const ThemeChoisi &choisi : contenu.themes)
            out += titre(choisi) + "\n";
    if (contenu.trie) {
        redacteur.writeAll(out, TrieReferencesBiblio(contenu.themes));
        return out;
    }
    for (const ThemeChoisi &choisi : contenu.themes) {
        if (etendue != Etendue::Resultats)
            out += " \n" + titre(choisi) + "\n \n \n";
        redacteur.writeAll(out, choisi.references);
    }
    return out;
}

QString ExportBiblioHTML(const Contenu &contenu, const PresentationReferences &presentation,
    const ModelesReference &modeles, const HtmlOptions &html)
{
    UniqueNames ancres;
    const Redacteur redacteur(Cible::Html, presentation, modeles, &ancres);
    QString out;
    if (html.entete)
        out += sHtmlPageStart(html) + (contenu.tousLesThemes ? "\n" : "<BR>\n");

    if (!contenu.tousLesThemes) {
        out += "<HR>\n";
        for (const ThemeChoisi &choisi : contenu.themes) {
            if (contenu.intituleTheme)
                out += sHtmlHeading(titre(choisi), 3) + "\n";
            out += "<UL>\n";
            redacteur.writeAll(out, choisi.references);
            out += "</UL>\n";
        }
    } else if (contenu.trie) {
        redacteur.writeAll(out, TrieReferencesBiblio(contenu.themes));
    } else {
        QStringList noms; // the themes come first, so that they keep their plain names
        for (const ThemeChoisi &choisi : contenu.themes)
            noms += ancres.unique(htmlAnchorName(titre(choisi)));
        if (contenu.listeTheme) {
            out += "<UL>\n";
            for (size_t i = 0; i < contenu.themes.size(); ++i)
                out += "<LI>" + sHtmlLinkToAnchor(titre(contenu.themes[i]), true, noms[qsizetype(i)])
                    + "</LI>\n";
            out += "</UL>\n";
        }
        for (size_t i = 0; i < contenu.themes.size(); ++i) {
            const ThemeChoisi &choisi = contenu.themes[i];
            const QString ancre
                = sHtmlAnchor(titre(choisi), false, contenu.intituleTheme, noms[qsizetype(i)]);
            out += "<BR>\n<HR>\n" + htmlHeadingAround(ancre, 3) + "\n<UL>\n";
            redacteur.writeAll(out, choisi.references);
            out += "</UL>\n";
        }
    }
    if (html.fin)
        out += sHtmlPageEnd() + "\n";
    return out;
}

QString ExportBiblioRTFWord(const Contenu &contenu, const Redacteur &redacteur)
{
    QString out = sRtfDocumentStart(true) + "\n";
    if (contenu.listeTheme) {
        for (const ThemeChoisi &choisi : contenu.themes)
            out += "{\\b " + rtfEscape(titre(choisi)) + "}\\par\n";
        out += "\\page\n";
    }
    if (contenu.trie) {
        redacteur.writeAll(out, TrieReferencesBiblio(contenu.themes));
        return out + "}\n";
    }
    for (const ThemeChoisi &choisi : contenu.themes) {
        if (contenu.intituleTheme)
            out += sRtfCenteredTitle(titre(choisi)) + "\n";
        redacteur.writeAll(out, choisi.references);
        if (contenu.tousLesThemes)
            out += "\\page\n";
    }
    return out + "}\n";
}

ExportFiles ExportBiblioRTFAide(const Contenu &contenu, const Redacteur &redacteur,
    const OptionsExportBiblio &options, const QString &path)
{
    HelpFile aide(options.typeRtf, path, "BIBLIOGRAPHIE");
    const auto writeAll = [&](const auto &references) {
        QString out;
        redacteur.writeAll(out, references);
        if (!out.isEmpty())
            aide.write(out.chopped(1)); // it ends the line itself
    };

    if (!contenu.tousLesThemes) {
        for (const ThemeChoisi &choisi : contenu.themes) {
            if (contenu.intituleTheme)
                aide.write(sRtfCenteredTitle(titre(choisi)));
            writeAll(choisi.references);
            if (options.etendue == Etendue::UnTheme)
                aide.endTopic();
        }
        return aide.finish();
    }

    QStringList ids;
    for (const ThemeChoisi &choisi : contenu.themes)
        ids += aide.addTopic(titre(choisi), contenu.listeTheme);
    aide.endTopic();
    if (contenu.trie) {
        writeAll(TrieReferencesBiblio(contenu.themes));
        return aide.finish();
    }
    for (size_t i = 0; i < contenu.themes.size(); ++i) {
        aide.startTopic(titre(contenu.themes[i]), ids[qsizetype(i)], contenu.intituleTheme, "Bibliographie",
            "\\par\\par");
        writeAll(contenu.themes[i].references);
        aide.endTopic();
    }
    return aide.finish();
}

bool isNothing(const std::vector<ThemeChoisi> &themes)
{
    return std::all_of(
        themes.begin(), themes.end(), [](const ThemeChoisi &choisi) { return choisi.references.empty(); });
}

} // namespace

std::vector<ThemeChoisi> tousLesThemes(const BiblioDocument &bibliographie)
{
    std::vector<ThemeChoisi> choisis;
    for (const QString &theme : bibliographie.themes())
        choisis.push_back(
            { theme, referencesChoisies(bibliographie, bibliographie.referencesDuTheme(theme)) });
    return choisis;
}

std::vector<ReferenceBiblio> referencesChoisies(
    const BiblioDocument &bibliographie, const std::vector<RecordId> &ids)
{
    std::vector<ReferenceBiblio> references;
    references.reserve(ids.size());
    for (const RecordId id : ids)
        if (bibliographie.contains(id))
            references.push_back(bibliographie.reference(id));
    return references;
}

QString refusExportBiblio(const std::vector<ThemeChoisi> &themes, const OptionsExportBiblio &options)
{
    return options.etendue == Etendue::UnTheme && isNothing(themes)
        ? "Vous devez sélectionner le(s) référence(s) à exporter."
        : QString();
}

ExportFiles exportBiblio(const std::vector<ThemeChoisi> &themes, const OptionsExportBiblio &options,
    const ModelesReference &modeles, const HtmlOptions &html, const QString &path)
{
    const Contenu contenu(themes, options);
    switch (options.format) {
    case FormatExport::Texte:
        return { { path,
            ExportBiblioTXT(
                contenu, Redacteur(Cible::Texte, options.presentation, modeles), options.etendue) } };
    case FormatExport::Rtf: {
        const Redacteur redacteur(Cible::Rtf, options.presentation, modeles);
        if (options.typeRtf == TypeRtf::Word)
            return { { path, ExportBiblioRTFWord(contenu, redacteur) } };
        return ExportBiblioRTFAide(contenu, redacteur, options, path);
    }
    case FormatExport::Html:
        break;
    }
    return { { path, ExportBiblioHTML(contenu, options.presentation, modeles, html) } };
}

QString ExporteReferencesSeparees(
    const std::vector<ReferenceBiblio> &references, const ChampsSepares &champs, const QString &separateur)
{
    QString out;
    for (const ReferenceBiblio &reference : references)
        out += EcritChampsReference(reference, champs, separateur);
    return out;
}

QString refusImpressionBiblio(const std::vector<ThemeChoisi> &themes, bool unTheme)
{
    return unTheme && isNothing(themes) ? "Vous devez sélectionner la ou les Bibliographie(s) à imprimer."
                                        : QString();
}

Impression imprimeBiblio(const std::vector<ThemeChoisi> &themes, bool unTheme,
    const PresentationReferences &presentation, const ModelesReference &modeles)
{
    ReglesRendu regles;
    regles.description = presentation.description;
    Impression impression;
    for (const ThemeChoisi &choisi : themes) {
        impression.push_back({ .text = (unTheme ? "\n" : "\n\n\n") + titre(choisi) + "\n",
            .bold = true,
            .underlined = true,
            .newPage = true });
        impression.push_back({ "\n\n" });
        for (const ReferenceBiblio &reference : choisi.references)
            for (PrintedPassage &passage :
                imprimeReference(reference, presentation.modeles ? &modeles : nullptr, regles))
                impression.push_back(std::move(passage));
    }
    return impression;
}

QString texteImpressionBiblio(const std::vector<ThemeChoisi> &themes, bool unTheme,
    const PresentationReferences &presentation, const ModelesReference &modeles)
{
    const Redacteur redacteur(Cible::Texte, presentation, modeles);
    QString out;
    for (const ThemeChoisi &choisi : themes) {
        out += (unTheme ? " \n" : " \n \n \n") + titre(choisi) + "\n \n \n";
        redacteur.writeAll(out, choisi.references);
    }
    return out;
}

QString foundTermesText(const std::vector<ReferenceBiblio> &references)
{
    QString out;
    for (const ReferenceBiblio &reference : references)
        out += sWrapText(AfficheReferenceDansTexte(reference), 75) + "\n\n";
    return out;
}
