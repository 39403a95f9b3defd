#include "tarnel/docwindow/tree/treecommands.h"

#include "common/core/host.h"
#include "common/gui/dialogs/dialogs.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/core/tree/treeclipboard.h"
#include "tarnel/docwindow/editionform.h"
#include "tarnel/docwindow/text/uniteditor.h"

namespace tarnel
{

namespace
{

Niveau currentNode(EditionForm &window)
{
    return window.document().tree().node(window.document().currentNode());
}

size_t childCount(EditionForm &window)
{
    return window.document().tree().childrenOf(window.document().currentNode()).size();
}

QString namePrompt(NodeKind kind, bool isFirstRoot)
{
    const QString prompt = kind == NodeKind::Feuille ? "Saisissez le nom de la nouvelle Feuille"
                                                     : "Saisissez le nom du nouveau Noeud";
    return isFirstRoot ? prompt + " en Racine" : prompt;
}

void deleteCurrentNode(EditionForm &window, const QString &what)
{
    const Niveau node = currentNode(window);
    if (!confirmed("Confirmez-vous la suppression " + what + " <" + node.titre + "> ?", Answer::No))
        return;
    const BusyScope busy;
    succeeded(window.document().tree().removeBranch(node.id), deletionFailure(node));
}

} // namespace

bool bNodeSelectionne(EditionForm &window)
{
    if (window.document().currentNode() != noNode)
        return true;
    InfoMessage(window.document().tree().isEmpty()
            ? "Vous devez ajouter un élément à l'arborescence pour effectuer cette opération"
            : "Vous devez sélectionnez un élément de l'arborescence pour préciser le point d'ajout d'un "
              "nouveau élément");
    return false;
}

void AjouteNiveau(EditionForm &window, NodeKind kind, Place place)
{
    DocumentSession &document = window.document();
    TreeModel &tree = document.tree();
    const bool isFirstRoot = tree.isEmpty();
    if (!isFirstRoot && !bNodeSelectionne(window))
        return;
    const QString titre = GetDialogSaisie(namePrompt(kind, isFirstRoot)).value_or(QString());
    if (titre.isEmpty())
        return;
    const BusyScope busy(
        QString("Enregistrement du nouveau Node : ") + (kind == NodeKind::Feuille ? "Feuille" : "Noeud"));
    const auto added
        = tree.add({ titre, kind }, isFirstRoot ? Place::LastChild : place, document.currentNode());
    if (!succeeded(added))
        return;
    window.treeView().scrollTo(tree.indexOf(*added));
    window.editor().setResting(true); // what is typed next is not for the node that was there
}

void ConvertitNiveau(EditionForm &window)
{
    if (!bNodeSelectionne(window))
        return;
    const Niveau node = currentNode(window);
    const bool isFeuille = node.kind == NodeKind::Feuille;
    const QString question = isFeuille
        ? "Confirmez-vous la convertion de la Feuille <" + node.titre + "> en Noeud ?"
        : "Confirmez-vous la convertion du Neud <" + node.titre + "> en Feuille ?";
    if (confirmed(question))
        succeeded(window.document().tree().setKind(node.id, isFeuille ? NodeKind::Noeud : NodeKind::Feuille));
}

void VerifieArborescence(EditionForm &window)
{
    const BusyScope busy("Vérification des Noeuds et Feuilles...");
    TreeModel &tree = window.document().tree();
    const std::vector<Niveau> before = tree.branch();
    if (const Outcome verified = tree.verify(); !verified)
        return ErrorReport("Anomalie lors de la vérification des Nodes", verified.reason());
    for (const Niveau &node : before) {
        if (node.kind == NodeKind::Feuille && tree.node(node.id).kind == NodeKind::Noeud)
            window.treeView().expand(tree.indexOf(node.id));
    }
}

void SupprimeNodeTerminal(EditionForm &window)
{
    if (!bNodeSelectionne(window))
        return;
    if (childCount(window) > 0) {
        return InfoMessage(
            "Vous ne pouvez pas supprimer un Node possèdant des descendants,\nutilisez une autre commande.");
    }
    deleteCurrentNode(window, "de l'élément");
}

void SupprimeSousArborescence(EditionForm &window)
{
    if (!bNodeSelectionne(window))
        return;
    if (childCount(window) == 0) {
        return InfoMessage("Vous ne pouvez pas supprimer un Node ne possèdant pas de descendants,\n"
                           "utilisez une autre commande.");
    }
    deleteCurrentNode(window, "de l'arborescence");
}

void sortChildren(EditionForm &window)
{
    if (!bNodeSelectionne(window))
        return;
    if (currentNode(window).kind == NodeKind::Feuille)
        return InfoMessage("Cette fonctionalité ne s'applique qu'aux nodes de type Noeud");
    if (childCount(window) == 0)
        return InfoMessage("Tri inutile, ce Noeud ne possède aucun descendant");
    if (childCount(window) == 1)
        return InfoMessage("Tri inutile, ce Noeud ne possède qu'un seul descendant de premier niveau");
    if (confirmed(
            "Souaitez-vous vraiment trier par ordre croissant les descendants de premier niveau du Noeud "
            "sélectionné ?",
            Answer::No))
        succeeded(window.document().tree().sortChildren(window.document().currentNode()));
}

} // namespace tarnel
