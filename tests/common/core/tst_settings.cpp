#include "common/core/files.h"
#include "common/core/settings.h"

#include <QTemporaryDir>
#include <QTest>
#include <unistd.h>

class TestSettings : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;
    QString written(const QByteArray &bytes)
    {
        const QString path = m_folder.filePath("Velmo.ini");
        [&] { QVERIFY(writeFile(path, bytes)); }();
        return path;
    }

private slots:
    void valuesAreReadLeniently()
    {
        IniFile ini(
            written("; a note\r\nkey=before\r\n[Options]\r\n save = -1 \r\nempty=\r\nbad=peut-\xEAtre\r\n"
                    "n=12\r\nn=13\r\nlong="
                + QByteArray(5000, 'x') + "\r\n[options]\r\nlate=1\r\n"));
        QCOMPARE(ini.bGetIniBoolean("OPTIONS", "Save", false), true);
        QCOMPARE(ini.sGetIniString("Options", "empty", "default"), QString("default"));
        QCOMPARE(ini.bGetIniBoolean("Options", "bad", true), true);
        QCOMPARE(ini.iGetIniInt("Options", "bad", 7), 7);
        QCOMPARE(ini.iGetIniInt("Options", "n", 0), 12);
        QCOMPARE(ini.sGetIniString("Options", "long").size(), 5000);
        QCOMPARE(ini.iGetIniInt("Options", "late", 0), 1);
        QCOMPARE(ini.sGetIniString("Options", "key", "none"), QString("none"));
    }

    void savingTouchesNothingElse()
    {
        const QByteArray before = "; note\r\n\r\n[a]\r\n  x =  1\r\nREM y\r\n\r\n[b]\nz=\xE9";
        const QString path = written(before);
        {
            IniFile ini(path);
            ini.PutIniString("a", "x", "  1");
            QVERIFY(ini.save());
            QCOMPARE(*readFile(path), before);
        }
        IniFile ini(path);
        ini.PutIniString("A", "X", "line\r\nbreak");
        ini.PutIniBoolean("a", "new", true);
        ini.PutIniInt("b", "n", 5);
        ini.PutIniString("c", "k", "v");
        QCOMPARE(ini.sGetIniString("a", "x"), QString("line break")); // before it is saved
        QVERIFY(ini.save());
        QCOMPARE(*readFile(path),
            QByteArray("; note\r\n\r\n[a]\r\n  x =line break\r\nREM y\r\nnew=-1\r\n\r\n"
                       "[b]\nz=\xE9\r\nn=5\r\n\r\n[c]\r\nk=v\r\n"));
    }

    void aPasswordDependsOnItsOwnLineOnly_data()
    {
        QTest::addColumn<QByteArray>("password");
        QTest::addColumn<QString>("expected");
        QTest::newRow("UTF-8") << QByteArray("\xC3\xA9t\xC3\xA9") << "été";
        QTest::newRow("Windows-1252") << QByteArray("\xE9t\xE9") << "été";
        QTest::newRow("like UTF-8 in Windows-1252") << QByteArray("\xC3\x83\xC2\xA9") << "Ã©";
    }
    void aPasswordDependsOnItsOwnLineOnly()
    {
        QFETCH(QByteArray, password);
        QFETCH(QString, expected);
        for (const QByteArray other : { "e", "\xE9", "\xC3\xA9" }) {
            IniFile ini(written("[Options]\r\nx=" + other + "\r\nMot_de_passe=" + password + "\r\n"));
            QCOMPARE(ini.sGetIniString("Options", "mot_de_passe"), expected);
            for (const QString rewritten : { "a", "é", "λ", "Ã©", "a" }) {
                ini.PutIniString("Options", "x", rewritten);
                QVERIFY(ini.save());
                QCOMPARE(IniFile(ini.path()).sGetIniString("Options", "mot_de_passe"), expected);
                QCOMPARE(IniFile(ini.path()).sGetIniString("Options", "x"), rewritten);
            }
        }
    }

    void whatAnotherProgramWroteMeanwhileStays()
    {
        const QString path = written("[a]\r\nx=1\r\n");
        IniFile ini(path);
        ini.PutIniInt("a", "x", 2);
        QVERIFY(writeFile(path, "[a]\r\nx=1\r\ny=theirs\r\n"));
        QVERIFY(ini.save());
        QCOMPARE(*readFile(path), QByteArray("[a]\r\nx=2\r\ny=theirs\r\n"));
        QCOMPARE(ini.sGetIniString("a", "y"), QString("theirs"));
    }

    void settingsThatCannotBeReadAreNotReplaced()
    {
        const QTemporaryDir folder;
        const QString path = folder.filePath("Velmo.ini");
        const QByteArray before = "[a]\r\nx=1\r\n";
        QVERIFY(writeFile(path, before));
        QVERIFY(QFile::setPermissions(path, QFile::WriteOwner));
        const uid_t user = geteuid();
        if (user == 0) { // who reads everything
            constexpr uid_t nobody = 65534;
            for (const QString &owned : { folder.path(), path })
                QCOMPARE(chown(QFile::encodeName(owned).constData(), nobody, gid_t(-1)), 0);
            QCOMPARE(seteuid(nobody), 0);
        }
        IniFile ini(path);
        ini.PutIniInt("a", "x", 2);
        const Outcome saved = ini.save();
        QCOMPARE(seteuid(user), 0);
        QVERIFY(!saved);
        QVERIFY(QFile::setPermissions(path, QFile::ReadOwner));
        QCOMPARE(*readFile(path), before);
    }

    void aNewFileIsMadeWithItsFolder()
    {
        IniFile ini(m_folder.filePath("new/Velmo.ini"));
        QVERIFY(!ini.exists());
        QVERIFY(ini.save());
        QVERIFY(!ini.exists()); // nothing to write, nothing written
        ini.PutIniString("s", "k", "λ");
        QVERIFY(ini.save());
        QCOMPARE(IniFile(ini.path()).sGetIniString("s", "k"), QString("λ"));
    }
};

QTEST_GUILESS_MAIN(TestSettings)
#include "tst_settings.moc"
