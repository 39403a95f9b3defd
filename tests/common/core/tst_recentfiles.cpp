#include "common/core/recentfiles.h"
#include "common/core/settings.h"

#include <QTemporaryDir>
#include <QtTest>

class TestRecentFiles : public QObject
{
    Q_OBJECT

private slots:
    void putsTheNewestFirst()
    {
        RecentFiles files;
        for (const char *path : { "/a", "/b", "/c", "/b", " /b ", "" })
            files.add(path);
        QCOMPARE(files.paths(), QStringList({ "/b", "/c", "/a" }));
        files.remove("/c");
        QCOMPARE(files.paths(), QStringList({ "/b", "/a" }));
        for (int i = 0; i < 11; ++i)
            files.add(QString::number(i));
        QCOMPARE(files.paths().size(), 10);
        QCOMPARE(files.paths().last(), QString("1"));
    }

    void storesOneListForEachKind()
    {
        QTemporaryDir folder;
        IniFile settings(folder.filePath("x.ini"));
        RecentFiles files;
        for (const char *path : { "/a", "/b = c", "/d" })
            files.add(path);
        files.store(settings, "MemoFile");
        QVERIFY(settings.save());
        QCOMPARE(settings.sGetIniString("MemoFile", "fichier1"), QString("/d"));
        settings.PutIniString("MemoFile", "fichier2", ""); // a missing entry is no entry
        RecentFiles read;
        read.load(settings, "MemoFile");
        QCOMPARE(read.paths(), QStringList({ "/d", "/a" }));
        read.load(settings, "BiblioFile");
        QVERIFY(read.paths().isEmpty());
    }

    void fixedSlotsHaveNoCount()
    {
        QTemporaryDir folder;
        IniFile settings(folder.filePath("x.ini"));
        RecentFiles files = RecentFiles::withSlots(5);
        for (const char *path : { "/a", "/b", "/c", "/d", "/e", "/f" })
            files.add(path);
        files.store(settings, "Options");
        files.remove("/d");
        files.store(settings, "Options");
        QVERIFY(settings.save());
        QCOMPARE(settings.sGetIniString("Options", "nb_fichier"), QString());
        RecentFiles read = RecentFiles::withSlots(5);
        read.load(settings, "Options");
        QCOMPARE(read.paths(), QStringList({ "/f", "/e", "/c", "/b" }));
    }
};

QTEST_GUILESS_MAIN(TestRecentFiles)
#include "tst_recentfiles.moc"
