#include "common/documents/memo/memoprint.h"

#include "common/core/text.h"

namespace
{

// The item on a line of its own, and each item below it three blanks deeper than its parent.
QString outline(const MemoNode &noeud, const QString &branch)
{
    QString text = "___" + noeud.item().nom + '\n';
    struct Place {
        const MemoNode *parent;
        int row;
    };
    std::vector<Place> below{ { &noeud, 0 } };
    while (!below.empty()) {
        Place &place = below.back();
        if (place.row == place.parent->childCount()) {
            below.pop_back();
            continue;
        }
        const MemoNode *child = place.parent->child(place.row++);
        text += QString(3 * qsizetype(below.size()), ' ') + branch + child->item().nom + '\n';
        below.push_back({ child, 0 });
    }
    return text;
}

Impression heading(const QString &title, const MemoNode &node)
{
    return { { title, true, true }, { " : " + node.fullPath() + "\n\n", true } };
}

} // namespace

QString sheetAsText(const MemoNode &feuille)
{
    const MemoItem &item = feuille.item();
    QString text = "FEUILLE : " + feuille.fullPath() + "\n \n";
    if (!item.auteur.isEmpty())
        text += "AUTEUR : \n    " + item.auteur + "\n \n";
    if (!item.reference.isEmpty())
        text += "REFERENCE : \n    " + item.reference + "\n \n";
    if (!item.texte.isEmpty())
        text += "CONTENU : \n" + item.texte.text() + '\n';
    return text;
}

Impression printedSheet(const MemoNode &feuille)
{
    const MemoItem &item = feuille.item();
    Impression pages = heading("IMPRESSION DE LA FEUILLE", feuille);
    const auto add = [&pages](const QString &label, const QString &text) {
        pages.push_back({ label + " : \n", true });
        pages.push_back({ text + '\n' });
    };
    if (!item.auteur.isEmpty())
        add("AUTEUR", "    " + item.auteur + '\n');
    if (!item.reference.isEmpty())
        add("REFERENCE", "    " + item.reference + '\n');
    if (!item.texte.isEmpty())
        add("CONTENU", sWrapText(item.texte.text(), 75, {}, paperTabColumns));
    return pages;
}

Impression printedSheetView(const MemoItem &feuille)
{
    Impression pages;
    const auto add = [&pages](const QString &heading, const QString &text) {
        pages.push_back({ heading + '\n', true });
        pages.push_back({ text + "\n\n" });
    };
    if (!feuille.auteur.isEmpty())
        add("Auteur(s), Thème(s), Renseignement(s) :", '\t' + feuille.auteur);
    if (!feuille.reference.isEmpty())
        add("Référence(s) Bibliographique(s) :", '\t' + feuille.reference);
    if (!feuille.texte.isEmpty())
        add("Contenu de la Feuille :", sWrapText(feuille.texte.text(), 75, {}, paperTabColumns));
    return pages;
}

QString branchAsText(const MemoNode &noeud)
{
    return "SORTIE DE LA BRANCHE :  " + noeud.fullPath() + "\n \n" + outline(noeud, "|___");
}

Impression printedBranch(const MemoNode &noeud)
{
    Impression pages = heading("IMPRESSION DE LA BRANCHE", noeud);
    pages.push_back({ outline(noeud, "|__ ") });
    return pages;
}
