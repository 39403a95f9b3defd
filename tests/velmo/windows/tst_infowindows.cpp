#include "common/core/files.h"
#include "tests/support/paintedtexts.h"
#include "tests/support/velmoprogram.h"
#include "velmo/windows/presentationform.h"

#include <QClipboard>
#include <QLabel>
#include <QTextBrowser>

using namespace velmo;

// The windows that tell about the notebook itself.
class TestInfoWindows : public QObject
{
    Q_OBJECT

private slots:
    void theSplashShowsEachStepAtOnce()
    {
        TestHost host;
        PresentationForm splash;
        PaintedTexts painted(splash.messagePanel());
        splash.AfficheMsgPresentation("Chargement des préférences et lecture du fichier INI...");
        host.setStatusPanel(splash.messagePanel());
        const Session session(host.settings());
        painted.texts.removeDuplicates();
        QCOMPARE(painted.texts,
            QStringList({ "Chargement des préférences et lecture du fichier INI...",
                "Lecture des modèles d'exportations bibliographiques..." }));

        QDialog question; // which it would hide
        question.setModal(true);
        question.show();
        QVERIFY(!splash.isVisible());
    }

    void theGeneralHelpLeadsToTheManual()
    {
        Program program;
        for (const char *page : { "Sommaire.html", "Introduction.html", "Glossaire.html" })
            QVERIFY(writeFile(program.path(page), page));
        QVERIFY(program.click("PushHelp"));
        for (const char *name : { "Image1", "Image2", "Image3", "Image4" })
            QVERIFY2(!program.find<QLabel>("AideForm/" + QString(name))->pixmap().isNull(), name);
        QVERIFY(program.click("CommandAide"));
        const auto page = [&] { return program.find<QTextBrowser>("PageAide")->source().toString(); };
        QCOMPARE(page(), "Sommaire.html");
        QTest::keyClick(program.find("AideForm/Fermer"), '/');
        QCOMPARE(page(), "Introduction.html");

        QWidget *window = program.find("AideForm/Fermer")->window();
        QTest::keyClick(window, Qt::Key_Escape);
        QVERIFY(!window->isVisible());

        QVERIFY(program.session().create(Kind::Glossaire, program.path("A.GLO")));
        QVERIFY(program.click("MenuAideManuel"));
        QCOMPARE(page(), "Glossaire.html");
    }

    void theClipboardHasAViewer()
    {
        Program program;
        QApplication::clipboard()->setText("copié");
        QVERIFY(program.click("MenuOptionPressePapier"));
        QWidget *text = program.find("Lib_VoirData/ZoneData");
        QCOMPARE(text->property("plainText").toString(), "copié");
        text->window()->close();
    }

    void theAboutBoxNamesTheProgram()
    {
        Program program;
        program.inDialog([&](QDialog &about) {
            QCOMPARE(about.windowTitle(), "A propos de Programme");
            QCOMPARE(program.find<QLabel>("Version")->text(), "v1.0.0");
            QVERIFY(!program.find<QLabel>("ImageAppli")->pixmap().isNull());
        });
        QVERIFY(program.click("PushAbout"));
        QVERIFY(program.allDialogsMet());
    }
};

QTEST_MAIN(TestInfoWindows)
#include "tst_infowindows.moc"
