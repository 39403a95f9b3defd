#include "common/documents/bibliography/referenceprint.h"

#include "common/core/text.h"
#include "common/documents/lookup.h"

QString biblioPrintRefusal(const std::vector<ThemeSelection> &themes, bool isOneTheme)
{
    return isOneTheme && hasNoReference(themes)
        ? "Vous devez sélectionner la ou les Bibliographie(s) à imprimer."
        : QString();
}

Impression biblioPassages(const std::vector<ThemeSelection> &themes, bool isOneTheme,
    const ReferenceLayout &presentation, const ModelesReference &modeles)
{
    RenderRules rules;
    rules.description = presentation.description;
    Impression impression;
    for (const ThemeSelection &selection : themes) {
        impression.push_back({ .text = (isOneTheme ? "\n" : "\n\n\n") + selection.theme.toUpper() + "\n",
            .bold = true,
            .underlined = true,
            .newPage = true });
        impression.push_back({ "\n\n" });
        for (const ReferenceBiblio &reference : selection.references)
            for (PrintedPassage &passage :
                referencePassages(reference, presentation.modeles ? &modeles : nullptr, rules))
                impression.push_back(std::move(passage));
    }
    return impression;
}

QString printedBiblio(const std::vector<ThemeSelection> &themes, bool isOneTheme,
    const ReferenceLayout &presentation, const ModelesReference &modeles)
{
    const RenderRules rules{ .description = presentation.description };
    QString out;
    for (const ThemeSelection &selection : themes) {
        out += (isOneTheme ? " \n" : " \n \n \n") + selection.theme.toUpper() + "\n \n \n";
        for (const ReferenceBiblio &reference : selection.references)
            out += presentation.modeles ? renderReference(reference, modeles, {}, RenderTarget::Text, rules)
                                        : renderFixedLayout(reference, RenderTarget::Text, rules);
    }
    return out;
}

QString printedReferences(const std::vector<ReferenceBiblio> &references, const RenderStyle &style)
{
    QString out;
    for (const ReferenceBiblio &reference : references)
        out += sWrapText(AfficheReferenceDansTexte(reference, style.extendedFields), wrappedLineWidth, {},
                   paperTabColumns)
            + "\n\n";
    return out;
}
