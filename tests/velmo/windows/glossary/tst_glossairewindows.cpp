#include "tests/support/velmoprogram.h"

#include "common/core/files.h"
#include "common/gui/widgets/recordview.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPointer>
#include <QRadioButton>

using namespace velmo;

// Searching, printing, exporting and importing, as the menus offer them.
class TestGlossaireWindows : public QObject
{
    Q_OBJECT

    std::unique_ptr<Program> program;

    GlossaireDocument &glossaire() { return *program->session().glossaire(); }
    QStringList &messages() { return program->host.messages; }
    QString entries(const char *list)
    {
        const auto *view = program->find<RecordView>(list);
        QStringList entries;
        for (int row = 0; row < view->count(); ++row)
            entries << view->model()->index(row, 0).data().toString();
        return entries.join(", ");
    }
    void choose(const char *list, int row)
    {
        auto *view = program->find<RecordView>(list);
        QTest::mouseClick(
            view->viewport(), Qt::LeftButton, {}, view->visualRect(view->model()->index(row, 0)).center());
    }
    QString shown()
    {
        return program->find<QPlainTextEdit>("ChercherGlossaire/TextDefinition")->toPlainText();
    }

    void search(const QString &definition)
    {
        QVERIFY(program->click("MenuGlossRechercheMot"));
        program->find<QAbstractButton>("CheckDefinition")->setChecked(true);
        QVERIFY(program->fill("TextDef", definition + '\n'));
    }

private slots:
    void init()
    {
        program = std::make_unique<Program>();
        QVERIFY(program->session().create(Kind::Glossaire, program->path("ESSAI.GLO")));
        for (const TermeGlossaire &terme : std::initializer_list<TermeGlossaire>{
                 { "oxygène", "Gaz de l'air", "Chimie" }, { "acide", "Ronge", "Chimie" },
                 { "vent", "Mouvement de l'AIR", "Temps" }, { "1.5 <b>", "Nombre \"réel\"", "Divers" } })
            QVERIFY(glossaire().add(terme));
    }
    void cleanup()
    {
        QCOMPARE(program->host.errors, QStringList());
        program.reset();
    }

    void searchFollowsTheGlossary()
    {
        search("air");
        QCOMPARE(entries("ListeMot"), "oxygène : Chimie, vent : Temps");
        choose("ListeMot", 1);
        QCOMPARE(shown(), "\t--- Sujet : Temps ---\n--> TERME : vent\nDEFINITION : \nMouvement de l'AIR");
        QCOMPARE(
            program->find<QPlainTextEdit>("ChercherGlossaire/TextDefinition")->textCursor().selectedText(),
            "AIR");
        QCOMPARE(program->find<QLineEdit>("GlossaireForm/TextMot")->text(), "vent");

        // What changes in the glossary's window changes here; what goes there goes here.
        program->host.inputs = { QString("Atmosphère") };
        QVERIFY(program->click("MenuGlossRenommeSujet"));
        QCOMPARE(entries("ListeMot"), "oxygène : Chimie, vent : Atmosphère");
        QVERIFY(shown().startsWith("\t--- Sujet : Atmosphère ---"));
        QVERIFY(program->find<QComboBox>("LesSujets")->findText("Atmosphère") >= 0);
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("EffaceGlossaire"));
        QCOMPARE(entries("ListeMot"), "oxygène : Chimie");
        QCOMPARE(shown(), "");
        QVERIFY(program->click("ChercherGlossaire/CheckMot"));
        QCOMPARE(QApplication::focusWidget(), program->find("ChercherGlossaire/TextMot"));
        QVERIFY(program->click("ChercherGlossaire/Imprimer"));
        QVERIFY(program->host.messages.takeLast().startsWith("Impression impossible car le champ de"));

        const QPointer<QWidget> window = program->find("ListeMot")->window();
        program->host.answers = { Answer::Yes, Answer::No };
        QVERIFY(program->session().close(Kind::Glossaire));
        QVERIFY(!window);
    }

    void searchKeepsItsResultsWhenTheUserStepsBack()
    {
        search("ronge");
        QCOMPARE(entries("ListeMot"), "acide : Chimie");
        QVERIFY(program->fill("TextDef", " "));
        QVERIFY(program->click("Rechercher"));
        QCOMPARE(program->host.questions.takeLast(),
            "Votre requête revient à lister l'ensemble des Termes, souhaitez-vous continuer ?");
        QCOMPARE(entries("ListeMot"), "acide : Chimie");
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("Rechercher"));
        QCOMPARE(program->find<RecordView>("ListeMot")->count(), 4);
        QVERIFY(program->click("Annuler"));
        QVERIFY(program->click("MenuGlossRechercheMot")); // begins anew
        QCOMPARE(program->find<RecordView>("ListeMot")->count(), 0);
    }

    void searchPrintsEveryResultOnce()
    {
        search("air");
        QVERIFY(!program->find("ChercherGlossaire/Imprimer")->isEnabled());
        choose("ListeMot", 0);
        program->host.answers = { Answer::Cancel, Answer::Yes };
        program->host.files = { program->path("res.pdf") };
        QVERIFY(program->click("ChercherGlossaire/Imprimer"));
        QVERIFY(!FileExists(program->path("res.pdf")));
        QVERIFY(program->click("ChercherGlossaire/Imprimer"));
        QVERIFY(program->fileText("res.pdf").startsWith("%PDF"));
    }

    void printsChosenTermsIntoAFile()
    {
        program->host.files = { program->path("termes.txt") };
        program->inDialog([this](QDialog &dialog) {
            QVERIFY(program->click("UnMot"));
            QVERIFY(program->click("VersFichier"));
            QVERIFY(program->click("Imprimer")); // nothing is chosen: no file is asked for
            QCOMPARE(messages(), QStringList("Vous devez sélectionner le ou les terme(s) à imprimer."));
            QCOMPARE(program->host.fileQuestions.size(), 0);
            choose("ListeDesMots", 1);
            QVERIFY(program->click("Imprimer"));
            dialog.reject();
        });
        program->find<QComboBox>("ListeSujet")->setCurrentText("Chimie");
        emit program->find<QComboBox>("ListeSujet")->activated(0);
        QVERIFY(program->click("MenuBaseImprimer"));
        QCOMPARE(program->fileText("termes.txt"), "oxygène\nGaz de l'air\n \n");
    }

    void exportsOneFormatAndRemembersIt()
    {
        program->host.files = { program->path("chimie.rtf") };
        program->inDialog([this](QDialog &) {
            QVERIFY(program->click("OptionRTF"));
            QVERIFY(program->click("OptionWord6"));
            QVERIFY(!program->find<QRadioButton>("OptionHTML")->isChecked());
            QVERIFY(program->click("UnSujet"));
            QVERIFY(program->click("Exporter"));
            QCOMPARE(messages(), QStringList("Vous devez sélectionner le(s) terme(s) à exporter."));
            QVERIFY(program->click("OptionTout"));
            QVERIFY(program->click("Exporter")); // closes the window
        });
        QVERIFY(program->click("MenuBaseExporter"));
        QVERIFY(program->fileText("chimie.rtf").startsWith("{\\rtf"));
        QCOMPARE(program->host.fileQuestions.last().title, "Exporter un sujet du Glossaire");
        program->inDialog([this](QDialog &dialog) {
            QVERIFY(program->find<QRadioButton>("OptionRTF")->isChecked());
            QVERIFY(program->find<QRadioButton>("OptionWord6")->isChecked());
            dialog.reject();
        });
        QVERIFY(program->click("MenuBaseExporter"));
    }

    void whatIsExportedAsTextCanBeImported()
    {
        program->host.files = { program->path("essai.bis.txt"), program->path("essai.bis.txt"), QString() };
        program->inDialog([this](QDialog &) {
            QVERIFY(program->click("OptionTXT"));
            QVERIFY(program->click("Exporter"));
        });
        QVERIFY(program->click("MenuBaseExporter"));
        QVERIFY(!program->click("MenuBaseImporter")); // a glossary is open
        program->host.answers = { Answer::Yes, Answer::No };
        QVERIFY(program->session().close(Kind::Glossaire));

        program->inDialog([this](QDialog &) { QVERIFY(program->click("Importer")); });
        QVERIFY(program->click("MenuBaseImporter"));
        QCOMPARE(glossaire().sujets(), QStringList({ "CHIMIE", "DIVERS", "TEMPS" }));
        QCOMPARE(
            glossaire().terme(*glossaire().find("1.5 <b>", "DIVERS")).definition.text(), "Nombre \"réel\"");
        // It has no file yet.
        QCOMPARE(program->find<QLabel>("TitreGlossaire")->text(), program->path("ESSAI.GLO"));
        QVERIFY(!program->session().save(Kind::Glossaire));
        QVERIFY(!FileExists(program->path("ESSAI.GLO")));
    }

    void importsWordsBeforeColons()
    {
        QVERIFY(writeFile(program->path("mots.txt"), "Octet : Huit bits.\r\nou plus\r\n"));
        program->host.answers = { Answer::Yes, Answer::No };
        QVERIFY(program->session().close(Kind::Glossaire));
        program->host.files = { program->path("mots.txt") };
        program->inDialog([this](QDialog &) {
            QVERIFY(!program->fill("TextSujet", "Divers"));
            QVERIFY(program->click("OptionDeuxPoints"));
            QVERIFY(program->click("Importer"));
            QCOMPARE(program->host.errors.takeLast(),
                "Vous devez saisir un sujet. Car celui-ci n'est pas détecter dans le fichier importé");
            QVERIFY(program->fill("TextSujet", "Informatique"));
            QVERIFY(program->click("Importer"));
        });
        QVERIFY(program->click("MenuBaseImporter"));
        QCOMPARE(glossaire().terme(*glossaire().find("Octet", "Informatique")).definition.text(),
            "Huit bits. ou plus");
    }
};

QTEST_MAIN(TestGlossaireWindows)
#include "tst_glossairewindows.moc"
