#include "common/gui/application/application.h"
#include "tests/support/bibliouser.h"

#include <QLineEdit>
#include <QPlainTextEdit>

using namespace tarnel;

class BiblioSearchTest : public QObject
{
    Q_OBJECT

    std::unique_ptr<BiblioUser> user;

    QStringList results() { return user->rows("ListeReference"); }
    QString shown() { return user->find<QPlainTextEdit>("TextReference")->toPlainText(); }
    QString titleInTab() { return user->control<QLineEdit>("TextTitreBiblio")->text(); }
    void search(const QString &criterion, const QString &field, const QString &text)
    {
        QVERIFY(user->click("ChercherBiblio/Check" + criterion));
        QVERIFY(user->fill("ChercherBiblio/" + field, text + '\n'));
    }

private slots:
    void init()
    {
        user = std::make_unique<BiblioUser>();
        QVERIFY(user->click("MenuEditionRechercher"));
    }
    void cleanup()
    {
        QCOMPARE(user->host.errors, QStringList());
        user.reset();
    }

    void criteria()
    {
        const QString dupont = "[Dupont 98] : Histoire", norm = "[AFNOR 95] : Histoire";
        const struct {
            QString criterion, field, text;
            QStringList found;
        } cases[] = {
            { "Auteur", "TextAuteur", "dupont", { dupont, dupont, "[Dupont 98] : Ici : là" } },
            { "Auteur", "TextAuteur", "afn", { norm } },
            { "Norme", "TextNorme", "n", { norm } },
            { "Titre", "TextTitre", "%_ h", { dupont } },
            { "Titre", "TextTitre", "l'EAU", { dupont } },
            { "Cles", "TextMotsCles", "roman || nouvelle && HISTOIRE", { dupont } },
            { "Edition", "TextEdition", "%", {} },
        };
        for (const auto &each : cases) {
            search(each.criterion, each.field, each.text);
            QCOMPARE(results(), each.found);
            QCOMPARE(user->host.messages.size(), each.found.isEmpty());
            QVERIFY(user->click("ChercherBiblio/Check" + each.criterion));
        }
    }

    void aClickShowsThatVeryReference()
    {
        search("Auteur", "TextAuteur", "dupont");
        user->clickRow("ListeReference", 0);
        QCOMPARE(shown(),
            "\t--- THEME : Histoire ---\nREFERENCE : [Dupont 98]\nAUTEUR : Dupont J.\nTITRE : L'eau & {le} "
            "feu\n"
            "REVUE : Revue\nEDITION : Seuil\nPAYS : Paris\nNBRE PAGES : 240\nNBRE TOMES : 2\nGENRE : Essai\n"
            "LANGUE : Français\nVOLUME : 3\nDATE : mai\nANNEE : 1998\nPAGE : 12-15\nISBN : 2-02\nDESCRIPTION "
            ": Un;\n\"deux\"");
        QCOMPARE(titleInTab(), "L'eau & {le} feu");

        auto *title = user->control<QLineEdit>("TextTitreBiblio");
        title->setFocus();
        user->clickRow("ListeReference", 1); // of the other Document
        QVERIFY(shown().contains("100%_ Histoire"));
        QCOMPARE(titleInTab(), "L'eau & {le} feu");
        QCOMPARE(user->mainWindow().focusWidget(), title);

        title->setText("en cours");
        user->clickRow("ListeReference", 0);
        QCOMPARE(titleInTab(), "en cours");
    }

    void themesAreThoseOfTheDocumentInFront()
    {
        QCOMPARE(user->rows("LesThemes"), QStringList({ "Été", "Histoire", "Tous..." }));
        QCOMPARE(user->find<QComboBox>("LesThemes")->currentText(), "Tous...");
        QCOMPARE(user->rows("LesAnnees"), QStringList({ "1995", "1998", "2001" }));
        user->choose("LesThemes", "Été");
        user->show(user->second, Domain::Bibliographie); // has as many themes, one of them another
        QCOMPARE(user->find<QComboBox>("LesThemes")->currentText(), "Tous...");
        user->choose("LesThemes", "Histoire");
        user->show(user->first, Domain::Bibliographie);

        user->show(user->second, Domain::Bibliographie);
        QCOMPARE(user->rows("LesThemes"), QStringList({ "Histoire", "Ici : là", "Tous..." }));
        QCOMPARE(user->find<QComboBox>("LesThemes")->currentText(), "Histoire");
        QCOMPARE(user->rows("LesAnnees"), QStringList({ "1995", "1998", "2001" }));
        QCOMPARE(user->rows("LesISBN"), QStringList("2-02"));

        user->host.answers = { Answer::Yes, Answer::No };
        QVERIFY(user->click("Rechercher"));
        QCOMPARE(results().size(), 3);
        QVERIFY(user->click("Rechercher"));
        QCOMPARE(results().size(), 0);
        QCOMPARE(user->host.messages, QStringList());

        QVERIFY(user->click("ChercherBiblio/Annuler"));
        QVERIFY(user->click("MenuEditionRechercher"));
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        QVERIFY(user->find<QAbstractButton>("CheckTheme")->isChecked());
    }

    void aCorrectedLabelShowsInTheResults()
    {
        search("Auteur", "TextAuteur", "dupont");
        user->clickRow("ListeReference", 0);
        user->clickRow("ListeReference", 1); // of the other Document
        user->control<QComboBox>("TextAuteur")->setEditText("DUPONT J.");
        user->host.answers = { Answer::Yes };
        QVERIFY(user->command("modifier"));
        QVERIFY(shown().contains("AUTEUR : DUPONT J.\nTITRE : 100%_ Histoire"));
    }

    void nothingStaleStays()
    {
        search("Auteur", "TextAuteur", "n");
        QCOMPARE(results().size(), 5);
        user->clickRow("ListeReference", 0);
        user->control<QLineEdit>("MaskAnneeBiblio")->setText("1996");
        user->host.answers = { Answer::Yes, Answer::Yes };
        QVERIFY(user->command("modifier"));
        QCOMPARE(results().first(), "[AFNOR 96] : Histoire");
        QVERIFY(shown().contains("ANNEE : 1996"));
        QVERIFY(user->command("effacer"));
        QCOMPARE(results().size(), 4);
        QCOMPARE(shown(), "");
        QVERIFY(!user->click("ChercherBiblio/Imprimer"));

        user->host.inputs = { "Passé" };
        user->host.answers = { Answer::Yes };
        QVERIFY(user->click("MenuEditionRenommer"));
        QVERIFY(results().contains("[Dupont 98] : Passé"));

        user->host.answers = { Answer::Yes, Answer::Yes };
        QVERIFY(user->click("MenuDocumentSupprimer"));
        QCOMPARE(results(), QStringList({ "[Dupont 98] : Histoire", "[Dupont 98] : Ici : là" }));
        QCOMPARE(user->find<QLabel>("NombreRef")->text(), "2");

        user->host.answers = { Answer::Yes };
        QVERIFY(user->click("MenuBaseFermer"));
        QVERIFY(!user->session().IsBaseOpen());
        QVERIFY(!user->find("ChercherBiblio"));
    }

    void resultsGoOnPaperAndIntoFiles()
    {
        search("Auteur", "TextAuteur", "dupont");
        user->clickRow("ListeReference", 0);
        user->host.answers = { Answer::Yes };
        user->host.files = { user->path("tout.pdf"), user->path("spv.txt") };
        QVERIFY(user->click("ChercherBiblio/Imprimer"));
        QVERIFY(readFile(user->path("tout.pdf"))->startsWith("%PDF"));

        user->inDialog([&](QDialog &) {
            QVERIFY(!user->click("UneRef"));
            QVERIFY(user->click("OptionSPV"));
            QVERIFY(user->click("Valider"));
        });
        QVERIFY(user->click("ChercherBiblio/Exporter"));
        QCOMPARE(user->host.fileQuestions.last().proposed, "Fichier.txt");
        QCOMPARE(user->fileText("spv.txt"),
            "Dupont J.;L'eau & {le} "
            "feu;Revue;Seuil;Paris;3;mai;2;240;1998;Essai;Français;2-02;\"Un;\n\"\"deux\"\"\";\n"
            "Dupont J.;100%_ Histoire;;;;;;;;2001;;;;;\nDupont J.;100%_ Ici : là;;;;;;;;2001;;;;;\n");
    }
};

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    BiblioSearchTest test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_bibliosearch.moc"
