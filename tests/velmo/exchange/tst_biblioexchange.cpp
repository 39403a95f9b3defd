#include "tests/support/references.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>

using namespace velmo;

// References on their way out of the notebook and in again, through the windows for it.
class TestBiblioExchange : public QObject
{
    Q_OBJECT

    std::unique_ptr<ProgramWithReferences> program;

private slots:
    void init() { program = std::make_unique<ProgramWithReferences>(); }
    void cleanup() { program.reset(); }

    void exportsWhatIsChosen();
    void refusesBeforeAskingForAFile();
    void failedExportStaysOpen();
    void looks();
    void helpProject();
    void remembersFormatAndModel();
    void separatedValuesComeBack();
    void importRefuses();
    void exportsResults();
    void printsIntoFiles();
};

void TestBiblioExchange::exportsWhatIsChosen()
{
    program->host.files = { program->path("tout.txt"), program->path("choisi.txt") };
    program->inDialog([&](QDialog &) {
        QVERIFY(program->click("OptionTXT"));
        QVERIFY(program->click("Exporter"));
    });
    QVERIFY(program->click("MenuBaseExporter"));
    const QString all = program->fileText("tout.txt");
    for (const QString title : { "Les couleurs", "Les rivières", "Le \"vieux\" pont ; récit" })
        QCOMPARE(all.count(title), 1);

    program->inDialog([&](QDialog &) {
        QVERIFY(program->click("UneRef"));
        program->find<QComboBox>("ListeTheme")->setCurrentIndex(1);
        program->clickRow("ListDesReferences", 1);
        QVERIFY(program->click("Exporter"));
    });
    QVERIFY(program->click("MenuBaseExporter"));
    const QString chosen = program->fileText("choisi.txt");
    QVERIFY(chosen.contains("Les rivières"));
    QVERIFY(!chosen.contains("pont"));
    QVERIFY(!chosen.contains("Les couleurs"));
}

void TestBiblioExchange::refusesBeforeAskingForAFile()
{
    program->inDialog([&](QDialog &window) {
        QVERIFY(program->click("UneRef"));
        QVERIFY(program->click("OptionTout"));
        QVERIFY(program->click("OptionTout"));
        QVERIFY(program->click("Exporter"));
        QVERIFY(window.isVisible());
        QVERIFY(program->click("ExporterBibForm/Annuler"));
    });
    QVERIFY(program->click("MenuBaseExporter"));
    QCOMPARE(program->host.messages, QStringList("Vous devez sélectionner le(s) référence(s) à exporter."));
    QVERIFY(program->host.fileQuestions.isEmpty());
}

void TestBiblioExchange::failedExportStaysOpen()
{
    const QString whileExporting = "Erreur pendant l'exportation des données.";
    const std::pair<QString, QString> sentences[]
        = { { "OptionHTML", whileExporting }, { "OptionTXT", whileExporting },
              { "OptionRTF",
                  "Erreur d'ouverture du fichier <" + program->path("absent/refs.htm")
                      + "> ,exportation impossible" },
              { "OptionWord6", "Erreur de récupération des données, exportation impossible" },
              { "OptionSPV", whileExporting } };
    for (const auto &sentence : sentences) {
        program->host.files = { program->path("absent/refs.htm") };
        program->inDialog([&](QDialog &window) {
            QVERIFY(program->click(sentence.first));
            if (sentence.first == "OptionSPV")
                program->inDialog([&](QDialog &) { QVERIFY(program->click("Importer")); });
            QVERIFY(program->click("Exporter"));
            QVERIFY(window.isVisible());
            QVERIFY(!QGuiApplication::overrideCursor());
        });
        QVERIFY(program->click("MenuBaseExporter"));
        QCOMPARE(program->host.errors.size(), 1);
        const QString error = program->host.errors.takeFirst();
        QVERIFY2(error.startsWith(sentence.second + '\n') && error.contains("refs.htm"), qPrintable(error));
    }
    QCOMPARE(program->session().lastHtmlExport, "");
}

// The lists to choose from are pale, and each window has its picture.
void TestBiblioExchange::looks()
{
    const auto check = [](QDialog &window) {
        QVERIFY2(!window.findChild<QLabel *>("Image1")->pixmap().isNull(), qPrintable(window.objectName()));
        for (const QWidget *list :
            window.findChildren<QWidget *>(QRegularExpression("^(List|Les(Th|IS|An))")))
            QCOMPARE(list->palette().color(QPalette::Active, QPalette::Base), QColor(255, 255, 224));
    };
    for (const QString command : { "MenuBaseExporter", "MenuBaseImprimer", "MenuBiblioModele" }) {
        program->inDialog(check);
        QVERIFY(program->click(command));
    }
    QVERIFY(program->click("MenuBiblioRechercheRef"));
    check(*program->find<QDialog>("ChercherBiblio"));
}

// The project and the list beside a topic file are not overwritten without a question.
void TestBiblioExchange::helpProject()
{
    QVERIFY(writeFile(program->path("cours.hpj"), "ancien"));
    program->host.files
        = { program->path("cours.rtf"), program->path("neuf.hpj"), program->path("neuf.rtf") };
    program->host.answers = { Answer::No };
    program->inDialog([&](QDialog &) {
        QVERIFY(program->click("OptionRTF"));
        QVERIFY(program->click("OptionAideEdit"));
        QVERIFY(program->click("Exporter"));
    });
    QVERIFY(program->click("MenuBaseExporter"));
    QCOMPARE(program->fileText("cours.hpj"), "ancien");
    QVERIFY(!FileExists(program->path("cours.rtf")));
    QCOMPARE(program->host.messages.size(), 1); // no topic file can be called so
    QVERIFY(program->fileText("neuf.rtf").contains("rivi"));
    QVERIFY(FileExists(program->path("neuf.hpj")) && FileExists(program->path("neuf.lst")));
}

void TestBiblioExchange::remembersFormatAndModel()
{
    QString model;
    program->inDialog([&](QDialog &window) {
        QVERIFY(program->find<QAbstractButton>("OptionUnModele")->isChecked());
        QVERIFY(program->click("OptionRTF"));
        QVERIFY(program->click("OptionWord6"));
        auto *models = program->find<QComboBox>("ExporterBibForm/ListeModele");
        models->setCurrentIndex(2);
        model = models->currentText();
        window.reject();
    });
    QVERIFY(program->click("MenuBaseExporter"));
    program->host.answers = { Answer::Yes };
    QVERIFY(program->restart());
    QVERIFY(program->session().open(Kind::Biblio, program->path("refs.BIB")));
    program->host.files = { program->path("refs.rtf") };
    program->inDialog([&](QDialog &) {
        QVERIFY(program->find<QAbstractButton>("OptionWord6")->isChecked());
        QCOMPARE(program->find<QComboBox>("ExporterBibForm/ListeModele")->currentText(), model);
        QVERIFY(program->click("Exporter"));
    });
    QVERIFY(program->click("MenuBaseExporter"));
    QCOMPARE(program->session().lastRtfExport, program->path("refs.rtf"));
}

void TestBiblioExchange::separatedValuesComeBack()
{
    program->host.files = { program->path("eau.bis.txt") };
    program->inDialog([&](QDialog &outer) {
        program->inDialog([&](QDialog &) {
            program->find<QComboBox>("ImporterBiblio/ListeTheme")->setCurrentIndex(1);
            QVERIFY(program->click("Importer"));
        });
        QVERIFY(program->click("OptionSPV"));
        QVERIFY(program->click("ExporterBibForm/Exporter"));
        QVERIFY(outer.isVisible());
        outer.reject();
    });
    QVERIFY(program->click("MenuBaseExporter"));
    QVERIFY(!program->click("MenuBaseImporter")); // a bibliography is open
    program->host.answers = { Answer::Yes };
    QVERIFY(program->click("MenuBaseFermer"));

    program->host.files = { program->path("eau.bis.txt") };
    program->inDialog([&](QDialog &) {
        QVERIFY(program->fill("TextTheme", "Lu"));
        QVERIFY(program->click("Importer"));
    });
    QVERIFY(program->click("MenuBaseImporter"));
    QVERIFY(program->session().biblio());
    QCOMPARE(program->rows("ListBibliographique"),
        QStringList({ "[Durand 99]   Le \"vieux\" pont ; récit", "[Martin 98]   Les rivières" }));

    // It has no file yet: the first save asks where, beginning beside the source.
    QVERIFY(program->biblio().isModified());
    QCOMPARE(program->biblio().path(), program->path("eau.BIB"));
    program->host.files = { program->path("neuf.BIB") };
    QVERIFY(program->click("MenuBaseSauver"));
    QCOMPARE(program->host.fileQuestions.last().proposed, program->path("eau.BIB"));
    QVERIFY(FileExists(program->path("neuf.BIB")));
}

void TestBiblioExchange::importRefuses()
{
    program->host.answers = { Answer::Yes };
    QVERIFY(program->click("MenuBaseFermer"));
    QVERIFY(writeFile(program->path("vide.txt"), "\n \n"));
    program->inDialog([&](QDialog &window) {
        QVERIFY(program->fill("MaskedEditSeparateur", " "));
        QVERIFY(program->click("Importer"));
        auto *separator = program->find<QLineEdit>("MaskedEditSeparateur");
        QTest::keyClicks(separator, ",;"); // each takes the place of the one before
        QCOMPARE(separator->text(), ";");
        QVERIFY(program->fill("TextTheme", " "));
        QVERIFY(program->click("Importer"));
        QVERIFY(program->host.fileQuestions.isEmpty());
        QCOMPARE(program->host.messages.size(), 2);

        QVERIFY(program->fill("TextTheme", "Lu"));
        program->host.files = { program->path("absent.txt"), program->path("vide.txt") };
        QVERIFY(program->click("Importer"));
        QCOMPARE(program->host.errors.size(), 1);
        QVERIFY(program->click("Importer"));
        QCOMPARE(program->host.messages.size(), 3);
        QVERIFY(window.isVisible());
        window.reject();
    });
    QVERIFY(program->click("MenuBaseImporter"));
    QVERIFY(!program->session().biblio());
}

void TestBiblioExchange::exportsResults()
{
    QVERIFY(program->click("MenuBiblioRechercheRef"));
    QVERIFY(program->click("CheckTheme"));
    QVERIFY(program->click("CheckTitre"));
    QVERIFY(program->fill("ChercherBiblio/TextTitre", "les"));
    QVERIFY(program->click("Rechercher"));
    program->biblio().remove(*program->biblio().find("[Martin 98]", "Art"));

    program->host.files = { program->path("trouve.txt"), program->path("trouve.htm") };
    program->host.answers = { Answer::No };
    program->inDialog([&](QDialog &) {
        QVERIFY(program->click("OptionSPV"));
        QVERIFY(program->click("Valider"));
    });
    QVERIFY(program->click("ChercherBiblio/Exporter"));
    QCOMPARE(program->fileText("trouve.txt"), "Martin;Les rivières;;;;;;;1998;;;\n");
    program->inDialog([&](QDialog &) {
        QVERIFY(!program->click("UneRef"));
        QVERIFY(program->click("Valider"));
    });
    QVERIFY(program->click("ChercherBiblio/Exporter"));
    const QString page = program->fileText("trouve.htm");
    QVERIFY(page.contains("Les rivi&egrave;res") && !page.contains("couleurs"));
}

void TestBiblioExchange::printsIntoFiles()
{
    program->host.files = { program->path("refs.txt"), program->path("refs.pdf") };
    program->inDialog([&](QDialog &window) {
        QVERIFY(program->click("UneRef"));
        QVERIFY(program->click("Imprimer")); // nothing is selected
        QVERIFY(program->host.fileQuestions.isEmpty());
        QVERIFY(program->click("OptionTout"));
        QVERIFY(program->click("VersFichier"));
        QVERIFY(program->click("Imprimer"));
        QVERIFY(program->click("VersImprimante"));
        QVERIFY(program->click("Imprimer"));
        QVERIFY(window.isVisible());
        window.reject();
    });
    QVERIFY(program->click("MenuBaseImprimer"));
    QVERIFY(program->fileText("refs.txt").startsWith(" \nART\n \n \n"));
    QVERIFY(readFile(program->path("refs.pdf"))->startsWith("%PDF"));
}

QTEST_MAIN(TestBiblioExchange)
#include "tst_biblioexchange.moc"
