#include "tests/support/references.h"

#include <QComboBox>
#include <QLabel>

using namespace velmo;

class TestChercherBiblio : public QObject
{
    Q_OBJECT

    std::unique_ptr<ProgramWithReferences> program;

    QStringList results() { return program->rows("ListeReference"); }
    QString shown() { return program->find<QPlainTextEdit>("TextReference")->toPlainText(); }
    void searchAuthor(const QString &author)
    {
        if (!program->find<QAbstractButton>("CheckAuteur")->isChecked())
            QVERIFY(program->click("CheckAuteur"));
        QVERIFY(program->fill("ChercherBiblio/TextAuteur", author));
        QVERIFY(program->click("Rechercher"));
    }

private slots:
    void init()
    {
        program = std::make_unique<ProgramWithReferences>();
        QVERIFY(program->click("MenuBiblioRechercheRef"));
    }
    void cleanup() { program.reset(); }

    void resultsAreRecords();
    void followsTheBibliography();
    void typedTextIsAskedAbout();
    void wholeThemes();
    void remembersCriteria();
    void printsShownOrAll();
};

void TestChercherBiblio::resultsAreRecords()
{
    searchAuthor(" martin ");
    QCOMPARE(results(), QStringList({ "[Martin 98] : Art", "[Martin 98] : Eau" }));
    program->clickRow("ListeReference", 1);
    QVERIFY(shown().contains("Les rivières"));
    QCOMPARE(program->text("BiblioForm/TextTitre"), "Les rivières");
    program->clickRow("ListBibliographique", 0);
    QVERIFY(program->text("BiblioForm/TextTitre") != "Les rivières");
    program->clickRow("ListeReference", 1); // chosen already
    QCOMPARE(program->text("BiblioForm/TextTitre"), "Les rivières");
    program->clickRow("ListeReference", 0);
    QCOMPARE(program->text("BiblioForm/TextTitre"), "Les couleurs");
}

void TestChercherBiblio::followsTheBibliography()
{
    searchAuthor("Martin");
    program->clickRow("ListeReference", 1);
    auto *themes = program->find<QComboBox>("LesThemes");
    QCOMPARE(themes->currentText(), "Tous...");
    themes->setCurrentText("Art");
    for (const int years : { 2, 1 }) { // without the theme, and with it again
        QVERIFY(program->click("CheckTheme"));
        QCOMPARE(program->find<QComboBox>("LesAnnees")->count(), years);
    }
    themes->setCurrentText("Eau");

    program->host.inputs = { "Fleuves" };
    QVERIFY(program->click("MenuBiblioRenommeTheme"));
    QCOMPARE(results(), QStringList({ "[Martin 98] : Art", "[Martin 98] : Fleuves" }));
    QCOMPARE(themes->currentText(), "Tous..."); // "Eau" is no longer listed
    QVERIFY(shown().contains("Fleuves"));

    program->host.answers = { Answer::Yes };
    QVERIFY(program->click("SupprimeBiblio"));
    QCOMPARE(results(), QStringList("[Martin 98] : Art"));
    QCOMPARE(program->find<QLabel>("ChercherBiblio/NombreRef")->text(), "1");
    QCOMPARE(shown(), "");
    QVERIFY(!program->click("ChercherBiblio/Imprimer"));

    program->host.answers = { Answer::Yes, Answer::No };
    QVERIFY(program->click("MenuBaseFermer"));
    QVERIFY(!program->session().biblio());
    QVERIFY(!program->find("ChercherBiblio"));
}

// What stands in the bibliography's fields and was not added yet is no price for a look at a result.
void TestChercherBiblio::typedTextIsAskedAbout()
{
    searchAuthor("Martin");
    QVERIFY(program->fill("BiblioForm/TextTitre", "Été"));
    program->host.answers = { Answer::No };
    program->clickRow("ListeReference", 1);
    QCOMPARE(program->host.answers.size(), 0);
    QVERIFY(shown().contains("Les rivières"));
    QCOMPARE(program->text("BiblioForm/TextTitre"), "Été");
}

void TestChercherBiblio::wholeThemes()
{
    searchAuthor("Durand");
    program->fill("ChercherBiblio/TextAuteur", " ");
    program->host.answers = { Answer::No };
    QVERIFY(program->click("Rechercher")); // the empty criterion does not count
    QCOMPARE(results(), QStringList("[Durand 99] : Eau")); // as it was
    program->host.answers = { Answer::Yes };
    QVERIFY(program->click("Rechercher"));
    QCOMPARE(results().size(), 3);

    QVERIFY(program->click("CheckTheme"));
    QVERIFY(program->click("Rechercher"));
    QCOMPARE(program->host.messages.last(),
        "Aucune référence bibliographique, de la base en cours, ne correspond aux critères de recherche "
        "donnés.");
    QVERIFY(!program->click("ChercherBiblio/Exporter"));
}

void TestChercherBiblio::remembersCriteria()
{
    QVERIFY(program->click("CheckAnnee"));
    QVERIFY(program->click("CheckTheme"));
    QVERIFY(program->click("ChercherBiblio/Annuler"));
    program->host.answers = { Answer::Yes };
    QVERIFY(program->restart());
    QVERIFY(program->session().open(Kind::Biblio, program->path("refs.BIB")));
    QVERIFY(program->click("MenuBiblioRechercheRef"));
    QVERIFY(program->find<QAbstractButton>("CheckAnnee")->isChecked());
    QVERIFY(!program->find<QAbstractButton>("CheckTheme")->isChecked());
    // No reference has an ISBN.
    QVERIFY(!program->find("CheckISBN")->isEnabled());
    QVERIFY(program->click("Rechercher"));
    QCOMPARE(results().size(), 2); // of 1998, the first year
}

// Without a printer the job goes into a PDF file.
void TestChercherBiblio::printsShownOrAll()
{
    searchAuthor("Martin");
    program->clickRow("ListeReference", 0);
    program->host.answers = { Answer::Cancel };
    QVERIFY(program->click("ChercherBiblio/Imprimer"));
    QVERIFY(program->host.fileQuestions.isEmpty());

    program->host.answers = { Answer::Yes };
    program->host.files = { program->path("resultats.pdf") };
    QVERIFY(program->click("ChercherBiblio/Imprimer"));
    QVERIFY(readFile(program->path("resultats.pdf"))->startsWith("%PDF"));
}

QTEST_MAIN(TestChercherBiblio)
#include "tst_chercherbiblio.moc"
