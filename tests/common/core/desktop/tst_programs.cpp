#include "common/core/desktop/programs.h"
#include "common/core/files.h"
#include "tests/support/corehost.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

// A desktop of its own: its programs write down their name and what they were started with.
class TestPrograms : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;
    QString path(const QString &name) { return m_folder.filePath(name); }

    void write(const QString &name, const QString &text)
    {
        QDir().mkpath(QFileInfo(path(name)).absolutePath());
        QVERIFY(writeFile(path(name), text.toUtf8()));
    }
    void addProgram(const QString &name)
    {
        write(name,
            "#!/bin/sh\nfor word in \"${0##*/}\" \"$@\"; do echo \"$word\"; done > '" + path("new")
                + "'\nmv '" + path("new") + "' '" + path("started") + "'\n");
        QVERIFY(QFile::setPermissions(path(name), QFile::ReadOwner | QFile::ExeOwner));
    }
    void addEntry(const QString &id, const QString &lines)
    {
        write("data/applications/" + id,
            "[Desktop Entry]\nType=Application\nName=Essai\n" + lines + "\n[Desktop Action x]\nExec=wrong\n");
    }
    // Program and arguments of the last start.
    QStringList started()
    {
        [&] { QTRY_VERIFY(FileExists(path("started"))); }();
        const auto text = readFile(path("started"));
        QFile::remove(path("started"));
        return text ? QString::fromUtf8(text->chopped(1)).split('\n') : QStringList();
    }

private slots:
    void initTestCase()
    {
        qputenv("XDG_DATA_HOME", path("data").toUtf8());
        qputenv("XDG_DATA_DIRS", path("system").toUtf8());
        qputenv("XDG_CONFIG_HOME", path("config").toUtf8());
        qputenv("XDG_CONFIG_DIRS", path("none").toUtf8());
        qputenv("XDG_CURRENT_DESKTOP", "");
        for (const char *name : { "editor", "browser", "my viewer", "files" })
            addProgram(name);
        addEntry("editor.desktop", "Exec=" + path("editor") + " --title %c --icon=%i %f");
        addEntry("sub/browser.desktop", "Exec=" + path("browser") + " %U");
        addEntry("gone.desktop", "Exec=/no/such/program %f");
        addEntry("vi.desktop", "Exec=sh %f\nTerminal=true");
        addEntry("viewer.desktop", "Exec=\"" + path("my viewer") + "\"\nTryExec=sh");
        addEntry("files.desktop", "Exec=" + path("files") + " %U\nCategories=System;Monitor;");
        write("data/applications/mimeinfo.cache",
            "[MIME Cache]\ntext/plain=vi.desktop;removed.desktop;editor.desktop;\n"
            "x-scheme-handler/https=sub-browser.desktop;\nimage/png=viewer.desktop;\n");
        write("config/mimeapps.list",
            "[Default Applications]\ntext/plain=gone.desktop\n\n"
            "[Removed Associations]\ntext/plain=removed.desktop;\n");
        write("data/mime/packages/types.xml",
            "<?xml version=\"1.0\"?><mime-info "
            "xmlns=\"http://www.freedesktop.org/standards/shared-mime-info\">"
            "<mime-type type=\"text/plain\"><glob pattern=\"*.txt\"/></mime-type>"
            "<mime-type type=\"image/png\"><glob pattern=\"*.png\"/></mime-type></mime-info>");
        write("a \"$HOME\" 'é'.txt", "texte");
        write("image.png", "\x89PNG\r\n\x1A\n");
        write("x.zozi", QString(QChar(1)));
    }

    void theDesktopsProgramsAreFound()
    {
        QVERIFY(hasDesktopProgram(DesktopProgram::TextEditor));
        QVERIFY(!hasDesktopProgram(DesktopProgram::WordProcessor));
        QCOMPARE(startDesktopProgram(DesktopProgram::WordProcessor).reason(),
            QString("Aucun programme de ce type n'est installé"));

        QVERIFY(startDesktopProgram(DesktopProgram::TextEditor));
        QCOMPARE(started(), QStringList({ "editor", "--title", "Essai", "--icon=" }));
        QVERIFY(startDesktopProgram(DesktopProgram::WebBrowser, path("a \"$HOME\" 'é'.txt")));
        QCOMPARE(started(),
            QStringList({ "browser", "file://" + m_folder.path() + "/a%20%22$HOME%22%20'%C3%A9'.txt" }));
        QVERIFY(startDesktopProgram(DesktopProgram::ImageViewer));
        QCOMPARE(started(), QStringList({ "my viewer" }));
        QVERIFY(startDesktopProgram(DesktopProgram::SystemMonitor));
        QCOMPARE(started(), QStringList({ "files" }));
    }

    void documentsOpenWithTheProgramOfTheirType()
    {
        const QString text = path("a \"$HOME\" 'é'.txt");
        QVERIFY(openDocument(text));
        QCOMPARE(started(), QStringList({ "editor", "--title", "Essai", "--icon=", text }));
        QCOMPARE(openDocument(path("x.zozi")).reason(),
            QString("Pas d'association pour cette extension de fichier"));
        QCOMPARE(openDocument(path("none.txt")).reason(), QString("Fichier introuvable"));
    }

    void addressesOpenInTheBrowser()
    {
        const CoreHost host;
        const QString address = "https://exemple.fr/page?a=1&b=2";
        OpenInWebBrowser(address);
        QCOMPARE(started(), QStringList({ "browser", address }));
        OpenInWebBrowser(address, path("my viewer"));
        QCOMPARE(started(), QStringList({ "my viewer", address }));
    }

    void theUsersProgramIsAWholeOrACommandLine_data()
    {
        QTest::addColumn<QString>("setting");
        QTest::addColumn<QStringList>("command");
        QTest::newRow("a whole") << path("my viewer") << QStringList{ "my viewer" };
        QTest::newRow("with options") << '"' + path("my viewer") + "\" --full  \"two words\" '$HOME'"
                                      << QStringList{ "my viewer", "--full", "two words", "'$HOME'" };
        QTest::newRow("none") << " " << QStringList{ "my viewer" };
        QTest::newRow("of another system") << "PBRUSH.EXE" << QStringList{ "my viewer" };
    }
    void theUsersProgramIsAWholeOrACommandLine()
    {
        QFETCH(QString, setting);
        QFETCH(QStringList, command);
        QVERIFY(openDocumentWith(setting, path("image.png")));
        QCOMPARE(started(), command + QStringList(path("image.png")));
    }

    void aStartThatFailsGivesItsReason()
    {
        write("broken", "#!/no/such/interpreter\n");
        QVERIFY(QFile::setPermissions(path("broken"), QFile::ReadOwner | QFile::ExeOwner));
        QCOMPARE(openDocumentWith(path("broken"), path("image.png")).reason(),
            "Le programme " + path("broken") + " n'a pas pu être lancé");
        QCOMPARE(
            openDocumentWith(path("my viewer"), path("none.png")).reason(), QString("Fichier introuvable"));
    }
};

QTEST_MAIN(TestPrograms)
#include "tst_programs.moc"
