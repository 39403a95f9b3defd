#include "velmo/windows/helpcommands.h"

#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/pictures.h"
#include "common/gui/windowparts/modeless.h"
#include "common/gui/windows/apropos.h"
#include "ui_aideform.h"

#include <QCoreApplication>
#include <QDialog>
#include <QPointer>

namespace velmo
{

void AfficheAPropos()
{
    showAboutBox("velmo", "pour Linux", "Notes, références bibliographiques et glossaires");
}

void showGeneralHelp()
{
    static QPointer<QDialog> window;
    if (!window) {
        window = new QDialog(nullptr, Qt::Window);
        window->setAttribute(Qt::WA_DeleteOnClose);
        QObject::connect(qApp, &QCoreApplication::aboutToQuit, window, &QObject::deleteLater);
        Ui::AideForm ui;
        ui.setupUi(window);
        const std::pair<QLabel *, const char *> pictures[] = { { ui.Image4, "velmo" }, { ui.Image2, "memo" },
            { ui.Image1, "bibliography" }, { ui.Image3, "glossary" } };
        for (const auto &[label, name] : pictures)
            setPicture(label, name);
        setHelpTopic(window, "Introduction");
        QObject::connect(ui.CommandAide, &QPushButton::clicked, window, [] { AfficheAide("Sommaire"); });
    }
    showModeless(window);
}

} // namespace velmo
