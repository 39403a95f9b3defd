#include "common/core/files.h"
#include "tests/support/testhost.h"
#include "velmo/windows/mainform.h"

#include <QAction>
#include <QDir>
#include <QMenu>
#include <QTest>

using namespace velmo;

// The menu Option on a desktop with a browser and nothing else.
class TestTools : public QObject
{
    Q_OBJECT

private slots:
    void theDesktopsProgramsStandInTheMenu()
    {
        TestHost host;
        const auto write = [&](const QString &name, const QString &text) {
            const QString path = host.folder.filePath(name);
            QDir().mkpath(QFileInfo(path).absolutePath());
            QVERIFY(writeFile(path, text.toUtf8()));
            QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        };
        write("browser", "#!/bin/sh\necho \"page:$1\" >> '" + host.folder.filePath("started") + "'\n");
        write("data/applications/browser.desktop",
            "[Desktop Entry]\nType=Application\nName=Navigateur\nExec=" + host.folder.filePath("browser")
                + " %f\n");
        write("data/applications/mimeinfo.cache", "[MIME Cache]\ntext/html=browser.desktop;\n");
        write("page.htm", "<P>Texte");
        for (const char *name : { "XDG_DATA_DIRS", "XDG_CONFIG_HOME", "XDG_CONFIG_DIRS" })
            qputenv(name, host.folder.filePath("none").toUtf8());
        qputenv("XDG_DATA_HOME", host.folder.filePath("data").toUtf8());

        Session session(host.settings());
        MainForm window(session);
        emit window.findChild<QMenu *>("MenuOption")->aboutToShow();
        QVERIFY(!window.findChild<QAction *>("MenuOptionWord")->isVisible());
        auto *viewer = window.findChild<QAction *>("MenuOptionHTML");
        QVERIFY(viewer->isVisible());

        const auto started = [&] {
            const auto lines = readFile(host.folder.filePath("started"));
            return lines ? QString::fromUtf8(*lines) : QString();
        };
        session.lastHtmlExport = host.folder.filePath("page.htm");
        viewer->trigger();
        const QString first = "page:" + session.lastHtmlExport + "\n";
        QTRY_COMPARE(started(), first);
        session.lastHtmlExport = host.folder.filePath("removed.htm");
        viewer->trigger();
        QTRY_COMPARE(started(), first + "page:\n");
        QVERIFY(host.errors.isEmpty());
    }
};

QTEST_MAIN(TestTools)
#include "tst_tools.moc"
