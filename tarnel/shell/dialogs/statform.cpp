#include "tarnel/shell/dialogs/statform.h"

#include "common/gui/application/guihost.h"
#include "common/gui/help/helpwindow.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/docwindow/workspace.h"
#include "ui_statform.h"

#include <QDialog>

namespace tarnel
{

namespace
{

void showCounts(const Statistics &counts)
{
    QDialog window(dialogParent());
    Ui::StatForm ui;
    ui.setupUi(&window);
    setHelpTopic(&window, "Bases");
    const std::pair<QLabel *, int> labels[] = {
        { ui.LabelNbre_0, counts.documents },
        { ui.LabelNbre_1, counts.termes },
        { ui.LabelNbre_2, counts.referencesFichiers },
        { ui.LabelNbre_3, counts.arborescences },
        { ui.LabelNbre_4, counts.niveaux },
        { ui.LabelNbre_5, counts.unitesTextuelles },
        { ui.LabelNbre_6, counts.sons },
        { ui.LabelNbre_7, counts.images },
        { ui.LabelNbre_8, counts.references },
        { ui.LabelNbre_9, counts.films },
        { ui.LabelNbre_10, counts.fichiers },
        { ui.LabelNbre_11, counts.styles },
        { ui.LabelNbre_12, counts.feuilles },
        { ui.LabelNbre_13, counts.noeuds },
    };
    for (const auto &[label, count] : labels)
        label->setNum(count);
    window.exec();
}

} // namespace

void AfficheStatistiques(Workspace &workspace)
{
    Base &base = workspace.session().base();
    if (!base.isOpen()) {
        InfoMessage("Aucune Base n'est ouverte, affichage des statistiques impossible.");
        return;
    }
    // A text that was just typed counts too.
    if (!workspace.saveTextUnits())
        return;
    const Result<Statistics> counts
        = whileWaiting("Calcul des informations à afficher...", [&] { return base.statistics(); });
    if (succeeded(counts))
        showCounts(*counts);
}

} // namespace tarnel
