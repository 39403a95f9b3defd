#include "common/core/desktop/volumes.h"
#include "common/core/files.h"
#include "tests/support/corehost.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

class TestVolumes : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;

private slots:
    void types()
    {
        QCOMPARE(driveTypeOf("ext4", "/dev/nothing"), DriveType::Fixed);
        QCOMPARE(driveTypeOf("udf", "/dev/sr0"), DriveType::CdRom);
        QCOMPARE(driveTypeOf("cifs", "//serveur/photos"), DriveType::Remote);
        QCOMPARE(driveTypeOf("tmpfs", "tmpfs"), DriveType::RamDisk);
        QVERIFY(iGetDriveType(m_folder.path()) != DriveType::NoRoot);
        QCOMPARE(iGetDriveType(m_folder.filePath("absent")), DriveType::NoRoot);
        QCOMPARE(mountedVolumes().value(0).root, "/");
    }

    void createsFolders()
    {
        CoreHost host;
        QVERIFY(bCreateMessagesFolder(m_folder.filePath("Mes Bases/Été")));
        QVERIFY(QDir(m_folder.filePath("Mes Bases/Été")).exists());
        QVERIFY(bCreateMessagesFolder(m_folder.filePath("Mes Bases")));
        QCOMPARE(host.shown, QStringList());

        QVERIFY(writeFile(m_folder.filePath("fichier"), "x"));
        QVERIFY(!bCreateMessagesFolder(m_folder.filePath("fichier/dedans")));
        QCOMPARE(host.shown.size(), 1);
        QVERIFY(host.shown[0].startsWith("Création impossible du répertoire : " + m_folder.path()));
    }
};

QTEST_GUILESS_MAIN(TestVolumes)
#include "tst_volumes.moc"
