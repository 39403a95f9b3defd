#include "common/core/files.h"
#include "common/core/markup/html.h"
#include "tarnel/shell/dialogs/presentationform.h"
#include "tests/support/paintedtexts.h"
#include "tests/support/tarnelprogram.h"

#include <QClipboard>
#include <QLabel>
#include <QListWidget>
#include <QMimeData>
#include <QScreen>
#include <QTabWidget>
#include <QTextBrowser>

using namespace tarnel;

class TestShellDialogs : public QObject
{
    Q_OBJECT

private slots:
    void theSplashShowsEachStepAtOnce()
    {
        PresentationForm splash;
        PaintedTexts painted(splash.findChild<QLabel *>("LabelMsg"));
        const QStringList steps{ "initialisations...", "Chargement de /notes/Herbier.tvq..." };
        for (const QString &step : steps)
            splash.say(step);
        painted.texts.removeDuplicates();
        QCOMPARE(painted.texts, steps);

        QDialog question; // for the password, which it would hide
        question.setModal(true);
        question.show();
        QVERIFY(!splash.isVisible());
    }

    void theFirstStartFitsASmallScreen()
    {
        Composer composer; // the tests' screen is smaller than the window's design
        const QWidget &window = composer.mainWindow();
        const QSize screen = window.screen()->availableSize();
        QCOMPARE(window.frameSize().boundedTo(screen), window.frameSize());
    }

    void theWindowStartsAsItWasLeft()
    {
        Composer p;
        p.mainWindow().resize(700, 520);
        p.inDialog([&](QDialog &) { p.click("cmdOK"); });
        QVERIFY(p.click("MenuBasePreferences"));
        QCOMPARE(IniFile(p.host.settings().path()).iGetIniInt("Options", "width", 0), 15 * 700);
        p.mainWindow().setWindowState(Qt::WindowMaximized | Qt::WindowMinimized);
        QVERIFY(p.restart());
        QVERIFY(p.mainWindow().isMinimized());
    }

    void preferencesOutliveARestart()
    {
        Composer p;
        Options expected = p.session().options();
        p.host.folders = { "/Mes Bases", "" };
        p.inDialog([&](QDialog &form) {
            QVERIFY(!p.click("CheckDomaine"));
            for (const char *name : { "CheckPosition", "CheckOuverture", "CheckDomaine", "CheckVideo",
                     "SourceCD_0", "SourceCD_0", "SourceBaseRef" })
                QVERIFY2(p.click(name), name);

            auto *tabs = p.find<QTabWidget>("TabPrefrences");
            auto *list = p.find<QListWidget>("ListeLecteur");
            tabs->setCurrentIndex(1);
            list->clear(); // of this machine's CD-ROM
            for (const char *typed : { " /Films \n", "/a\n", "/Films/\n", "\n", "/Été\n" })
                QVERIFY(p.fill("TextLecteur", typed));
            list->setCurrentRow(1);
            QTest::keyClick(list, Qt::Key_Delete);

            tabs->setCurrentIndex(2);
            QVERIFY(!p.click("CommandStyle") && p.click("CheckStyleRef") && p.click("CheckCrochet"));
            p.inDialog([&](QDialog &) {
                QVERIFY(p.click("CheckGras") && p.click("OptionDroite") && p.click("cmdOK"));
            });
            QVERIFY(p.click("CommandStyle"));
            // It opens on the style of a moment ago.
            p.inDialog([&](QDialog &) { QVERIFY(p.click("CheckItalique") && p.click("cmdOK")); });
            QVERIFY(p.click("CommandStyle"));
            QVERIFY(p.find("RefStyle")->font().bold());

            p.inDialog([&](QDialog &) { QVERIFY(p.click("CheckFrame")); });
            QVERIFY(p.click("OptHTML"));
            QTest::keyClick(&form, Qt::Key_Escape);
        });
        QVERIFY(p.click("MenuBasePreferences"));

        expected.restorePlace = expected.openLastBase = expected.styleReferences = true;
        expected.restoreDomain = expected.internalPlayer = expected.styleBrackets = false;
        expected.basesFolder = "/Mes Bases";
        expected.mediaFolders = QStringList{ "/Films/", "/Été/" };
        expected.referenceStyle.gras = expected.referenceStyle.italique = true;
        const IniFile written(p.host.settings().path());
        QVERIFY(LoadOptions(written) == expected && HtmlOptions::load(written).frame);
        QVERIFY(p.restart());

        p.inDialog([&](QDialog &) {
            p.find<QTabWidget>("TabPrefrences")->setCurrentIndex(2);
            QVERIFY(p.click("StyleParDefaut") && p.click("cmdOK"));
        });
        QVERIFY(p.click("MenuBasePreferences"));
        expected.referenceStyle = defaultReferenceStyle();
        QVERIFY(LoadOptions(IniFile(p.host.settings().path())) == expected);
    }

    void aMissingReferenceBaseLeadsToThePreferences()
    {
        Composer p;
        const QString model = p.session().options().referenceBase;
        for (const auto &[command, typed] : { std::pair("MenuBasePreferences", p.path("absent.mdl")),
                 std::pair("MenuBaseNouvelle", model) }) {
            p.inDialog([&p, typed = typed](
                           QDialog &) { QVERIFY(p.fill("BaseDeReference", typed) && p.click("cmdOK")); });
            QVERIFY(p.click(command));
        }
        QVERIFY(p.allDialogsMet() && !p.session().IsBaseOpen());
        QVERIFY(FileExists(p.newBase()));
    }

    void referenceStyleAsOthersWroteIt()
    {
        const QTemporaryDir folder;
        const auto styleOf = [&](const QByteArray &keys) {
            std::ignore = writeFile(folder.filePath("a.ini"), "[Style]\n" + keys);
            return LoadOptions(IniFile(folder.filePath("a.ini"))).referenceStyle;
        };
        QCOMPARE(styleOf("fonte=Arial\ntaille=8,25\ncouleur=255\nbarre=-1"),
            (TextStyle{ .police = "Arial",
                .taille = 8.25,
                .barre = true,
                .couleur = Qt::red,
                .alignement = Alignement::Justifie }));
        QCOMPARE(styleOf("fonte=\ngras=-1"), defaultReferenceStyle());
        QCOMPARE(styleOf("fonte=MS Sans Serif\ntaille=1e99\ncouleur=bleu"), defaultReferenceStyle());
    }

    void statisticsCountAllDocuments()
    {
        Composer p;
        QVERIFY(!p.click("MenuBaseStatistiques"));
        p.newBase();
        const RecordId top = p.addNode("haut");
        p.addNode("a", "texte", top);
        p.addNode("b", {}, top);
        p.newDocument("Second");
        p.selectNode(p.addNode("c"));
        p.addNode("d", "texte");
        p.window().editor().insertPlainText("pas encore enregistré");

        QStringList counts;
        p.inDialog([&](QDialog &) {
            for (const int index : { 0, 3, 4, 5, 12, 13, 8 })
                counts << p.find<QLabel>("LabelNbre_" + QString::number(index))->text();
        });
        QVERIFY(p.click("MenuBaseStatistiques"));
        QCOMPARE(counts.join(' '), "2 2 5 3 4 1 0");
    }

    void viewerShowsTheClipboardAndLeavesIt()
    {
        Composer p;
        auto *copied = new QMimeData;
        copied->setText("copié");
        copied->setData("text/rtf", "{\\rtf1 x}");
        QApplication::clipboard()->setMimeData(copied);
        QVERIFY(p.click("MenuBasePressePapier"));
        QCOMPARE(p.find("ZoneData")->property("plainText").toString(), "copié");
        QVERIFY(QApplication::clipboard()->mimeData()->hasFormat("text/rtf"));
        p.find("ZoneData")->window()->close();
    }

    void helpMenu()
    {
        Composer p;
        QStringList shown;
        for (const char *command : { "MenuAideInfos", "aide", "MenuAideApropos" }) {
            p.inDialog([&](QDialog &window) { shown << window.objectName(); });
            QVERIFY(p.click(command));
        }
        QCOMPARE(shown, QStringList({ "InfosForm", "InfosForm", "APropos" }));

        QVERIFY(writeFile(p.path("Sommaire.html"), "Sommaire"));
        const auto closeManual = [&] {
            auto *page = p.find<QTextBrowser>("PageAide");
            QVERIFY(page && page->isVisible());
            QCOMPARE(page->toPlainText(), "Sommaire");
            delete page->window(); // closed, it would still be found
        };
        p.inDialog([&](QDialog &) {
            QVERIFY(p.click("CommandAide"));
            closeManual();
        });
        QVERIFY(p.click("MenuAideInfos") && p.click("MenuAideManuel"));
        closeManual();
    }
};

QTEST_MAIN(TestShellDialogs)
#include "tst_shelldialogs.moc"
