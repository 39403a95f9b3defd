#pragma once

#include <QToolBar>

namespace tarnel
{

// A toolbar is the parent of its buttons' actions, each named by its key: two keys stand in both.
class Toolbar : public QToolBar
{
protected:
    Toolbar(const QString &name, QWidget *parent);

    QAction *addButton(const QString &key, const QString &icon, const QString &tip);
    QAction *addSwitch(const QString &key, const QString &icon, const QString &tip); // stays pressed
};

struct ToolbarGeneral : Toolbar {
    explicit ToolbarGeneral(QWidget *parent);

    QAction *nouvelle, *ouvrir, *imprimer, *annuler, *couper, *copier, *coller, *chercher, *aide;
};

struct ToolbarDocument : Toolbar {
    explicit ToolbarDocument(QWidget *parent);

    QAction *trierAZ, *gras, *italique, *souligner, *barrer, *droite, *centrer, *gauche, *police, *tabulation;
    QAction *renommer_liste, *effacer_liste, *nouvelle, *ajouter, *modifier, *effacer;
    QAction *ouvrir, *capture, *films, *camera;
};

} // namespace tarnel
