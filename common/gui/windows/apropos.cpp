#include "common/gui/windows/apropos.h"

#include "common/gui/application/guihost.h"
#include "common/gui/widgets/pictures.h"
#include "ui_apropos.h"

#include <QDialog>

void showAboutBox(const QString &icon, const QString &subtitle, const QString &summary)
{
    const Host &host = Host::current();
    QDialog dialog(dialogParent());
    Ui::APropos ui;
    ui.setupUi(&dialog);
    dialog.setWindowTitle("A propos de " + host.programTitle());
    setPicture(ui.ImageAppli, icon, { 96, 96 });
    ui.Titre->setText(host.programTitle());
    ui.Version->setText("v" + host.programVersion());
    ui.SousTitre->setText(subtitle);
    ui.Resume->setText(summary);
    ui.Notice->setText(legalNotice(host.programTitle()));
    dialog.exec();
}

QString legalNotice(const QString &programTitle)
{
    return "© Les auteurs de " + programTitle;
}
