#include "common/core/desktop/installation.h"
#include "common/core/files.h"
#include "common/core/settings.h"
#include "common/gui/application/application.h"
#include "common/gui/application/guihost.h"
#include "velmo/core/session.h"
#include "velmo/windows/mainform.h"
#include "velmo/windows/presentationform.h"

#include <QFileInfo>
#include <QIcon>
#include <QTimer>

namespace
{

int run(Application &application)
{
    // A path counts from the folder that the program was called from.
    const QString argument = application.arguments().value(1);
    const QString file = argument.isEmpty() ? QString() : QFileInfo(argument).absoluteFilePath();

    velmo::PresentationForm splash;
    splash.AfficheMsgPresentation("Initialisation du programme...");
    IniFile settings(settingsPath("Velmo.ini"));
    GuiHost host("Velmo", PROGRAM_VERSION, settings, sharedFolder("velmo/help"));
    host.setStatusPanel(splash.messagePanel()); // until the main window has its own
    const QString failed = "Anomalie lors du chargement de l'application ?";
    try {
        splash.AfficheMsgPresentation("Chargement des préférences et lecture du fichier INI...");
        velmo::Session session(settings);
        splash.AfficheMsgPresentation("Chargement de la fenêtre principale...");
        velmo::MainForm window(session);
        window.show();
        splash.close();
        application.setSessionEndHandler([&window](bool mayAsk) { return window.endSession(mayAsk); });
        QTimer::singleShot(0, &window, [&] {
            // Settings that are there but cannot be read would be missed without a word.
            if (settings.exists())
                if (const auto read = readFile(settings.path()); !read)
                    ErrorReport(failed, settings.path() + "\n" + read.reason());
            session.openAtStart(file);
        });
        application.setTerminationHandler([&session] { session.saveUnattended(); });
        return application.exec();
    } catch (const std::exception &failure) {
        splash.close();
        ErrorReport(failed, QString::fromLocal8Bit(failure.what()));
    }
    return 1;
}

} // namespace

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    application.setApplicationName("velmo");
    application.setDesktopFileName("velmo");
    application.setWindowIcon(QIcon(":/icons/velmo.svg"));
    return run(application);
}
