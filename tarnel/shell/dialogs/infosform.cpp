#include "tarnel/shell/dialogs/infosform.h"

#include "common/gui/application/guihost.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/pictures.h"
#include "common/gui/windows/apropos.h"
#include "ui_infosform.h"

#include <QDialog>

namespace tarnel
{

void AideGenerale()
{
    QDialog window(dialogParent());
    Ui::InfosForm ui;
    ui.setupUi(&window);
    const std::pair<QLabel *, const char *> pictures[] = { { ui.Image4, "tarnel" }, { ui.Image2, "memo" },
        { ui.Image1, "bibliography" }, { ui.Image3, "glossary" } };
    for (const auto &[label, name] : pictures)
        setPicture(label, name);
    setHelpTopic(&window, "Introduction");
    QObject::connect(ui.CommandAide, &QPushButton::clicked, &window, [] { AfficheAide("Sommaire"); });
    window.exec();
}

void AideAPropos()
{
    showAboutBox("tarnel", "Version pour Linux", "Textes, bibliographies, glossaires et médias");
}

} // namespace tarnel
