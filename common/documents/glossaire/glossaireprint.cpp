#include "common/documents/glossaire/glossaireprint.h"

#include "common/core/text.h"
#include "common/documents/lookup.h"

namespace
{

constexpr int largeur = 75;

} // namespace

QString refusImpressionGlossaire(const std::vector<SujetChoisi> &sujets, bool unSujet)
{
    return unSujet && sansTerme(sujets) ? "Vous devez sélectionner le ou les terme(s) à imprimer."
                                        : QString();
}

QString texteGlossaire(const std::vector<SujetChoisi> &sujets)
{
    QString text;
    for (const SujetChoisi &choisi : sujets)
        for (const TermeGlossaire &terme : choisi.termes)
            text += terme.mot + '\n' + terme.definition.text() + "\n \n";
    return text;
}

Impression imprimeGlossaire(const std::vector<SujetChoisi> &sujets)
{
    Impression pages;
    for (const SujetChoisi &choisi : sujets) {
        pages.push_back({ '\n' + choisi.sujet + "\n\n", true, true });
        for (const TermeGlossaire &terme : choisi.termes) {
            pages.push_back({ terme.mot + " : \n", true });
            pages.push_back({ ' ' + sWrapText(terme.definition.text(), largeur) + "\n\n" });
        }
    }
    return pages;
}

QString texteImpressionResultats(const std::vector<TermeGlossaire> &termes)
{
    QString text;
    for (const TermeGlossaire &terme : termes)
        text += sWrapText(AfficheTermeDansTexte(terme), largeur) + "\n\n";
    return text;
}
