#include "common/documents/glossary/glossaire.h"
#include "common/documents/glossary/glossairefile.h"
#include "tests/support/fulldisk.h"
#include "tests/support/glossaryuser.h"

#include <QRandomGenerator>

using namespace tarnel;

class GlossaireTabTest : public QObject
{
    Q_OBJECT

    std::unique_ptr<GlossaryUser> user;

    void doubleClick(const QString &word)
    {
        QPlainTextEdit &field = user->definition();
        QTextCursor place(field.document());
        place.setPosition(int(field.toPlainText().indexOf(word) + 1));
        const QPoint point = field.cursorRect(place).center();
        QTest::mouseDClick(field.viewport(), Qt::LeftButton, {}, point);
        QTest::mouseRelease(field.viewport(), Qt::LeftButton, {}, point);
        QTest::qWait(QApplication::doubleClickInterval() + 50);
    }

private slots:
    void init() { user = std::make_unique<GlossaryUser>(); }
    void cleanup()
    {
        QCOMPARE(user->host.errors, QStringList());
        user.reset();
    }

    void aPastedLineEndIsABlank()
    {
        user->add("Botanique\n", "sépale\n", "Pièce du calice");
        QCOMPARE(user->stored(), QStringList("Botanique/sépale=Pièce du calice"));
    }

    void aDayInTwoDocuments()
    {
        const RecordId first = user->document().id();
        QVERIFY(!user->command("modifier") && !user->command("effacer"));
        user->control<QCheckBox>("CheckLettreMaj")->setChecked(true);
        user->add(" Botanique ", " sépale ", "Pièce\u00a0du calice\nd'une fleur", "Français");
        user->control<QCheckBox>("CheckLettreMaj")->setChecked(false);
        user->add("Botanique", "Pétale", "Pièce de la corolle", "FRANÇAIS");
        QCOMPARE(user->lists(), "Botanique of 1: [Pétale], sépale of 2");
        QCOMPARE(user->langue().currentText(), "Français");
        QCOMPARE(user->langue().count(), 1);
        QVERIFY(!user->tab().hasTypedChanges());

        user->newDocument("Autre");
        user->show(Domain::Glossaire);
        QCOMPARE(user->langue().currentText(), "");
        user->add("Botanique", "Pétale", "Ailleurs");
        user->show(first, Domain::Glossaire);

        // Modify moves the term and never changes its word.
        user->type("Fleurs", "autre mot", "Changée");
        for (const Answer refusal : { Answer::No, Answer::Cancel })
            user->answer("modifier", refusal);
        QCOMPARE(user->host.questions.last(), "Confirmez-vous la modification du Terme : Pétale ?");
        QCOMPARE(user->lists(), "Fleurs of 1: [Pétale], sépale of 2");
        user->show(Domain::Zozi);
        user->show(Domain::Glossaire);
        QCOMPARE(user->word().text(), "autre mot");
        user->langue().setEditText("français");
        user->answer("modifier", Answer::Yes);
        QCOMPARE(user->langue().currentText(), "français");
        QCOMPARE(user->lists(), "Fleurs of 2: [Pétale] of 1");
        QCOMPARE(user->word().text(), "Pétale");

        user->add("Fleurs", "tige", "À effacer");
        user->themeBox().setEditText("Botanique");
        user->answer("effacer", Answer::No);
        QCOMPARE(user->host.questions.last(), "Confirmez-vous la suppression du Terme : tige ?");
        user->answer("effacer", Answer::Yes);
        QCOMPARE(user->listed(), QStringList("Pétale"));
        QVERIFY(!user->command("effacer"));

        user->pickDocumentNext(0);
        QVERIFY(user->restart(user->description));
        user->show(first, Domain::Glossaire);
        QCOMPARE(user->stored(),
            QStringList({ "Botanique/sépale=Pièce\u00a0du calice\nd'une fleur", "Fleurs/Pétale=Changée" }));
        user->select("sépale");
        QVERIFY(user->control<QCheckBox>("CheckLettreMaj")->isChecked());
        QVERIFY(!user->control<QCheckBox>("CheckMajuscule")->isChecked());
        QCOMPARE(user->langue().currentText(), "français");
    }

    void refusalsWriteNothing_data()
    {
        QTest::addColumn<QString>("command");
        QTest::addColumn<QString>("sujet");
        QTest::addColumn<QString>("word");
        QTest::addColumn<QString>("message");
        const QString noSujet = "Vous devez saisir le libellé du Sujet pour effectuer un ajout";
        const QString exists = "Ajout impossible, le terme est déjà existant.";
        const auto row = [](const char *name, QString command, QString sujet, QString word, QString message) {
            QTest::newRow(name) << command << sujet << word << message;
        };
        row("no word", "ajouter", "Neuf", " ",
            "Vous devez saisir le libellé du Terme pour effectuer un ajout");
        row("no subject", "ajouter", " ", "mot", noSujet);
        row("twice", "ajouter", "A", " 100%_'\" ", exists);
        row("move to no subject", "modifier", " ", "mot", noSujet);
        row("move onto its twin", "modifier", " A ", "mot", exists);
    }
    void refusalsWriteNothing()
    {
        QFETCH(QString, command);
        QFETCH(QString, sujet);
        QFETCH(QString, word);
        QFETCH(QString, message);
        user->add("A", "100%_'\"", "a");
        user->add("B", "100%_'\"", "b");
        const QStringList before = user->stored();
        QCOMPARE(before.size(), 2);
        user->type(sujet, word, "Tapée", "Latin");
        user->answer(command, Answer::Yes);
        QCOMPARE(user->host.messages, QStringList(message));
        QCOMPARE(user->stored(), before);
        QCOMPARE(user->lists(), sujet + " of 2: [100%_'\"] of 1");
        QCOMPARE(user->word().text(), word);
        QVERIFY(must(user->base().choices(Choice::Langue).list()).empty());
    }

    void anEmptyDefinitionIsAskedAbout()
    {
        user->type("A", "mot", "", "Latin");
        user->answer("ajouter", Answer::No);
        QCOMPARE(user->lists(), "A of 0:  of 0");
        user->answer("ajouter", Answer::Yes);
        user->add("A", "Mot", "Un autre terme");
        QCOMPARE(user->stored(), QStringList({ "A/mot=", "A/Mot=Un autre terme" }));
    }

    void aDoubleClickGoesToTheBestTerm()
    {
        for (const char *word : { "départ", "Art", "art", "Arbre", "sous-arbre", "feuillage" })
            user->add("A", word, "x");
        user->add("B", "racine", "x");
        user->add("A", "texte", "l'arbre et (art), feuil ou racine\nd’art, «départ…» ??");
        for (const auto &[clicked, shown] :
            { std::pair("arbre", "Arbre"), { "art)", "art" }, { "feuil", "feuillage" }, { "racine", "texte" },
                { "art, «", "art" }, { "départ", "départ" }, { "??", "texte" } }) {
            user->select("texte");
            doubleClick(clicked);
            QCOMPARE(user->word().text(), shown);
        }
        QCOMPARE(user->host.messages, QStringList("Terme <RACINE> non référencé dans le sujet en cours."));

        user->definition().setPlainText("un art en cours de frappe");
        user->host.answers = { Answer::No };
        doubleClick("art");
        QCOMPARE(user->definition().toPlainText(), "un art en cours de frappe");
    }

    void importsTheNotebooksFiles_data()
    {
        QTest::addColumn<QString>("word");
        QTest::newRow("Windows-1252") << "cœur";
        QTest::newRow("UTF-8") << "λόγος";
    }
    void importsTheNotebooksFiles()
    {
        QFETCH(QString, word);
        const QString lines = "Une ligne\n\nle_mot piège\nmot_glossaire\n  fin";
        const QByteArray file = writeGlossaire({ { word, lines, "Zoologie" }, { "vide", {}, "Anatomie" },
            { "", QString("sans mot"), "Anatomie" }, { "seul", QString("sans sujet"), "" } });
        const QStringList expected{ "Zoologie/" + word + '=' + lines, "Anatomie/vide=", "Anatomie/_=sans mot",
            "Divers/seul=sans sujet" };
        user->import(file);
        QCOMPARE(user->stored(), expected);
        QCOMPARE(user->lists(), "Anatomie of 3: _, vide of 2");

        // Again: everything twice, and what is being typed stays with its subject.
        user->chooseTheme("Divers");
        user->word().setText("en cours");
        user->import(file);
        QCOMPARE(user->stored(), expected + expected);
        QCOMPARE(user->lists(), "Divers of 3: seul, seul of 2");
        QCOMPARE(user->word().text(), "en cours");

        // Among equal words the commands act on the selected one.
        user->host.answers = { Answer::Yes }; // what is typed may go
        user->list().setCurrentIndex(user->list().model()->index(1, 0));
        user->definition().setPlainText("le second");
        user->answer("modifier", Answer::Yes);
        QCOMPARE(user->stored().filter("seul"),
            QStringList({ "Divers/seul=sans sujet", "Divers/seul=le second" }));
        user->answer("effacer", Answer::Yes);
        QCOMPARE(user->stored().filter("seul"), QStringList("Divers/seul=sans sujet"));
    }

    void failuresChangeNothing()
    {
        user->add("A", "mot", "gardé");
        user->type("Neuf", "tapé", "Tapée", "Latin");
        const auto failedWith = [this](const QString &start) {
            const QStringList errors = std::exchange(user->host.errors, {});
            return errors.size() == 1 && errors.first().startsWith(start);
        };
        const QString unreadable = "Chargement du Glossaire <" + user->path("termes.GLO") + "> impossible";

        user->host.files = { user->path("absent.glo") };
        user->click("MenuDomaineImportGLO");
        QVERIFY(failedWith("Ouverture du Glossaire impossible, fichier <" + user->path("absent.glo")));
        user->import("Chère amie,\r\n");
        QVERIFY(failedWith(unreadable));
        must(writeFile(user->path("termes.GLO"), writeGlossaire({ { "autre", QString("x"), "B" } })));
        {
            const FullDisk full;
            user->host.files = { user->path("termes.GLO") };
            user->click("MenuDomaineImportGLO");
            QVERIFY(failedWith(unreadable));
            for (const char *command : { "ajouter", "modifier", "effacer" }) {
                user->answer(command, Answer::Yes);
                QVERIFY2(failedWith({}), command);
            }
        }
        QCOMPARE(user->stored(), QStringList("A/mot=gardé"));
        QCOMPARE(user->lists(), "Neuf of 1: [mot] of 1");
        QCOMPARE(user->definition().toPlainText(), "Tapée");
        user->command("ajouter");
        QCOMPARE(user->lists(), "Neuf of 2: [tapé] of 1");
    }

    void damagedFilesGiveAnErrorOrSoundTerms()
    {
        const QByteArray file
            = writeGlossaire({ { "été", QString("a\nb"), "A" }, { "λ", QString("c"), "B" } });
        QRandomGenerator random(1);
        for (int round = 0; round < 30; ++round) {
            QByteArray damaged = file.left(random.bounded(1, int(file.size())));
            damaged[random.bounded(int(damaged.size()))] = char(random.generate());
            user->import(damaged);
        }
        user->host.errors.clear();
        const auto termes = must(user->base().termes().ofDocument(user->document().id()));
        QVERIFY(!termes.empty());
        for (const TermeRecord &terme : termes)
            QVERIFY(!terme.terme.isEmpty() && !terme.themeLabel.isEmpty());
    }
};

QTEST_MAIN(GlossaireTabTest)
#include "tst_glossairetab.moc"
