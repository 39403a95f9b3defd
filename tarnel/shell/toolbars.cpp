#include "tarnel/shell/toolbars.h"

#include "common/gui/widgets/doubleclick.h"

#include <QAction>

namespace tarnel
{

Toolbar::Toolbar(const QString &name, QWidget *parent)
    : QToolBar(parent)
{
    setObjectName(name);
    setMovable(false);
    setIconSize({ 20, 20 });
}

QAction *Toolbar::addButton(const QString &key, const QString &icon, const QString &tip)
{
    QAction *action = addAction(QIcon(":/icons/" + icon + ".svg"), tip);
    action->setObjectName(key);
    action->setToolTip(tip);
    return action;
}

QAction *Toolbar::addSwitch(const QString &key, const QString &icon, const QString &tip)
{
    QAction *action = addButton(key, icon, tip);
    action->setCheckable(true);
    return action;
}

ToolbarGeneral::ToolbarGeneral(QWidget *parent)
    : Toolbar("ToolbarGeneral", parent)
{
    nouvelle = addButton("nouvelle", "new", "Nouvelle base");
    ouvrir = addButton("ouvrir", "open", "Ouvrir une base");
    addSeparator();
    imprimer = addButton("imprimer", "print", "Imprimer informations");
    addSeparator();
    annuler = addButton("annuler", "undo", "Annuler");
    couper = addButton("couper", "cut", "Couper");
    copier = addButton("copier", "copy", "Copier");
    coller = addButton("coller", "paste", "Coller");
    addSeparator();
    chercher = addButton("chercher", "search", "Rechercher un chaîne de caractères");
    addSeparator();
    aide = addButton("aide", "help", "Aide générale");
}

ToolbarDocument::ToolbarDocument(QWidget *parent)
    : Toolbar("ToolbarDocument", parent)
{
    trierAZ = addButton("trierAZ", "sort", "Trier les premiers descendants d'un Node");
    addSeparator();
    gras = addSwitch("gras", "bold", "Gras");
    italique = addSwitch("italique", "italic", "Italique");
    souligner = addSwitch("souligner", "underline", "Souligné");
    barrer = addSwitch("barrer", "strike", "Barré");
    addSeparator();
    droite = addSwitch("droite", "align-right", "Aligner le texte à droite");
    centrer = addSwitch("centrer", "align-centre", "Centrer le texte");
    gauche = addSwitch("gauche", "align-left", "Aligner le texte à gauche");
    addSeparator();
    police = addButton("police", "font", "Police");
    tabulation = addButton("tabulation", "tab-stop", "Tabulations");
    addSeparator();
    renommer_liste = addButton("renommer_liste", "theme-rename", "Renommer liste");
    effacer_liste = addButton("effacer_liste", "theme-delete", "Supprimer liste");
    addSeparator();
    nouvelle = addButton("nouvelle", "fields-clear", "Initialiser champs de saisie");
    ajouter = addButton("ajouter", "element-add", "Ajouter (élément)");
    takeDoubleClickAsOne(widgetForAction(ajouter));
    modifier = addButton("modifier", "element-modify", "Modifier (élément)");
    effacer = addButton("effacer", "element-delete", "Effacer (élément)");
    addSeparator();
    ouvrir = addButton("ouvrir", "file-run", "Ouvrir ou exécuter un fichier");
    addSeparator();
    capture = addButton("capture", "capture", "Capturer le temps courant du film");
    films = addButton("films", "film-list", "Liste des films accessibles");
    camera = addButton("camera", "camera", "Jouer un film ou un écouter son");
}

} // namespace tarnel
