#include "common/documents/glossary/glossaireprint.h"

#include "common/core/text.h"
#include "common/documents/lookup.h"

namespace
{

constexpr int printedWidth = 75;

} // namespace

QString glossairePrintRefusal(const std::vector<ChosenSujet> &sujets, bool oneSujet)
{
    return oneSujet && hasNoTerme(sujets) ? "Vous devez sélectionner le ou les terme(s) à imprimer."
                                          : QString();
}

QString glossaireText(const std::vector<ChosenSujet> &sujets)
{
    QString text;
    for (const ChosenSujet &chosen : sujets)
        for (const TermeGlossaire &terme : chosen.termes)
            text += terme.mot + '\n' + terme.definition.text() + "\n \n";
    return text;
}

Impression glossaireImpression(const std::vector<ChosenSujet> &sujets)
{
    Impression pages;
    for (const ChosenSujet &chosen : sujets) {
        pages.push_back({ '\n' + chosen.sujet + "\n\n", true, true });
        for (const TermeGlossaire &terme : chosen.termes) {
            pages.push_back({ terme.mot + " : \n", true });
            pages.push_back(
                { ' ' + sWrapText(terme.definition.text(), printedWidth, {}, paperTabColumns) + "\n\n" });
        }
    }
    return pages;
}

QString foundTermesText(const std::vector<TermeGlossaire> &termes)
{
    QString text;
    for (const TermeGlossaire &terme : termes)
        text += sWrapText(AfficheTermeDansTexte(terme), printedWidth, {}, paperTabColumns) + "\n\n";
    return text;
}
