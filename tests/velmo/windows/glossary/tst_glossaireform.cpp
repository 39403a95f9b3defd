#include "tests/support/velmoprogram.h"

#include "common/core/files.h"
#include "common/documents/glossary/glossairefile.h"
#include "common/gui/widgets/recordview.h"
#include "velmo/windows/glossary/glossaireform.h"

#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QToolButton>
#include <QWheelEvent>

using namespace velmo;

class TestGlossaireForm : public QObject
{
    Q_OBJECT

    std::unique_ptr<Program> program;

    GlossaireDocument &glossaire() { return *program->session().glossaire(); }
    RecordView &list() { return *program->find<RecordView>("ListeGlossaire"); }
    QStringList &questions() { return program->host.questions; }
    QStringList &messages() { return program->host.messages; }

    QString fields()
    {
        return program->find<QLineEdit>("TextMot")->text() + '|'
            + program->find<QPlainTextEdit>("TextDefinition")->toPlainText() + '|'
            + program->find<QComboBox>("SujetEnCours")->currentText();
    }
    QString terms()
    {
        QStringList terms;
        for (int row = 0; row < list().count(); ++row)
            terms << list().model()->index(row, 0).data().toString();
        return program->find<QComboBox>("ListeSujet")->currentText() + ": " + terms.join(' ');
    }

    void add(const QString &mot, const QString &definition, const QString &sujet)
    {
        QVERIFY(program->fill("TextMot", mot));
        QVERIFY(program->fill("SujetEnCours", sujet));
        QVERIFY(program->fill("TextDefinition", definition));
        QVERIFY(program->click("AjoutGlossaire"));
    }
    void choose(const QString &mot)
    {
        for (int row = 0; row < list().count(); ++row)
            if (const QModelIndex entry = list().model()->index(row, 0); entry.data().toString() == mot) {
                QTest::mouseClick(list().viewport(), Qt::LeftButton, {}, list().visualRect(entry).center());
                return;
            }
        QFAIL(qPrintable("not in the list: " + mot));
    }
    void chooseSujet(const QString &sujet)
    {
        auto *box = program->find<QComboBox>("ListeSujet");
        QVERIFY(box->findText(sujet) >= 0);
        box->setCurrentText(sujet);
        emit box->activated(box->currentIndex());
    }
    void doubleClickWord(int position)
    {
        auto *edit = program->find<QPlainTextEdit>("TextDefinition");
        QTextCursor cursor = edit->textCursor();
        cursor.setPosition(position);
        QTest::mouseDClick(edit->viewport(), Qt::LeftButton, {}, edit->cursorRect(cursor).center());
        QTest::mouseRelease(edit->viewport(), Qt::LeftButton, {}, edit->cursorRect(cursor).center());
        QApplication::processEvents();
    }

private slots:
    void init()
    {
        program = std::make_unique<Program>();
        QVERIFY(program->session().create(Kind::Glossaire, program->path("ESSAI.GLO")));
        add("oxygène", "Gaz", "Chimie");
        add("acide", "Attaque l'oxygène.", "Chimie");
        add("Été", "Saison", "Divers");
        chooseSujet("Chimie");
        questions().clear();
    }
    void cleanup()
    {
        QCOMPARE(program->host.errors, QStringList());
        program.reset();
    }

    void anEmptyClipboardPastesNothing()
    {
        auto *definition = program->find<QPlainTextEdit>("TextDefinition");
        QGuiApplication::clipboard()->setText("Gaz");
        QTest::keyClick(definition, Qt::Key_V, Qt::ControlModifier);
        // What X11 hands out when the program that had copied something has ended.
        QGuiApplication::clipboard()->setMimeData(new QMimeData);
        definition->selectAll();
        QTest::keyClick(definition, Qt::Key_V, Qt::ControlModifier);
        QCOMPARE(definition->toPlainText(), "Gaz");
    }

    void keepsWhatWasAdded()
    {
        QCOMPARE(terms(), "Chimie: acide oxygène");
        QCOMPARE(fields(), "||Chimie");
        QVERIFY(
            !program->find("ModifGlossaire")->isEnabled() && !program->find("EffaceGlossaire")->isEnabled());
        QVERIFY(program->session().save(Kind::Glossaire));
        program->host.answers = { Answer::Yes };
        QVERIFY(program->session().close(Kind::Glossaire));
        QVERIFY(program->session().open(Kind::Glossaire, program->path("ESSAI.GLO")));
        QCOMPARE(terms(), "Chimie: acide oxygène");
        QCOMPARE(QApplication::focusWidget(), program->find("TextMot"));
        choose("oxygène");
        QCOMPARE(fields(), "oxygène|Gaz|Chimie");
        program->find("EffaceGlossaire")->setFocus();
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("EffaceGlossaire"));
        QCOMPARE(QApplication::focusWidget(), program->find("TextMot"));
    }

    void aPastedLineEndIsABlank()
    {
        auto *mot = program->find<QLineEdit>("TextMot");
        QVERIFY(program->fill("TextDefinition", "Sans nom"));
        mot->setText("acide\n");
        QVERIFY(!program->click("AjoutGlossaire"));
        mot->setText("\n");
        QVERIFY(program->click("AjoutGlossaire"));
        QCOMPARE(messages(), QStringList("Vous devez saisir obligatoirement le nom du terme à ajouter."));

        program->host.inputs << "Physique\n";
        QVERIFY(program->click("MenuGlossRenommeSujet"));
        QCOMPARE(terms(), "Physique: acide oxygène");
    }

    void aDoubleClickLooksNothingUpUnderRunningWork()
    {
        QVERIFY(program->fill("TextDefinition", "inconnu"));
        auto *edit = program->find<QPlainTextEdit>("TextDefinition");
        edit->moveCursor(QTextCursor::PreviousCharacter);
        const QPoint place = edit->cursorRect().center();
        QTest::mouseDClick(edit->viewport(), Qt::LeftButton, {}, place);
        QTest::mouseRelease(edit->viewport(), Qt::LeftButton, {}, place);
        runAside({}, [] {}); // a save that was typed ahead
        QCOMPARE(messages(), QStringList());
        doubleClickWord(2);
        QCOMPARE(messages().size(), 1);
    }

    void refusesWhatIsIncompleteOrKnown()
    {
        add("", "Sans nom", "Chimie");
        add("Vide", "", "Chimie");
        QCOMPARE(messages(),
            QStringList({ "Vous devez saisir obligatoirement le nom du terme à ajouter.",
                "Vous devez saisir obligatoirement la définition du terme à ajouter." }));
        QVERIFY(program->fill("TextMot", "acide"));
        QVERIFY(!program->click("AjoutGlossaire"));
        QVERIFY(program->fill("SujetEnCours", "Cuisine")); // the same word elsewhere is another term
        QVERIFY(program->fill("TextDefinition", "Goût"));
        QVERIFY(program->click("AjoutGlossaire"));
        QCOMPARE(terms(), "Cuisine: acide");
        QCOMPARE(glossaire().count(), 4);
    }

    void modifiesTheTermThatTheFieldsCameFrom()
    {
        choose("oxygène");
        const RecordId id = *glossaire().find("oxygène", "Chimie");
        QVERIFY(program->fill("TextMot", "acide"));
        QVERIFY(program->click("ModifGlossaire")); // a clash costs neither of them
        QCOMPARE(messages().takeLast(), "Ajout impossible, le terme est déjà inscrit dans la liste.");
        QCOMPARE(terms(), "Chimie: acide oxygène");

        QVERIFY(program->fill("TextMot", "air"));
        QVERIFY(program->fill("SujetEnCours", "Divers"));
        program->host.answers = { Answer::Cancel, Answer::Yes };
        QVERIFY(program->click("ModifGlossaire"));
        QCOMPARE(fields(), "air|Gaz|Divers");
        QVERIFY(program->click("ModifGlossaire"));
        QCOMPARE(questions(), QStringList(2, "Confirmez-vous la modification du Terme <oxygène> ?"));
        QCOMPARE(terms(), "Divers: air Été");
        QCOMPARE(glossaire().terme(id).mot, "air");
    }

    void asksBeforeATypedEntryGoes()
    {
        choose("oxygène");
        QVERIFY(program->fill("TextDefinition", "Gaz de l'air"));
        program->host.answers = { Answer::No, Answer::No, Answer::Cancel, Answer::No, Answer::Yes };
        choose("acide");
        QCOMPARE(QApplication::focusWidget()->objectName(), "TextDefinition");
        choose("oxygène");
        chooseSujet("Divers");
        QVERIFY(program->click("NouveauTerme"));
        QCOMPARE(QApplication::focusWidget()->objectName(), "TextDefinition");
        QCOMPARE(fields(), "oxygène|Gaz de l'air|Chimie");
        QCOMPARE(terms(), "Chimie: acide oxygène");
        choose("acide");
        QCOMPARE(fields(), "acide|Attaque l'oxygène.|Chimie");
        QVERIFY(program->fill("TextDefinition", "Faute"));
        program->host.answers = { Answer::Yes };
        choose("acide"); // shows again what is stored
        QCOMPARE(fields(), "acide|Attaque l'oxygène.|Chimie");
        QCOMPARE(questions(),
            QStringList(
                6, "La saisie en cours n'a pas été validée. Souhaitez-vous tout de même continuer ?"));
        QCOMPARE(glossaire().terme(*glossaire().find("oxygène", "Chimie")).definition.text(), "Gaz");
    }

    void deletingAsksAboutWhatWasTyped_data()
    {
        QTest::addColumn<QString>("command");
        QTest::newRow("a term") << "EffaceGlossaire";
        QTest::newRow("a subject") << "MenuGlossSupprimeSujet";
    }
    void deletingAsksAboutWhatWasTyped()
    {
        QFETCH(const QString, command);
        choose("acide");
        QVERIFY(program->fill("TextMot", "air"));
        program->host.answers = { Answer::No, Answer::Yes, Answer::No, Answer::Yes, Answer::Yes };
        QVERIFY(program->click(command));
        QCOMPARE(questions().size(), 1);
        QVERIFY(program->click(command)); // the entry may go, the record shall stay: both do
        QCOMPARE(questions().size(), 3);
        QCOMPARE(fields(), "air|Attaque l'oxygène.|Chimie");
        QCOMPARE(glossaire().count(), 3);
        QVERIFY(program->click(command));
        QVERIFY(fields().startsWith("||"));
        QVERIFY(!glossaire().find("acide", "Chimie"));
    }

    void keepsATypedEntryWhenAnotherGlossaryIsInserted()
    {
        const QByteArray other
            = writeGlossaire({ { "oxygène", "Autre", "Chimie" }, { "zinc", "Gris", "Métaux" } });
        QVERIFY(writeFile(program->path("AUTRE.GLO"), other));
        choose("oxygène");
        QVERIFY(program->fill("TextMot", "ozone"));
        QVERIFY(program->session().insert(Kind::Glossaire, program->path("AUTRE.GLO"), {}));
        QCOMPARE(fields(), "ozone|Autre|Chimie"); // what was not typed follows
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("ModifGlossaire"));
        QCOMPARE(terms(), "Chimie: acide ozone");
    }

    void theOpenGlossaryIsNotInsertedIntoItself()
    {
        QVERIFY(program->session().save(Kind::Glossaire));
        choose("oxygène");
        QVERIFY(program->fill("TextDefinition", "Changée"));
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("ModifGlossaire"));
        const QString path = program->session().glossaire()->path();
        QVERIFY(!program->session().insert(Kind::Glossaire, path, {}));
        QCOMPARE(messages(),
            QStringList("Le fichier <" + path + "> est ouvert dans le programme. Choisissez un autre nom."));
        choose("oxygène");
        QCOMPARE(fields(), "oxygène|Changée|Chimie");
    }

    void modifiesTheSecondOfTwoEqualTerms()
    {
        QVERIFY(writeFile(program->path("AUTRE.GLO"), writeGlossaire({ { "acide", "Aigre", "Chimie" } })));
        QVERIFY(program->session().insert(
            Kind::Glossaire, program->path("AUTRE.GLO"), { .removeDuplicates = false }));
        choose("acide");
        const RecordId first = *list().selected();
        QTest::keyClick(&list(), Qt::Key_Down);
        const RecordId second = *list().selected();
        QTest::keyClick(program->find("TextMot"), Qt::Key_Return);
        QVERIFY(program->fill("TextDefinition", "Piquant"));
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("ModifGlossaire"));
        QCOMPARE(messages(), QStringList());
        QCOMPARE(glossaire().terme(first).definition.text(), "Attaque l'oxygène.");
        QCOMPARE(glossaire().terme(second).definition.text(), "Piquant");
    }

    void savesATypedEntryOnClosing()
    {
        QVERIFY(program->session().save(Kind::Glossaire));
        QVERIFY(program->fill("TextMot", "base"));
        QVERIFY(program->fill("TextDefinition", "Réagit avec un acide"));
        QVERIFY(program->session().save(Kind::Glossaire)); // which says that the entry is not in it
        QVERIFY(program->host.statuses.contains(
            "Sauvegarde terminée, sans la saisie en cours qui n'a pas été validée."));
        program->host.answers = { Answer::Yes, Answer::Yes }; // close, save
        QVERIFY(program->session().close(Kind::Glossaire));
        QVERIFY(program->session().open(Kind::Glossaire, program->path("ESSAI.GLO")));
        QCOMPARE(terms(), "Chimie: acide base oxygène");
    }

    void closingNeverOverwritesAnotherTerm_data()
    {
        QTest::addColumn<QString>("mot"); // typed over "oxygène"
        QTest::addColumn<QString>("after"); // empty when nothing closes
        QTest::addColumn<QString>("oxygene");
        QTest::newRow("the same word") << "oxygène"
                                       << "Chimie: acide oxygène"
                                       << "Nouveau";
        QTest::newRow("another word") << "ozone"
                                      << "Chimie: acide oxygène ozone"
                                      << "Gaz";
        QTest::newRow("a known word") << "acide"
                                      << ""
                                      << "Gaz";
    }
    void closingNeverOverwritesAnotherTerm()
    {
        QFETCH(QString, mot);
        QFETCH(QString, after);
        choose("oxygène");
        QVERIFY(program->fill("TextMot", mot) && program->fill("TextDefinition", "Nouveau"));
        program->host.answers = { Answer::Yes, Answer::Yes }; // close, save
        QCOMPARE(program->session().close(Kind::Glossaire), !after.isEmpty());
        if (!after.isEmpty()) {
            QVERIFY(program->session().open(Kind::Glossaire, program->path("ESSAI.GLO")));
            QCOMPARE(terms(), after);
        }
        QTEST(glossaire().terme(*glossaire().find("oxygène", "Chimie")).definition.text(), "oxygene");
    }

    void looksUpAWordAndKeepsTheFields()
    {
        choose("acide");
        QVERIFY(program->fill("TextMot", "acides"));
        doubleClickWord(12);
        QCOMPARE(glossaire().terme(*list().selected()).mot, "oxygène");
        QCOMPARE(fields(), "acides|Attaque l'oxygène.|Chimie");

        // Each command names the term that it acts on.
        QVERIFY(program->click("EffaceGlossaire"));
        QVERIFY(program->click("ModifGlossaire"));
        QCOMPARE(questions(),
            QStringList({ "Confirmez-vous la suppression  du terme <oxygène> ?",
                "Confirmez-vous la modification du Terme <acide> ?" }));
        doubleClickWord(2);
        QCOMPARE(messages(), QStringList("Terme <ATTAQUE> non référencé dans le sujet en cours."));
    }

    void aDoubleClickTriesTheWholeWordFirst()
    {
        for (const char *mot : { "arc", "arc-boutant", "aujourd'hui", "hui", "ciel" })
            glossaire().add({ mot, "x", "Chimie" });
        const QString text = "L'arc-boutant, aujourd’hui - arc-en-ciel";
        QVERIFY(program->fill("TextDefinition", text));
        const std::pair<const char *, const char *> clicks[]
            = { { "arc", "arc-boutant" }, { "hui", "aujourd'hui" }, { "ciel", "ciel" } };
        for (const auto &[piece, found] : clicks) {
            doubleClickWord(int(text.indexOf(piece)) + 1);
            QCOMPARE(glossaire().terme(*list().selected()).mot, found);
        }
    }

    void aTermThatWasFoundTakesNoText()
    {
        auto &form = *program->find<GlossaireForm>("GlossaireForm");
        auto *definition = program->find<QPlainTextEdit>("TextDefinition");
        choose("acide");
        definition->setFocus();
        definition->moveCursor(QTextCursor::End);
        form.showTerme(*glossaire().find("acide", "Chimie")); // one goes on writing there
        QVERIFY(definition->hasFocus() && definition->textCursor().atEnd());
        form.showTerme(*glossaire().find("Été", "Divers"));
        QCOMPARE(fields(), "Été|Saison|Divers");
        QVERIFY(list().hasFocus());
    }

    void goesToALetter_data()
    {
        QTest::addColumn<QString>("key");
        QTest::addColumn<QString>("found");
        QTest::newRow("small letter") << "o"
                                      << "oxygène";
        QTest::newRow("none") << "é"
                              << "";
        QTest::newRow("digit") << "1"
                               << "1er";
    }
    void goesToALetter()
    {
        QFETCH(QString, key);
        QFETCH(QString, found);
        add("1er", "Premier", "Chimie");
        QVERIFY(program->click("NouveauTerme"));
        QKeyEvent press(QEvent::KeyPress, 0, Qt::NoModifier, key);
        QApplication::sendEvent(&list(), &press);
        QCOMPARE(program->find<QLineEdit>("TextMot")->text(), found);
        QCOMPARE(
            program->host.statuses.contains("Aucun Terme, du Sujet courant, ne commence par la lettre <É> "),
            found.isEmpty());
    }

    void theIndexGoesToALetter()
    {
        for (QToolButton *button : program->find("ZoneIndex")->findChildren<QToolButton *>())
            if (button->text() == "O")
                button->click();
        QCOMPARE(fields(), "oxygène|Gaz|Chimie");
    }

    void worksByTheEnterKey()
    {
        QVERIFY(program->fill("TextMot", "acide\n"));
        QCOMPARE(fields(), "acide|Attaque l'oxygène.|Chimie");
        program->host.answers = { Answer::Yes };
        QVERIFY(program->fill("TextDefinition", "Un\n"));
        QCOMPARE(glossaire().terme(*glossaire().find("acide", "Chimie")).definition.text(), "Un");
        QVERIFY(program->fill("TextMot", "base\n"));
        QVERIFY(program->fill("TextDefinition", "Deux\n"));
        QCOMPARE(terms(), "Chimie: acide base oxygène");
        QCOMPARE(fields(), "||Chimie");
    }

    void enterBehindAnotherSubjectMovesTheTerm()
    {
        choose("acide");
        program->host.answers = { Answer::Cancel, Answer::Yes };
        QVERIFY(program->fill("SujetEnCours", "Cuisine\n"));
        QCOMPARE(terms(), "Chimie: acide oxygène");
        QVERIFY(program->fill("SujetEnCours", "Cuisine\n"));
        QCOMPARE(questions(), QStringList(2, "Confirmez-vous la modification du Terme <acide> ?"));
        QCOMPARE(terms(), "Cuisine: acide");
        QCOMPARE(glossaire().count(), 3);
    }

    void aNewTermKeepsTheTypedSubject()
    {
        QVERIFY(program->fill("SujetEnCours", "Cuisine"));
        QVERIFY(program->click("NouveauTerme"));
        QCOMPARE(fields(), "||Cuisine");
    }

    void aTypedSubjectStaysWhenAnotherIsRenamed()
    {
        QVERIFY(program->fill("SujetEnCours", "Cuisine"));
        program->host.inputs = { "Matière" };
        QVERIFY(program->click("MenuGlossRenommeSujet"));
        QCOMPARE(fields(), "||Cuisine");
    }

    void theWheelChangesNoSubject()
    {
        QVERIFY(program->fill("TextMot", "zinc"));
        auto *box = program->find<QComboBox>("ListeSujet");
        for (const int way : { -120, 120 }) {
            QWheelEvent turn({ 5, 5 }, { 5, 5 }, {}, { 0, way }, Qt::NoButton, {}, Qt::NoScrollPhase, false);
            QApplication::sendEvent(box, &turn);
            QCOMPARE(fields(), "zinc||Chimie");
            QCOMPARE(terms(), "Chimie: acide oxygène");
        }
    }

    void enterOnANewWordEmptiesTheDefinition()
    {
        choose("acide");
        QVERIFY(program->fill("TextMot", "base\n"));
        QCOMPARE(fields(), "base||Chimie");
        QCOMPARE(questions(), QStringList());

        QVERIFY(program->fill("TextDefinition", "Tapé")); // is asked about first
        program->host.answers = { Answer::No, Answer::Yes };
        QVERIFY(program->fill("TextMot", "sel\n"));
        QCOMPARE(fields(), "sel|Tapé|Chimie");
        QVERIFY(program->fill("TextMot", "sel\n"));
        QCOMPARE(fields(), "sel||Chimie");
    }

    void writesTermsInCapitals()
    {
        choose("acide"); // stays as it is
        Options options = program->session().options();
        options.termsInCapitals = true;
        program->session().setOptions(options);
        QVERIFY(!static_cast<DocumentWindow *>(program->window().window(Kind::Glossaire))->hasPendingEntry());
        QVERIFY(program->click("NouveauTerme"));
        add("éther", "Liquide", "Chimie");
        QCOMPARE(terms(), "Chimie: acide ÉTHER oxygène");
    }

    void renamesMergesAndDeletesSubjects()
    {
        add("oxygène", "Air", "Divers");
        chooseSujet("Chimie");
        choose("acide");
        QVERIFY(program->fill("TextMot", "acides"));
        program->host.inputs = { QString(" "), QString("Physique"), QString("Divers") };
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("MenuGlossRenommeSujet"));
        QCOMPARE(messages(), QStringList("Le label du Sujet ne peut pas être vide."));
        QVERIFY(program->click("MenuGlossRenommeSujet"));
        QCOMPARE(terms(), "Physique: acide oxygène");
        QCOMPARE(fields(), "acides|Attaque l'oxygène.|Physique");
        QVERIFY(program->click("MenuGlossRenommeSujet"));
        QCOMPARE(terms(), "Divers: acide Été oxygène oxygène_");

        add("eau", "Liquide", "Cuisine");
        chooseSujet("Divers");
        program->host.answers = { Answer::No, Answer::Yes };
        QVERIFY(program->click("MenuGlossSupprimeSujet"));
        QCOMPARE(glossaire().count(), 5);
        QVERIFY(program->click("MenuGlossSupprimeSujet"));
        QCOMPARE(terms(), "Cuisine: eau");
        program->host.answers = { Answer::Yes };
        QVERIFY(program->click("MenuGlossSupprimeSujet"));
        QCOMPARE(terms(), ": ");
        QVERIFY(!program->click("MenuGlossSupprimeSujet"));
    }
};

QTEST_MAIN(TestGlossaireForm)
#include "tst_glossaireform.moc"
