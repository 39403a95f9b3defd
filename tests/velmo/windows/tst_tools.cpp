#include "tests/support/velmoprogram.h"

#include "common/core/files.h"

#include <QDir>
#include <QLineEdit>
#include <QMenu>

using namespace velmo;

// Other programs, on a desktop with a browser and nothing else. A program that starts writes down its name
// and the file that it got.
class TestTools : public QObject
{
    Q_OBJECT

    const QTemporaryDir m_desktop;
    std::unique_ptr<Program> program;

    QString path(const QString &name) const { return m_desktop.filePath(name); }
    void write(const QString &name, const QString &text) const
    {
        QDir().mkpath(QFileInfo(path(name)).absolutePath());
        QVERIFY(writeFile(path(name), text.toUtf8()));
        QFile::setPermissions(path(name), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }
    QString started() const
    {
        const auto lines = readFile(path("started"));
        return lines ? QString::fromUtf8(*lines) : QString();
    }

private slots:
    void initTestCase()
    {
        for (const char *name : { "XDG_DATA_DIRS", "XDG_CONFIG_HOME", "XDG_CONFIG_DIRS" })
            qputenv(name, path("none").toUtf8());
        qputenv("XDG_DATA_HOME", path("data").toUtf8());
        for (const char *name : { "browser", "player", "viewer" })
            write(name, "#!/bin/sh\necho \"${0##*/}:$1\" >> '" + path("started") + "'\n");
        write("data/applications/browser.desktop",
            "[Desktop Entry]\nType=Application\nName=Navigateur\nExec=" + path("browser") + " %f\n");
        write("data/applications/mimeinfo.cache", "[MIME Cache]\ntext/html=browser.desktop;\n");
        write("data/mime/packages/types.xml",
            "<mime-info xmlns=\"http://www.freedesktop.org/standards/shared-mime-info\">"
            "<mime-type type=\"text/html\"><glob pattern=\"*.htm\"/></mime-type></mime-info>");
    }
    void init()
    {
        QFile::remove(path("started"));
        program.reset(); // after a failure
        program = std::make_unique<Program>();
    }
    void cleanup()
    {
        QCOMPARE(program->host.errors.join('|'), QString());
        program.reset();
    }

    void theDesktopsProgramsStandInTheMenu()
    {
        emit program->find<QMenu>("MenuOption")->aboutToShow();
        QVERIFY(!program->find<QAction>("MenuOptionWord")->isVisible());

        write("page.htm", "<P>Texte");
        program->session().lastHtmlExport = path("page.htm");
        QVERIFY(program->click("MenuOptionHTML"));
        const QString first = "browser:" + path("page.htm") + "\n";
        QTRY_COMPARE(started(), first);
        program->session().lastHtmlExport = path("removed.htm");
        QVERIFY(program->click("MenuOptionHTML"));
        QTRY_COMPARE(started(), first + "browser:\n");
    }

    void anExportedPageIsShownOnRequest()
    {
        QVERIFY(program->session().create(Kind::Memo, program->path("A.MMO")));
        program->session().memo()->add(nullptr, { .nom = "Lettre", .feuille = true, .texte = "Bonjour" });
        for (const Answer answer : { Answer::No, Answer::Yes }) {
            program->host.files << program->path(answer == Answer::Yes ? "shown.htm" : "kept.htm");
            program->host.answers << answer;
            program->inDialog([&](QDialog &) {
                QVERIFY(program->click("OptionHTML") && program->click("ExporterMemo/Exporter"));
            });
            QVERIFY(program->click("MenuBaseExporter"));
        }
        QTRY_COMPARE(started(), "browser:" + program->path("shown.htm") + "\n");
    }

    void aSheetsFilesGoToTheChosenPrograms()
    {
        program->inDialog([&](QDialog &) {
            QVERIFY(program->click("OptMemo"));
            program->host.files = { path("player"), "", path("player"), path("viewer") };
            QVERIFY(
                program->click("PlayerSound") && program->click("PlayerSound")); // the second is cancelled
            QVERIFY(program->click("PlayerClip") && program->click("ViewerPicture"));
            QCOMPARE(program->host.fileQuestions[1].proposed, path("player"));
            QVERIFY(program->click("FermerPref"));
        });
        QVERIFY(program->click("MenuOptionPreferences"));

        QVERIFY(program->session().create(Kind::Memo, program->path("A.MMO")));
        for (const char *name : { "air.mid", "mer.avi", "vue.bmp", "cri.wav" })
            QVERIFY(writeFile(program->path(name), "x"));
        program->session().memo()->add(nullptr,
            { .nom = "Lettre", .feuille = true, .image = "vue.bmp", .son = "air.mid", .video = "mer.avi" });
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Down);
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Space);
        QString expected;
        for (const auto &[button, tool, file] : { std::tuple("EcouterSon", "player:", "air.mid"),
                 { "JouerClip", "player:", "mer.avi" }, { "VoirImage", "viewer:", "vue.bmp" } }) {
            QVERIFY(program->click("ConsultFeuilleMemo/" + QString(button)));
            expected += tool + program->path(file) + '\n';
            QTRY_COMPARE(started(), expected);
        }

        // The notebook plays this type itself; tests have no sound card.
        program->find<QLineEdit>("ConsultFeuilleMemo/T_Son")->setText("cri.wav");
        QVERIFY(program->click("ConsultFeuilleMemo/EcouterSon"));
        QVERIFY(program->host.messages.last().contains("Ecoute impossible"));
    }

    // Neither the user nor the desktop has named one: the user is taken to where it is chosen.
    void aFileWithoutAProgramLeadsToThePreferences()
    {
        QVERIFY(program->session().create(Kind::Memo, program->path("A.MMO")));
        for (const char *name : { "air.mid", "mer.avi", "vue.bmp" })
            QVERIFY(writeFile(program->path(name), "x"));
        program->session().memo()->add(nullptr,
            { .nom = "Lettre", .feuille = true, .image = "vue.bmp", .son = "air.mid", .video = "mer.avi" });
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Down);
        QTest::keyClick(program->find("ArbreMemo"), Qt::Key_Space);
        for (const auto &[button, chooser, tool, message] : {
                 std::tuple("VoirImage", "ViewerPicture",
                     "viewer:", "Vous devez indiquer le programme de visualisation d'une image"),
                 { "EcouterSon", "PlayerSound",
                     "player:", "Vous devez indiquer le programme d'écoute des sons" },
                 { "JouerClip", "PlayerClip",
                     "player:", "Vous devez indiquer le programme de visualisation d'une vidéo numérique" },
             }) {
            program->host.messages.clear();
            program->inDialog([&](QDialog &) {
                program->host.files = { path(QString(tool).chopped(1)) };
                QVERIFY(program->click(chooser) && program->click("FermerPref"));
            });
            QVERIFY(program->click("ConsultFeuilleMemo/" + QString(button)));
            QCOMPARE(program->host.messages, { message });
            QCOMPARE(started(), QString());
            QVERIFY(program->click("ConsultFeuilleMemo/" + QString(button)));
            QTRY_VERIFY(started().startsWith(tool));
            QFile::remove(path("started"));
        }
    }
};

QTEST_MAIN(TestTools)
#include "tst_tools.moc"
