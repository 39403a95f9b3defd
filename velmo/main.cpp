#include "common/core/installation.h"
#include "common/core/settings.h"
#include "common/gui/application.h"
#include "common/gui/guihost.h"
#include "velmo/core/session.h"
#include "velmo/windows/mainform.h"

#include <QFileInfo>
#include <QIcon>
#include <QTimer>

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    application.setApplicationName("velmo");
    application.setDesktopFileName("velmo");
    application.setWindowIcon(QIcon(":/icons/velmo.svg"));
    // A path counts from the folder that the program was called from.
    const QString file = argc > 1 ? QFileInfo(application.arguments().at(1)).absoluteFilePath() : QString();

    IniFile settings(settingsPath("Velmo.ini"));
    GuiHost host("Velmo", PROGRAM_VERSION, settings, sharedFolder("velmo/help"));
    registerDocumentTypes("velmo", ":/desktop", "application/x-velmo-memo");

    velmo::Session session(settings);
    velmo::MainForm window(session);
    window.show();
    QTimer::singleShot(0, &window, [&] { session.openAtStart(file); });
    return application.exec();
}
