#include "common/core/files.h"
#include "common/core/settings.h"
#include "tests/support/testbase.h"

#include <QFile>
#include <QScopeGuard>
#include <QTest>
#include <sys/inotify.h>
#include <unistd.h>

// Installs both programs into a scratch folder and starts each from there, as a double-click on a file does.
class TestInstallation : public QObject
{
    Q_OBJECT

    const QTemporaryDir m_scratch;

    QString path(const QString &name) const { return m_scratch.filePath(name); }

    void start(QProcess &process, const QString &program, const QString &file) const
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("HOME", path("home"));
        environment.insert("XDG_CONFIG_HOME", path("home/.config"));
        environment.insert("XDG_DATA_HOME", path("home/.local/share"));
        process.setProcessEnvironment(environment);
        process.setProcessChannelMode(QProcess::ForwardedChannels);
        process.setWorkingDirectory(m_scratch.path());
        process.start(path("usr/bin/" + program), { file });
    }

    // It must have survived showing its file.
    static void stop(QProcess &process)
    {
        QVERIFY2(!process.waitForFinished(1000), "The program has ended by itself");
        process.kill();
        process.waitForFinished();
    }

private slots:
    void initTestCase()
    {
        const QString build = QCoreApplication::applicationDirPath() + "/..";
        QCOMPARE(QProcess::execute("cmake", { "--install", build, "--prefix", path("usr") }), 0);
    }

    void theDesktopFindsWhatItNeeds()
    {
        for (const QString program : { "velmo", "tarnel" })
            for (const QString file : { "%1/help/Sommaire.html", "applications/%1.desktop",
                     "mime/packages/%1.xml", "icons/hicolor/scalable/apps/%1.svg" })
                QVERIFY2(FileExists(path("usr/share/" + file.arg(program))), qPrintable(file.arg(program)));
    }

    // The glossary is read only when the memo that names it has opened.
    void theNotebookOpensAMemo()
    {
        must(writeFile(path("MOTS.GLO"), "mot_glossaire\nle_mot Lys\nle_sujet Flore\nla_definition Fleur\n"));
        must(writeFile(path("Mes notes.MMO"),
            "liaison_glossaire MOTS.GLO\nliaison_bibliographie \nfermer_fichier_lier Faux\n"
            "branche\ntype_branche 0\nl_index 0\nnom_branche Notes\nfull_path Notes\nniveau_branche 1\n"));
        const int watch = inotify_init1(IN_NONBLOCK | IN_CLOEXEC);
        const QScopeGuard closeWatch([watch] { close(watch); });
        QVERIFY(inotify_add_watch(watch, QFile::encodeName(path("MOTS.GLO")).constData(), IN_ACCESS) >= 0);
        bool wasRead = false;
        inotify_event event;

        QProcess velmo;
        start(velmo, "velmo", "Mes notes.MMO");
        QTRY_VERIFY_WITH_TIMEOUT(wasRead = wasRead || read(watch, &event, sizeof event) > 0, 60000);
        stop(velmo);
        QVERIFY(!FileExists(path("home/.local/share/applications/velmo.desktop")));
    }

    void theComposerOpensABase()
    {
        TestBase base;
        base.closeWithoutBackup();
        must(writeFile(
            path("Mes notes.tvq"), "[Base]\nnom=Notes.bdd\nchemin=" + base.folder.path().toUtf8() + '\n'));

        QProcess tarnel;
        start(tarnel, "tarnel", "Mes notes.tvq");
        QTRY_VERIFY_WITH_TIMEOUT(
            !IniFile(path("Mes notes.tvq")).sGetIniString("Base", "date").isEmpty(), 60000);
        QVERIFY(!tarnel::checkNotInUse(base.file));
        stop(tarnel);
        QVERIFY(FileExists(path("home/.local/share/applications/tarnel.desktop")));
    }
};

QTEST_GUILESS_MAIN(TestInstallation)
#include "tst_installation.moc"
