#include "common/core/desktop/installation.h"
#include "common/core/files.h"

#include <QCoreApplication>
#include <QDir>
#include <QTemporaryDir>
#include <QTest>

class TestInstallation : public QObject
{
    Q_OBJECT

private slots:
    void aProgramIsMadeKnownOnce()
    {
        QTemporaryDir folder;
        qputenv("XDG_DATA_HOME", folder.filePath("home").toUtf8());
        qputenv("XDG_DATA_DIRS", folder.filePath("system").toUtf8());
        qputenv("XDG_CONFIG_HOME", folder.filePath("config").toUtf8());
        qputenv("XDG_CONFIG_DIRS", folder.filePath("none").toUtf8());
        qputenv("PATH", ""); // not the real desktop's tools
        QVERIFY(!registerDocumentTypes("essai", folder.path(), "application/x-essai"));

        QVERIFY(writeFile(folder.filePath("essai.xml"), "<mime-info/>"));
        QVERIFY(writeFile(folder.filePath("essai.svg"), "<svg/>"));
        QVERIFY(writeFile(folder.filePath("essai.desktop"),
            "[Desktop Entry]\nType=Application\nName=Essai\nExec=essai %f\nMimeType=application/x-essai;\n"));
        QVERIFY(registerDocumentTypes("essai", folder.path(), "application/x-essai"));
        const QString entry = folder.filePath("home/applications/essai.desktop");
        QCOMPARE(*readFile(entry),
            "[Desktop Entry]\nType=Application\nName=Essai\nExec=\""
                + QCoreApplication::applicationFilePath().toUtf8()
                + "\" %f\nMimeType=application/x-essai;\n");
        QVERIFY(FileExists(folder.filePath("home/mime/packages/essai.xml")));
        QVERIFY(FileExists(folder.filePath("home/icons/hicolor/scalable/apps/essai.svg")));

        // What the user has made of it since stays.
        const QByteArray changed = readFile(entry)->replace("Name=Essai", "Name=Mes notes");
        QVERIFY(writeFile(entry, changed));
        QVERIFY(registerDocumentTypes("essai", folder.path(), "application/x-essai"));
        QCOMPARE(*readFile(entry), changed);
    }
};

QTEST_GUILESS_MAIN(TestInstallation)
#include "tst_installation.moc"
