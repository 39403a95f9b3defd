#include "tests/support/fulldisk.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

#include <QLineEdit>

using namespace tarnel;

namespace
{

const QString notFound = "Chaîne de caractères non trouvée";

} // namespace

class TestFindForm : public QObject
{
    Q_OBJECT

    std::unique_ptr<Composer> p;

    void select(int start, int length = 0)
    {
        QTextCursor cursor(&p->document().text());
        cursor.setPosition(start);
        cursor.setPosition(start + length, QTextCursor::KeepAnchor);
        p->window().editor().setTextCursor(cursor);
    }

    // "Title of the node@start of the selection"
    QString place()
    {
        return p->document().tree().node(p->document().currentNode()).titre + '@'
            + QString::number(p->window().editor().textCursor().selectionStart());
    }

    QString find(const QString &text, const QStringList &options)
    {
        p->host.messages.clear();
        p->inDialog([&](QDialog &) {
            QVERIFY(p->fill("txtFind", text));
            for (const QString &name : options + QStringList{ "cmdFindNext" })
                QVERIFY(p->click(name));
        });
        p->click("MenuEditionRechercher");
        return p->host.messages.contains(notFound) ? notFound : place();
    }

    void replace(const QString &text, const QString &replacement, const QStringList &buttons,
        const QList<Answer> &answers = { Answer::Yes })
    {
        p->host.answers = answers;
        p->inDialog([&](QDialog &) {
            QVERIFY(p->fill("txtFind", text) && p->fill("txtReplace", replacement));
            for (const QString &name : buttons)
                QVERIFY(p->click(name));
        });
        QVERIFY(p->click("MenuEditionRemplacer"));
    }

    RecordId addClosedDocument(const QString &title, const QString &text)
    {
        const RecordId document = p->newDocument(title);
        p->addNode("début", "rien");
        p->addNode(title, text);
        p->click("MenuDocumentFermer");
        return document;
    }

private slots:
    void init()
    {
        p = std::make_unique<Composer>();
        p->newBase();
    }

    void cleanup()
    {
        const QStringList errors = p->host.errors;
        p.reset();
        QCOMPARE(errors, QStringList());
    }

    void nextMovesOnWithinTheUnit()
    {
        QCOMPARE(find("mer", {}), notFound); // no node at all
        p->selectNode(p->addNode("a", "Mer merle MER mer"));
        p->addNode("b", "mer");
        QCOMPARE(find("mer", { "OptionUT" }), "a@0");
        QCOMPARE(find("mer", {}), "a@4");
        QCOMPARE(find("mer", { "CheckEntier" }), "a@10");
        QCOMPARE(find(" mer", { "CheckCasse" }), "a@13");
        QCOMPARE(find(" mer", {}), notFound);
        QVERIFY(!p->document().text().isModified());
    }

    void showsWhatItFindsInAMinimisedWindow()
    {
        p->selectNode(p->addNode("a", "la mer"));
        p->window().parentWidget()->showMinimized();
        QCOMPARE(find("mer", {}), "a@3");
        QVERIFY(p->window().editor().isVisible());
    }

    void proposesTheSelectionElseTheLastText()
    {
        const RecordId empty = p->addNode("vide");
        p->selectNode(p->addNode("a", "une phrase de plus de quinze lettres\nsuite"));
        const auto proposal = [&](const QString &command) {
            QString text;
            p->inDialog([&](QDialog &) {
                text = p->find<QLineEdit>("txtFind")->text();
                if (!p->find("OptionUT")->isEnabled() && p->find<QAbstractButton>("OptionDoc")->isChecked())
                    text += " (Document)";
                QVERIFY(p->fill("txtFind", "") && !p->click("cmdFindNext") && !p->click("cmdReplace"));
            });
            p->click(command);
            return text;
        };
        select(0, 40);
        QCOMPARE(proposal("chercher"), "une phrase de plus de quinze lettres");
        QCOMPARE(proposal("MenuEditionRechercher"), "une phrase de p");
        p->selectNode(empty);
        QCOMPARE(proposal("MenuEditionRechercher"), "une phrase de p (Document)");
    }

    void aClickSelectsAWholeFieldOnce()
    {
        p->selectNode(p->addNode("a", "mer"));
        select(0, 3);
        p->inDialog([&](QDialog &) {
            const auto write = [&](const QString &name, int clicks, const QString &letters) {
                auto *field = p->find<QLineEdit>(name);
                for (int click = 0; click < clicks; ++click) {
                    QTest::mouseClick(field, Qt::LeftButton, {}, field->rect().center()); // behind the text
                    QTest::qWait(QApplication::doubleClickInterval() + 50);
                }
                QTest::keyClicks(field, letters);
                return field->text();
            };
            QCOMPARE(write("txtFind", 1, "sel"), "sel"); // it had the keyboard
            QCOMPARE(write("txtFind", 1, "s"), "sels"); // a key was pressed
            QCOMPARE(write("txtReplace", 1, "eau"), "eau");
            QCOMPARE(write("txtFind", 1, "x"), "selsx"); // back to one's own word
            auto *field = p->find<QLineEdit>("txtReplace");
            const QPoint start(4, field->height() / 2);
            QTest::mousePress(field, Qt::LeftButton, {}, start);
            QTest::mouseMove(field, start + QPoint(field->fontMetrics().horizontalAdvance("e"), 0));
            QTest::mouseRelease(field, Qt::LeftButton);
            QVERIFY(field->hasSelectedText() && field->selectedText() != field->text());
        });
        QVERIFY(p->click("MenuEditionRemplacer"));
    }

    void documentScopeGoesDownThroughFoldedBranches()
    {
        p->addNode("avant", "été");
        const RecordId start = p->addNode("départ", "rien");
        p->addNode("caché", "un été", p->addNode("plié"));
        p->addNode("fin", "rien");
        p->selectNode(start);
        p->window().treeView().collapseAll();
        QVERIFY(p->fill("theRichTextBox", "tapé"));

        QCOMPARE(find("ÉTÉ", { "OptionDoc" }), "caché@3");
        QCOMPARE(p->storedText(start), "tapé");
        QCOMPARE(p->window().treeView().currentIndex().data().toString(), "caché");
        QCOMPARE(find("été", {}), notFound);
        QCOMPARE(place(), "caché@3");
    }

    void baseScopeGoesRoundAndOpensOnlyTheHit()
    {
        p->addNode("un", "mot");
        const RecordId without = addClosedDocument("deux", "rien");
        p->newDocument("trois");
        p->addNode("avant", "mot");
        p->selectNode(p->addNode("départ", "mot, mot"));
        select(2);
        addClosedDocument("quatre", "le mot");
        addClosedDocument("cinq", "mot");

        QStringList places{ find("mot", { "OptionBase" }) };
        for (int turn = 0; turn < 5; ++turn)
            places << find("mot", {});
        QCOMPARE(places, QStringList({ "départ@5", "quatre@3", "cinq@0", "un@0", "avant@0", "départ@0" }));
        QVERIFY(!p->workspace().windowOf(without));

        select(8);
        QCOMPARE(find("t, m", {}), "départ@2");
        QCOMPARE(find("absent", {}), notFound);
    }

    void aNodeThatWaitsAsACutIsNotFound()
    {
        const RecordId start = p->addNode("départ", "rien"), cut = p->addNode("coupé", "mot");
        p->addNode("fin", "le mot");
        p->selectNode(cut);
        p->window().treeView().setFocus();
        QTest::keyClick(&p->window().treeView(), Qt::Key_X, Qt::ControlModifier);
        p->selectNode(start);
        QCOMPARE(find("mot", { "OptionDoc" }), "fin@3");
    }

    void replacesInTheUnit()
    {
        p->selectNode(p->addNode("a", "a a a a"));
        select(1);
        replace("a", "b", { "cmdReplace" });
        QCOMPARE(p->unitText(), "a b a a");
        select(4, 1);
        replace("a", "aa", { "cmdReplaceAll", "cmdReplaceAll" }, { Answer::No, Answer::Yes });
        QCOMPARE(p->host.enterAnswers, Answer::No);
        QCOMPARE(p->unitText(), "a b aa aa");
        QVERIFY(p->document().text().isModified());
        QTest::keyClicks(&p->window().editor(), ",");
        QCOMPARE(p->unitText(), "a b aa, aa");
    }

    void replacesDownTheDocument()
    {
        const RecordId before = p->addNode("avant", "chat"), start = p->addNode("départ", "chat chat");
        const RecordId below = p->addNode("dessous", "Chat !", start);
        p->selectNode(start);
        select(5, 4);
        p->addNode("fin", "chien");
        p->window().editor().setFocus();
        replace("chat", "chaton", { "OptionDoc", "cmdReplaceAll" });
        QCOMPARE(place(), "dessous@0");
        QTest::keyClick(&p->window().editor(), Qt::Key_X); // goes on with the sentence in the other node
        QCOMPARE(p->unitText(), "chaton !");
        QCOMPARE(QStringList({ p->storedText(before), p->storedText(start), p->storedText(below) }),
            QStringList({ "chat", "chat chaton", "chaton !" }));
    }

    void replacesThroughoutTheBaseOnce()
    {
        const RecordId first = p->document().id(), typed = p->addNode("tapé");
        p->selectNode(typed);
        QVERIFY(p->fill("theRichTextBox", "un chat"));
        const RecordId closed = addClosedDocument("fermé", "chat");
        p->newDocument("devant");
        const RecordId start = p->addNode("départ", "chat chat");
        p->selectNode(start);
        select(5);

        replace("chat", "chaton", { "OptionBase", "cmdReplaceAll" });
        QCOMPARE(p->unitText() + '|' + p->storedText(start), "chaton chaton|chaton chaton");
        QVERIFY(!p->workspace().windowOf(closed));
        p->workspace().OuvreFenetreDocument(first);
        QCOMPARE(p->unitText() + '|' + p->storedText(typed), "un chaton|un chaton");
        p->workspace().OuvreFenetreDocument(closed);
        QCOMPARE(p->storedText(p->document().tree().branch().back().id), "chaton");
    }

    void aFullDiskChangesNothing()
    {
        const RecordId small = p->addNode("petit", "x"), large = p->addNode("grand", QString(2000, 'x'));
        p->selectNode(small);
        {
            const FullDisk disk(QFileInfo(p->base().path()).size());
            replace("x", QString(30, 'y'), { "OptionBase", "cmdReplaceAll" });
            QCOMPARE(std::exchange(p->host.errors, {}).size(), 1);
            QCOMPARE(p->unitText() + p->storedText(small), "xx");

            // The search needs the store, and stops with it.
            QTextCursor(&p->document().text()).insertText(QString("zzzzzzzzz\n").repeated(5'000));
            select(50'001);
            QCOMPARE(find("x", { "OptionDoc" }), "petit@50001");
            QCOMPARE(std::exchange(p->host.errors, {}).size(), 1);
            QVERIFY(p->document().text().isModified());
        }
        QCOMPARE(p->storedText(large), QString(2000, 'x'));
    }

    void aDamagedUnitIsPassedAndNamed()
    {
        const RecordId start = p->addNode("départ", "rien");
        must(p->document().tree().add({ .titre = "abîmé", .rtf = "{\\rtf1 {mot" }, Place::LastChild, noNode));
        p->addNode("fin", "mot");
        p->selectNode(start);
        QCOMPARE(find("absent", { "OptionDoc" }), "départ@0");
        QVERIFY(std::exchange(p->host.errors, {}).join(' ').contains("<abîmé>"));
        QCOMPARE(find("mot", {}), "fin@0");
    }

    void spellingCorrectsTheSelectionWordByWord()
    {
        p->selectNode(p->addNode("a", "Unne maisson, Zorglub et Zorglub : un chapo, une fôte."));
        select(5, 38);
        QString suggested;
        p->inDialog([&](QDialog &) {
            const auto showsWord = [&](const QString &word) {
                return p->find("cmdIgnorer")->isEnabled()
                    && p->find("UnknownWord")->property("text").toString() == word;
            };
            QTRY_VERIFY(showsWord("maisson"));
            QVERIFY(p->find<QAbstractItemView>("Suggestions")->model()->rowCount() > 0);
            QVERIFY(p->fill("Replacement", "très grande maison") && p->click("cmdRemplacer"));
            QTRY_VERIFY(showsWord("Zorglub"));
            QVERIFY(p->click("cmdIgnorer"));
            QTRY_VERIFY(showsWord("chapo"));
            auto *suggestions = p->find<QAbstractItemView>("Suggestions");
            const QModelIndex first = suggestions->model()->index(0, 0);
            suggested = first.data().toString();
            QVERIFY(p->fill("Replacement", "chat"));
            const QPoint place = suggestions->visualRect(first).center();
            QTest::mouseClick(suggestions->viewport(), Qt::LeftButton, {}, place);
            QTest::mouseDClick(suggestions->viewport(), Qt::LeftButton, {}, place);
            QApplication::processEvents();
        });
        QVERIFY(p->click("MenuUniteTextuelleOrthographe"));
        QVERIFY(!suggested.isEmpty());
        QCOMPARE(
            p->unitText(), "Unne très grande maison, Zorglub et Zorglub : un " + suggested + ", une fôte.");
        QCOMPARE(p->host.messages, QStringList{ "La vérification de l'orthographe est terminée." });
    }

    void spellingTakesWhatIsTypedForTheWordThatWasSeen()
    {
        p->selectNode(p->addNode("a", "Unne maisson, une fôte."));
        QString suggested;
        p->inDialog([&](QDialog &window) {
            QWidget *field = p->find("Replacement");
            QTRY_VERIFY(p->find("cmdRemplacer")->isEnabled());
            QTest::keyClick(field, Qt::Key_Return);
            QTest::keyClick(field, Qt::Key_Return); // the next word has just come up
            QTRY_VERIFY(p->find("cmdRemplacer")->isEnabled());
            QKeyEvent held(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
            QApplication::sendEvent(field, &held);
            QTest::keyClick(field, Qt::Key_Return); // a repeat that the system has not marked
            QTRY_VERIFY(p->find("cmdRemplacer")->isEnabled());
            QCOMPARE(p->find("UnknownWord")->property("text").toString(), "maisson");
            QTest::keyClicks(field, "cabane"); // instead of the suggestion
            QTest::keyClick(field, Qt::Key_Return);
            QTest::keyClick(field, Qt::Key_Tab); // on the way to "Ignorer"
            QVERIFY(!field->property("text").toString().isEmpty());
            QTest::keyClicks(field, "caban", {}, 80); // once more, and slower than a glance
            QInputMethodEvent accent;
            accent.setCommitString("ê");
            QApplication::sendEvent(field, &accent);
            QCOMPARE(field->property("text").toString(), "");
            QTest::keyClick(field, Qt::Key_Return);
            QTest::keyClicks(field, "ville"); // the next word counts
            QCOMPARE(field->property("text").toString(), "ville");
            QTest::keyClicks(field, "\b\b\b\b\b");
            QTest::keyClick(field, Qt::Key_Return); // brings the suggestion back
            suggested = p->find<QAbstractItemView>("Suggestions")->model()->index(0, 0).data().toString();
            QTest::keyClick(field, Qt::Key_Return); // too early: nobody has seen it
            QCOMPARE(field->property("selectedText").toString(), suggested);
            QTRY_VERIFY(p->find("cmdRemplacer")->isEnabled());
            QTest::keyClick(field, Qt::Key_Return);
            QTRY_VERIFY(!window.isVisible());
        });
        QVERIFY(p->click("MenuUniteTextuelleOrthographe"));
        QCOMPARE(p->unitText().section(' ', 1), "cabane, une " + suggested + '.');
    }

    void spellingGivesTheCaretBack_data()
    {
        QTest::addColumn<QString>("lastButton");
        QTest::addColumn<QString>("text"); // when one writes on
        QTest::newRow("whole check") << "cmdIgnorer"
                                     << "Ici, École, fôte !";
        QTest::newRow("cancelled") << "cmdAnnuler"
                                   << "École, fôteIci,  !";
    }
    void spellingGivesTheCaretBack()
    {
        QFETCH(QString, lastButton);
        p->selectNode(p->addNode("a", "Ecole, fôte !"));
        p->inDialog([&](QDialog &) {
            QTRY_VERIFY(p->find("cmdRemplacer")->isEnabled());
            QVERIFY(p->fill("Replacement", "École") && p->click("cmdRemplacer"));
            QTRY_VERIFY(p->find("cmdIgnorer")->isEnabled());
            QVERIFY(p->click(lastButton));
            QApplication::processEvents();
        });
        QVERIFY(p->click("MenuUniteTextuelleOrthographe"));
        QTest::keyClicks(&p->window().editor(), "Ici, ");
        QTEST(p->unitText(), "text");
    }

    void aFollowedCitationIsNoSelection()
    {
        const auto check = [&] {
            p->inDialog([&](QDialog &) {
                QTRY_VERIFY(p->find("cmdIgnorer")->isEnabled()); // at a fault outside of it
                QVERIFY(p->click("cmdIgnorer"));
                QApplication::processEvents();
            });
            QVERIFY(p->click("MenuUniteTextuelleOrthographe"));
        };
        const auto addNodeAndCheckFromPopUpMenu = [&] {
            p->window().editor().setResting(true); // as the added node does
            QTest::mouseClick(p->window().editor().viewport(), Qt::RightButton);
            check();
        };
        const auto comeBackByTab = [&] {
            QFocusEvent tab(QEvent::FocusIn, Qt::TabFocusReason);
            QApplication::sendEvent(&p->window().editor(), &tab);
        };
        const std::pair<QString, std::function<void()>> returns[] = { { "menu", check },
            { "pop-up menu", addNodeAndCheckFromPopUpMenu }, { "Tab", comeBackByTab } };
        for (const auto &[way, comeBack] : returns) {
            p->selectNode(p->addNode(way, "[Livre] fôte"));
            select(1, 5);
            p->window().editor().restUntilMoved();
            comeBack();
            QTest::keyClicks(&p->window().editor(), "x");
            QCOMPARE(p->unitText(), "[Livre]x fôte");
        }
    }

    void spellingTellsWhatItCannotDo()
    {
        p->selectNode(p->addNode("vide"));
        QVERIFY(p->click("MenuUniteTextuelleOrthographe"));
        QVERIFY(p->click("MenuUniteTextuelleGrammaire"));
        QVERIFY(p->fill("theRichTextBox", "fôte"));
        const QByteArray folders = qgetenv("XDG_DATA_DIRS");
        qputenv("XDG_DATA_DIRS", "/nowhere");
        p->click("MenuUniteTextuelleOrthographe");
        qputenv("XDG_DATA_DIRS", folders);
        const QString empty = "L'unité textuelle ne contient aucune information.\nAction impossible.";
        QCOMPARE(p->host.messages, QStringList({ empty, empty, "Fonctionnalité non disponible" }));
    }
};

QTEST_MAIN(TestFindForm)
#include "tst_findform.moc"
