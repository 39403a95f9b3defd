#include "common/core/desktop/installation.h"
#include "common/core/settings.h"
#include "common/gui/application/application.h"
#include "common/gui/application/guihost.h"
#include "tarnel/shell/basecommands.h"
#include "tarnel/shell/dialogs/presentationform.h"
#include "tarnel/shell/mainform.h"

#include <QFileInfo>
#include <QIcon>
#include <QTimer>

namespace
{

int run(Application &application)
{
    // A path counts from the folder that the program was called from.
    const QString argument = application.arguments().value(1).trimmed();
    const QString file = argument.isEmpty() ? QString() : QFileInfo(argument).absoluteFilePath();

    tarnel::PresentationForm splash;
    splash.say("initialisations...");
    IniFile settings(settingsPath("Tarnel.ini"));
    GuiHost host("Tarnel", PROGRAM_VERSION, settings, sharedFolder("tarnel/help"));
    if (const Outcome known = registerDocumentTypes("tarnel", ":/desktop", "application/x-tarnel-base");
        !known)
        qWarning("The desktop does not learn of the bases: %s", qPrintable(known.reason()));

    splash.say("Lecture fichier des options...");
    tarnel::Session session(settings);
    splash.say("Création des élements d'interface...");
    tarnel::MainForm window(session);
    application.setSessionEndHandler([&](bool mayAsk) { return window.prepareSessionEnd(mayAsk); });
    application.setTerminationHandler([&] { window.prepareSessionEnd(false); });
    window.show();
    splash.say("Initialisations fenêtre principale...");
    QTimer::singleShot(0, &window, [&] {
        const bool opensLast = session.options().openLastBase && !session.recentBases().isEmpty();
        if (!file.isEmpty() || opensLast)
            splash.say("Chargement de " + (file.isEmpty() ? "la dernière base ouverte" : file) + "...");
        tarnel::openBaseAtStart(window.workspace(), file);
        splash.close();
    });
    const int status = application.exec();
    // It is still open when the system has ended the program.
    if (const Outcome closed = session.IsBaseOpen() ? session.closeBase() : Outcome::done(); !closed)
        qWarning("%s", qPrintable(closed.reason()));
    return status;
}

} // namespace

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    application.setApplicationName("tarnel");
    application.setDesktopFileName("tarnel");
    application.setWindowIcon(QIcon(":/icons/tarnel.svg"));
    return run(application);
}
