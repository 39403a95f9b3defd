#include "common/core/files.h"
#include "common/documents/bibliography/bibliofile.h"
#include "tests/support/fulldisk.h"
#include "tests/support/tabuser.h"
#include "tests/support/testbase.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QToolBar>
#include <QWheelEvent>

using namespace tarnel;

class BiblioTabTest : public QObject
{
    Q_OBJECT

    std::unique_ptr<TabUser> user;

    QString text(const QString &name)
    {
        auto *box = user->control<QComboBox>(name);
        return box ? box->currentText() : user->control<QLineEdit>(name)->text();
    }
    void type(const QString &theme, const QString &titre, const QString &auteur, const QString &annee)
    {
        user->themeBox().setEditText(theme);
        user->control<QLineEdit>("TextTitre")->setText(titre);
        user->control<QComboBox>("TextAuteur")->setEditText(auteur);
        user->control<QLineEdit>("MaskAnnee")->setText(annee);
    }
    void add(const QString &theme, const QString &titre, const QString &auteur, const QString &annee)
    {
        type(theme, titre, auteur, annee);
        user->command("ajouter");
    }
    void answer(const QString &command, Answer answer)
    {
        user->host.answers = { answer };
        user->command(command);
    }
    std::vector<ReferenceRecord> stored()
    {
        return must(user->base().references().ofDocument(user->document().id()));
    }
    QStringList entries(const QString &name)
    {
        auto *box = user->control<QComboBox>(name);
        box->showPopup();
        box->hidePopup();
        QStringList texts;
        for (int i = 0; i < box->count(); ++i)
            texts << box->itemText(i);
        return texts;
    }
    void import(const std::vector<ReferenceBiblio> &references)
    {
        must(writeFile(user->path("refs.BIB"), writeBibliographie(references)));
        user->host.files = { user->path("refs.BIB") };
        QVERIFY(user->click("MenuDomaineImportBIB"));
    }

private slots:
    void init()
    {
        user = std::make_unique<TabUser>();
        user->show(Domain::Bibliographie);
    }
    void cleanup()
    {
        QCOMPARE(user->host.errors, QStringList());
        user.reset();
    }

    void aPastedLineEndIsABlank()
    {
        add("Flore", "Les plantes\ndes Alpes", "Dupont\n", "1998");
        QCOMPARE(stored().at(0).titre, "Les plantes des Alpes");
        QCOMPARE(stored().at(0).auteur, "Dupont");
        QCOMPARE(stored().at(0).reference, "[Dupont 98]");
    }

    void aDoubleClickAddsOneReference()
    {
        type("Divers", "Les Misérables", "Hugo", "1862");
        const auto *toolbar = user->find<QToolBar>("ToolbarDocument");
        QWidget *button = toolbar->widgetForAction(user->find<QAction>("ToolbarDocument/ajouter"));
        QTest::mouseClick(button, Qt::LeftButton);
        QTest::mouseDClick(button, Qt::LeftButton);
        QTest::mouseRelease(button, Qt::LeftButton);
        QCOMPARE(user->listed(), { "[Hugo 62]" });
    }

    void everyFieldIsStoredAndShownAgain()
    {
        must(user->base().modeles().store("Le mien", "<REF>"));
        emit user->session().modelesChanged();
        const std::pair<QString, QString> typed[] = { { "TextTitreBiblio", " Titre " },
            { "TextAuteurBiblio", "AFNOR" }, { "TextRevueBiblio", "Revue" }, { "TextEditionBiblio", "Seuil" },
            { "TextVolumeBiblio", "12" }, { "TextPaysBiblio", "Paris" }, { "TextPageBiblio", "3-7" },
            { "TextDateBiblio", "mai" }, { "MaskAnneeBiblio", "1998" }, { "TextNbrePageBiblio", "300" },
            { "TextNbreTomeBiblio", "2" }, { "TextGenreBiblio", "Essai" }, { "TextLangueBiblio", "Français" },
            { "TextMotsClesBiblio", "a, b" }, { "TextISBNBiblio", "2-02" } };
        for (const auto &[name, value] : typed)
            QVERIFY(user->fill(name, value));
        QVERIFY(user->fill("TextDescriptionBiblio", "Deux\u00a0:\nlignes"));
        QVERIFY(user->click("CheckNormeBiblio"));
        QCOMPARE(user->control<QLabel>("LabelBiblio_0")->text(), "Norme :");
        user->control<QComboBox>("ListeModeleBiblio")->setCurrentText("Le mien");
        QVERIFY(user->tab().hasTypedChanges());
        QVERIFY(user->command("ajouter"));
        QVERIFY(!user->tab().hasTypedChanges());

        // Nothing of it lingers in the next reference.
        QVERIFY(user->command("nouvelle"));
        QVERIFY(!user->command("modifier"));
        add("Divers", "Nu", "Martin", "");
        const auto rows = stored();
        QCOMPARE(rows.size(), 2u);
        QCOMPARE(rows[0],
            ReferenceRecord({ rows[0].id, rows[0].document, rows[0].theme, "Divers", "[AFNOR 98]", true,
                " Titre ", "12", "Paris", "3-7", "mai", "1998", "300", "2", "a, b", "Deux\u00a0:\nlignes",
                "AFNOR", "Revue", "Seuil", "Essai", "Français", "2-02", "Le mien" }));
        QCOMPARE(rows[1],
            ReferenceRecord({ .id = rows[1].id,
                .document = rows[0].document,
                .theme = rows[0].theme,
                .themeLabel = "Divers",
                .reference = "[Martin]",
                .titre = "Nu",
                .auteur = "Martin" }));

        QVERIFY(user->restart(user->description));
        user->show(Domain::Bibliographie);
        user->select("[AFNOR 98]");
        for (const auto &[name, value] : typed)
            QCOMPARE(text(name), value);
        QCOMPARE(text("ListeModeleBiblio"), "Le mien");
    }

    void theWheelChangesNoModel()
    {
        auto *box = user->control<QComboBox>("ListeModeleBiblio");
        QVERIFY(box->count() > 2);
        box->setCurrentIndex(1);
        QWheelEvent turn({ 5, 5 }, { 5, 5 }, {}, { 0, -120 }, Qt::NoButton, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(box, &turn);
        QCOMPARE(box->currentIndex(), 1);
    }

    void keysFollowAuthorAndYear()
    {
        add("A", "Un", "Dupont", "1998");
        add("A", "Deux", "Dupont", "1998");
        add("B", "Trois", "Dupont", "1998");
        QCOMPARE(user->lists(), "B of 2: [[Dupont 98]] of 1");

        user->themeBox().setEditText("A");
        answer("modifier", Answer::Yes);
        QCOMPARE(
            user->host.questions.last(), "Confirmez-vous la modification de la Référence : [Dupont 98] ?");
        QCOMPARE(user->lists(), "A of 2: [Dupont 98], [Dupont 98b], [[Dupont 98c]] of 3");

        // No gap is closed, not even by a modification.
        user->select("[Dupont 98]");
        user->themeBox().setEditText("Inconnu");
        answer("effacer", Answer::No);
        answer("effacer", Answer::Yes);
        QCOMPARE(
            user->host.questions.last(), "Confirmez-vous la suppression de la Référence : [Dupont 98] ?");
        user->select("[Dupont 98c]");
        type("A", "Changé", "DUPONT", "1998");
        answer("modifier", Answer::Yes);
        QCOMPARE(user->lists(), "A of 2: [Dupont 98b], [[Dupont 98c]] of 2");

        type("A", "Changé", "Adam", "2001");
        answer("modifier", Answer::Yes);
        type("A", "Changé", "Adam, Ève", "2001"); // its own key is not taken
        answer("modifier", Answer::Yes);
        QCOMPARE(user->lists(), "A of 2: [[Adam 01]], [Dupont 98b] of 2");
        user->select("[Dupont 98b]");
        type(
            "A", "Deux", "dupont ; Farge, Arlette", "1998"); // "[Dupont 98]" is free, but the texts cite this
        answer("modifier", Answer::Yes);
        QCOMPARE(user->lists(), "A of 2: [Adam 01], [[Dupont 98b]] of 2");

        user->select("[Dupont 98b]");
        for (const QString theme : { "B", "A" }) { // the texts cite it
            user->themeBox().setEditText(theme);
            answer("modifier", Answer::Yes);
            QVERIFY2(user->lists().contains("[[Dupont 98b]]"), qPrintable(user->lists()));
        }
    }

    void aModificationCorrectsTheLetterCaseOfLabels()
    {
        const QStringList names{ "TextAuteur", "TextRevue", "TextEdition", "TextGenre", "TextLangue" };
        const auto typeLabels = [&](const QString &label) {
            for (const QString &name : names)
                user->control<QComboBox>(name)->setEditText(label);
        };
        const auto shown = [&] {
            QSet<QString> labels;
            for (const QString &name : names)
                labels << text(name) << entries(name).join('|');
            return labels;
        };
        const RecordId first = user->document().id();
        for (const char *annee : { "1998", "1999" }) {
            type("A", "T", {}, annee);
            typeLabels("émile");
            user->command("ajouter");
        }
        user->newDocument("Autre");
        user->show(Domain::Bibliographie);
        type("A", "T", {}, {});
        typeLabels("ÉMILE"); // a new reference takes the label that is there
        user->command("ajouter");
        QCOMPARE(shown(), QSet<QString>{ "émile" });

        user->show(first, Domain::Bibliographie);
        typeLabels("Émile");
        answer("modifier", Answer::Yes);
        QCOMPARE(shown(), QSet<QString>{ "Émile" });
        QCOMPARE(user->lists(), "A of 1: [émile 98], [[émile 99]] of 2");
        QCOMPARE(stored().front().auteur, "Émile");
        user->workspace().activate(*user->workspace().windows().back());
        QCOMPARE(shown(), QSet<QString>{ "Émile" });
    }

    void theKeyShowsWhenTheFieldIsLeft()
    {
        user->mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&user->mainWindow()));
        add("A", "Un", "Dupont", "1998");
        user->command("nouvelle");
        user->fill("TextAuteurBiblio", "J. Dupont");
        user->fill("MaskAnneeBiblio", "19x987");
        QCOMPARE(text("TextRefBiblio"), "[Dupont]");
        user->duringWork([this] {
            user->control("TextTitre")->setFocus();
            QCOMPARE(text("TextRefBiblio"), "[Dupont]");
        });
        user->control("MaskAnnee")->setFocus();
        user->control("TextTitre")->setFocus();
        QCOMPARE(text("MaskAnnee"), "1998");
        QCOMPARE(text("TextRefBiblio"), "[Dupont 98b]");
    }

    void refusalsWriteNothing_data()
    {
        QTest::addColumn<QStringList>("typed"); // theme, title, author
        QTest::addColumn<bool>("isNorme");
        QTest::addColumn<QString>("message");
        const auto row = [](const char *name, QStringList typed, bool isNorme, QString message) {
            QTest::newRow(name) << typed << isNorme << message;
        };
        row("title", { "", "", "" }, false, "Vous devez saisir le Titre de la bibliographie");
        row("author", { "B", " ", " " }, false, "Vous devez saisir l'Auteur de la bibliographie");
        row("norm", { "B", "T", "" }, true, "Vous devez saisir la Norme de la bibliographie");
        row("theme", { " ", "T", "Martin" }, false, "Vous devez saisir le libellé du Thème");
    }
    void refusalsWriteNothing()
    {
        QFETCH(QStringList, typed);
        QFETCH(bool, isNorme);
        QFETCH(QString, message);
        add("A", "Un", "Dupont", "1998");
        const auto before = stored();
        type(typed[0], typed[1], typed[2], "2000");
        user->control<QCheckBox>("CheckNorme")->setChecked(isNorme);
        user->command("ajouter");
        user->command("modifier");
        QCOMPARE(user->host.messages, QStringList({ message, message }));
        QCOMPARE(stored(), before);
        QCOMPARE(user->lists(), typed[0] + " of 1: [[Dupont 98]] of 1");
    }

    void noAndFailuresLeaveBaseAndFields()
    {
        add("A", "Un", "Dupont", "1998");
        const auto before = stored();
        type("B", "Deux", "Martin", "2000");
        answer("modifier", Answer::No);
        answer("modifier", Answer::Cancel);
        {
            const FullDisk full;
            for (const char *command : { "ajouter", "modifier", "effacer" }) {
                answer(command, Answer::Yes);
                QCOMPARE(std::exchange(user->host.errors, {}).size(), 1);
            }
        }
        QCOMPARE(stored(), before);
        QCOMPARE(entries("TextAuteur"), QStringList("Dupont"));
        QCOMPARE(must(user->base().themes().listInBase(Domain::Bibliographie)).size(), 1u);
        QCOMPARE(text("TextTitre") + text("TextAuteur"), "DeuxMartin");
    }

    void choiceListsKnowTheOtherDocuments()
    {
        const RecordId first = user->document().id();
        add("A", "Un", "Martin", "1998");
        user->newDocument("Autre");
        user->show(Domain::Bibliographie);
        for (const char *auteur : { "Zola", "émile", "martin" })
            add("A", "T", auteur, "1998");
        const QStringList authors{ "émile", "Martin", "Zola" };
        QCOMPARE(entries("TextAuteur"), authors);
        user->show(first, Domain::Bibliographie);
        user->control<QComboBox>("TextAuteur")->setEditText("en cours");
        QCOMPARE(entries("TextAuteur"), authors);
        QCOMPARE(text("TextAuteur"), "en cours");
    }

    void anImportKeepsWhatIsTypedAndOddYears()
    {
        user->control<QLineEdit>("TextTitre")->setText("En cours");
        std::vector<ReferenceBiblio> references{ { .theme = "A",
                                                     .reference = "[Dupont 00a]",
                                                     .auteurs = "Dupont",
                                                     .titre = "T",
                                                     .annee = "1999-2000" },
            { .theme = "A", .auteurs = "Sans titre" } };
        for (int i = 0; i < 2500; ++i) // more authors than a list reads unasked
            references.push_back({ .theme = "B", .auteurs = "N" + QString::number(i), .titre = "T" });
        import(references);
        QCOMPARE(user->host.messages,
            QStringList("Vous devez saisir le Titre de la bibliographie\nRéférence non importée : n° 2"));
        QCOMPARE(user->lists(), "A of 2: [Dupont 00a] of 1");
        QCOMPARE(text("TextTitre"), "En cours");
        QCOMPARE(entries("TextAuteur").size(), 2501);

        user->host.answers = { Answer::Yes }; // what is typed may go
        user->select("[Dupont 00a]");
        user->fill("TextTitreBiblio", "Changé");
        answer("modifier", Answer::Yes);
        const ReferenceRecord modified = stored().front();
        QCOMPARE(modified.reference + modified.annee + modified.titre, "[Dupont 00a]1999-2000Changé");
    }
};

QTEST_MAIN(BiblioTabTest)
#include "tst_bibliotab.moc"
