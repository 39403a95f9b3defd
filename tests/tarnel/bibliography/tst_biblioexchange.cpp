#include "common/gui/application/application.h"
#include "tarnel/bibliography/biblioexchange.h"
#include "tests/support/bibliouser.h"
#include "tests/support/fulldisk.h"

#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPlainTextEdit>

using namespace tarnel;

// The export window, the window of separated values and the models editor, in the composer.
class BiblioExchangeTest : public QObject
{
    Q_OBJECT

    std::unique_ptr<BiblioUser> user;

    void inWindow(const QString &command, const std::function<void(QDialog &)> &act)
    {
        user->inDialog(act);
        QVERIFY(user->click(command));
    }
    QString current(const QString &box) { return user->find<QComboBox>(box)->currentText(); }
    QPlainTextEdit &modeleText() { return *user->find<QPlainTextEdit>("TexteModele"); }
    QString storedModele(const QString &name)
    {
        for (const ModeleRecord &modele : must(user->base().modeles().all()))
            if (modele.nom == name)
                return modele.texte;
        return "<missing>";
    }
    std::vector<ReferenceRecord> imported()
    {
        const auto theme = must(user->base().themes().find(user->first, Domain::Bibliographie, "DIVERS"));
        return must(user->base().references().ofTheme(theme.value_or(0)));
    }
    void importText(const QString &text, const std::function<void(QDialog &)> &act)
    {
        QVERIFY(writeFile(user->path("lu.txt"), encodeText(text)));
        user->host.files = { user->path("lu.txt") };
        user->inDialog(act);
        showBiblioImport(user->document());
    }

private slots:
    void init() { user = std::make_unique<BiblioUser>(); }
    void cleanup()
    {
        QCOMPARE(user->host.errors, QStringList());
        user.reset();
    }

    void exportsWhatIsChosen()
    {
        const QString description = user->fileText(user->description);
        user->host.files = { user->session().databasePath(), user->description, user->path("choisi.txt") };
        inWindow("MenuDomaineExporterBiblio", [&](QDialog &window) {
            QCOMPARE(user->rows("ListeModele"),
                QStringList({ "Modèle par défaut", "Référence sur 3 caractères", "Référence sur une ligne",
                    "Non défini" }));
            QVERIFY(user->find<QAbstractButton>("OptionUnModele")->isChecked());
            QVERIFY(user->click("OptionTXT") && user->click("UneRef"));
            user->choose("ListeThemeBiblio", "Histoire");
            user->choose("ListeModele", "Non défini");
            QCOMPARE(user->rows("ListeBibliographie"), QStringList({ "[AFNOR 95]", "[Dupont 98]" }));
            QVERIFY(user->click("Exporter"));
            QCOMPARE(
                user->host.messages, QStringList("Vous devez sélectionner le(s) référence(s) à exporter."));
            QVERIFY(user->host.fileQuestions.isEmpty());
            user->clickRow("ListeBibliographie", 0);
            QVERIFY(user->click("Exporter"));
            QVERIFY(!window.isVisible());
        });
        QCOMPARE(user->host.fileQuestions.first().proposed, "Histoire.txt");
        QCOMPARE(user->host.messages.size(), 3); // neither file of the base is replaced
        QCOMPARE(user->fileText(user->description), description);
        QCOMPARE(
            user->fileText("choisi.txt"), " \nHISTOIRE \n \n[AFNOR 95]\n\tAFNOR, \n\tZ 44, \n\t1995. \n\n");

        user->host.files = { user->path("choisi.txt"), user->path("aide.rtf") };
        inWindow("MenuDomaineExporterBiblio", [&](QDialog &window) {
            QVERIFY(user->find<QAbstractButton>("OptionTXT")->isChecked());
            const FullDisk full;
            user->click("Exporter");
            user->click("OptionRTF");
            user->click("Exporter");
            QVERIFY(window.isVisible());
        });
        QVERIFY(user->host.errors.takeFirst().startsWith("Erreur pendant l'exportation des données."));
        QVERIFY(user->host.errors.takeFirst().startsWith(
            "Erreur de lecture sur le fichier :  <" + user->path("aide.rtf")));
        QVERIFY(user->fileText("choisi.txt").endsWith("1995. \n\n"));
    }

    void theHelpLineTellsOfTheExport()
    {
        QDialog window;
        QLabel panel(&window);
        panel.setObjectName("PanelAide");
        user->host.files = { user->path("ligne.txt") };
        const auto writeLine = [&](const QString &path) { return ExportFiles{ { path, panel.text() } }; };
        QVERIFY(exportFile({}, { .helpLine = "En cours...", .content = writeLine }, &window));
        QCOMPARE(user->fileText("ligne.txt"), "En cours...");
        QCOMPARE(panel.text(), "");
    }

    void aBaseWithoutReferencesIsRefused()
    {
        std::vector<RecordId> ids;
        must(user->base().references().forEach([&](ReferenceRecord &&each) { ids.push_back(each.id); }));
        for (const RecordId id : ids)
            must(user->base().references().remove(id));
        inWindow("MenuDomaineExporterBiblio", [&](QDialog &) { QVERIFY(user->click("Exporter")); });
        QVERIFY(user->click("MenuEditionRechercher") && user->click("ChercherBiblio/Rechercher"));
        QCOMPARE(user->host.messages,
            QStringList(2, "Il n'existe aucun enregistrement Bibliographie dans la base."));
        QVERIFY(user->host.fileQuestions.isEmpty());
    }

    void choicesStandWhileModelsChange()
    {
        inWindow("MenuDomaineExporterBiblio", [&](QDialog &) {
            user->choose("ListeModele", "Non défini");
            inWindow("Modele", [&](QDialog &) { QCOMPARE(current("ListeModele"), "Modèle par défaut"); });
            user->choose("ListeModele", "Référence sur une ligne");
            QVERIFY(user->click("OptionLesModeles"));
            inWindow("Modele", [&](QDialog &) {
                QCOMPARE(current("ListeModele"), "Référence sur une ligne");
                user->host.inputs = { "A|B", "Copie" };
                QVERIFY(user->click("Renommer") && user->click("EnregistrerSous"));
            });
            QCOMPARE(current("ListeModele"), "A|B");
            QVERIFY(user->rows("ListeModele").contains("Copie"));
            QVERIFY(user->click("OptionTXT"));
            user->host.files = { user->path("tout.txt") };
            QVERIFY(user->click("Exporter"));
        });
        const QString text = user->fileText("tout.txt");
        QVERIFY(text.contains("[AFN 95], (1995), AFNOR, Z 44.\n") && text.contains("[Martin 95]\n"));
        QVERIFY(!text.contains("100%"));
        QVERIFY(user->control<QComboBox>("ListeModeleBiblio")->findText("A|B") >= 0);
    }

    void modelsEditor()
    {
        inWindow("MenuDomaineBiblioModele", [&](QDialog &) {
            QCOMPARE(user->rows("ListeItem").mid(11),
                QStringList(
                    { "<PAYS/VILLE>", "<REF>", "<REF3>", "<REVUE>", "<TITRE>", "<TOME>", "<VOLUME>" }));
            auto *items = user->find<QListWidget>("ListeItem");
            modeleText().setPlainText("ab");
            QTest::mouseClick(modeleText().viewport(), Qt::LeftButton); // behind the text
            QTest::keyClick(&modeleText(), 'c');
            QTest::keyClick(&modeleText(), Qt::Key_Left);
            for (const char *tag : { "<TITRE>", "<REF>" })
                emit items->itemDoubleClicked(items->findItems(tag, Qt::MatchExactly).value(0));
            QCOMPARE(modeleText().toPlainText(), "ab<TITRE><REF>c");

            user->host.inputs
                = { " RÉFÉRENCE sur une ligne ", "référence sur une ligne", "MODÈLE par défaut" };
            QVERIFY(user->click("EnregistrerSous") && user->click("Renommer"));
            QCOMPARE(user->host.messages.size(), 2);
            QCOMPARE(user->host.messages.last(),
                "Le nom du modèle <référence sur une ligne>  est déjà présent. Donnez un autre libellé");
            QVERIFY(user->click("Renommer"));
            QCOMPARE(current("ListeModele"), "MODÈLE par défaut");

            for (const int length : { 255, 256 }) {
                modeleText().setPlainText(' ' + QString(length, 'x') + ' ');
                QVERIFY(user->click("Enregistrer"));
            }
            QVERIFY(user->host.messages.last().contains("255 caractères"));
            modeleText().setPlainText("jamais enregistré");
            user->host.answers = { Answer::No, Answer::No, Answer::Yes };
            user->find<QWidget>("ListeModele")->setFocus();
            user->choose("ListeModele", "Référence sur une ligne");
            QVERIFY(user->click("Fermer"));
            QCOMPARE(
                current("ListeModele") + modeleText().toPlainText(), "MODÈLE par défautjamais enregistré");
            QCOMPARE(modeleText().window()->focusWidget(), &modeleText()); // a letter in the list chooses
            QVERIFY(user->click("Fermer"));
        });
        QCOMPARE(storedModele("MODÈLE par défaut"), QString(255, 'x'));

        inWindow("MenuDomaineBiblioModele", [&](QDialog &) {
            user->host.answers = { Answer::No, Answer::Yes, Answer::Yes, Answer::Yes };
            for (const int left : { 3, 2, 1, 3 }) {
                QVERIFY(user->click("Supprimer"));
                QCOMPARE(user->rows("ListeModele").size(), left);
            }
            QCOMPARE(current("ListeModele"), "Modèle par défaut");

            modeleText().setPlainText("neuf");
            const FullDisk full;
            user->click("Enregistrer");
            user->host.answers = { Answer::Yes }; // to close all the same
        });
        QCOMPARE(std::exchange(user->host.errors, {}).size(), 1);
        QCOMPARE(storedModele("Modèle par défaut").size(), 192);
    }

    void separatedValuesComeBack()
    {
        user->host.files = { user->path("spv.txt") };
        inWindow("MenuDomaineExporterBiblio", [&](QDialog &window) {
            QVERIFY(user->click("OptionSPV"));
            inWindow("Exporter", [&](QDialog &) {
                user->choose("ListeThemeBiblio", "Histoire");
                QVERIFY(user->fill("MaskedEditSeparateur", " ") && user->click("Importer"));
                QVERIFY(user->host.fileQuestions.isEmpty());
                QVERIFY(user->fill("MaskedEditSeparateur", ";") && user->click("Importer"));
            });
            QVERIFY(window.isVisible());
        });

        user->control<QLineEdit>("TextTitreBiblio")->setText("en cours");
        importText(user->fileText("spv.txt"), [&](QDialog &) { QVERIFY(user->click("Importer")); });
        const std::vector<ReferenceRecord> read = imported();
        QCOMPARE(read.size(), size_t(2));
        QVERIFY(read[1]
            == (ReferenceRecord{ .id = read[1].id,
                .document = user->first,
                .theme = read[1].theme,
                .themeLabel = "DIVERS",
                .reference = "[Dupont 98]",
                .titre = "L'eau & {le} feu",
                .volume = "3",
                .pays = "Paris",
                .pages = "240",
                .date = "mai",
                .annee = "1998",
                .nombreTomes = "2",
                .notes = "Un;\n\"deux\"",
                .auteur = "Dupont J.",
                .revue = "Revue",
                .edition = "Seuil",
                .genre = "Essai",
                .langue = "Français",
                .isbn = "2-02",
                .modele = "Modèle par défaut" }));
        QVERIFY(user->themeBox().findText("DIVERS") >= 0);
        QCOMPARE(user->control<QLineEdit>("TextTitreBiblio")->text(), "en cours");
    }

    void separatedValuesKeepTheirBlanks()
    {
        addReference(user->base(), user->first, { .themeLabel = "A", .titre = " Un ", .auteur = "Roux" });
        user->host.files = { user->path("spv.txt") };
        inWindow("MenuDomaineExporterBiblio", [&](QDialog &) {
            QVERIFY(user->click("OptionSPV"));
            inWindow("Exporter", [&](QDialog &) { QVERIFY(user->click("Importer")); });
        });
        QCOMPARE(user->fileText("spv.txt"), "Roux; Un ;;;;;;;;;;;;;\n");
    }

    void aRefusedLineEndsTheImport()
    {
        importText("Jean Dupont;Un;1998;note;surplus\n\nJean Dupont;Deux;1998\nRoux;Trois;0\nSans "
                   "titre\nZola;Jamais",
            [&](QDialog &window) {
                for (const char *item : { "Revue", "Coll", "Pays", "Volume", "MoisJour", "Tome", "Page",
                         "Genre", "Langue", "ISBN" })
                    QVERIFY(user->click(QString("Check") + item));
                QVERIFY(user->click("Importer"));
                QVERIFY(!window.isVisible());
            });
        QStringList read;
        for (const ReferenceRecord &reference : imported())
            read << reference.titre + '/' + reference.annee + '/' + reference.notes;
        QCOMPARE(read, QStringList({ "Un/1998/note", "Deux/1998/", "Trois/0/" }));
        QCOMPARE(imported()[1].reference, "[Jean 98b]");
        QCOMPARE(user->host.messages.size(), 1);
    }

    void aFailedImportChangesNothing()
    {
        importText("Dupont;Un", [&](QDialog &window) {
            user->host.files << user->path("absent.txt");
            const FullDisk full;
            QVERIFY(user->click("Importer") && user->click("Importer"));
            QVERIFY(window.isVisible());
        });
        QCOMPARE(user->host.errors.size(), 2);
        for (const QString &error : std::exchange(user->host.errors, {}))
            QVERIFY2(error.startsWith("Erreur de lecture du fichier <"), qPrintable(error));
        QVERIFY(imported().empty());
        QCOMPARE(user->themeBox().findText("DIVERS"), -1);
    }
};

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    BiblioExchangeTest test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_biblioexchange.moc"
