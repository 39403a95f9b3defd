#include "common/core/dates.h"
#include "tarnel/core/text/selectionformat.h"
#include "tests/support/fulldisk.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

#include <QComboBox>
#include <QLineEdit>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenu>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QSplitter>
#include <QToolBar>
#include <QWindow>

using namespace tarnel;

namespace
{

QTimer &pauseTimer(Composer &composer)
{
    return *composer.document().findChild<QTimer *>();
}

// The field in which the current node's title is typed.
QLineEdit *openTitleField(Composer &composer)
{
    composer.mainWindow().activateWindow();
    TreeView &view = composer.window().treeView();
    view.edit(view.currentIndex());
    return view.findChild<QLineEdit *>();
}

// As if nothing had been typed for as long as it takes.
void letPausePass(Composer &composer)
{
    QTimer &timer = pauseTimer(composer);
    QVERIFY(timer.isActive());
    QTimerEvent end(timer.timerId());
    QApplication::sendEvent(&timer, &end);
}

} // namespace

class TestDocuments : public QObject
{
    Q_OBJECT

private slots:
    void propertiesAreStoredWhenTheDiskAllows()
    {
        Composer composer;
        composer.newBase();
        composer.inDialog([&](QDialog &dialog) {
            composer.fill("txtFields_0", "  ");
            composer.click("cmdAdd");
            composer.fill("txtFields_0", "Tome [*] 2");
            composer.fill("txtFields_1", "Botanique");
            composer.fill("txtFields_2", "Anne");
            composer.fill("txtFields_8", "0123456789X");
            composer.fill("txtFields_7", QString(300, 'c'));
            auto *comment = composer.find<QPlainTextEdit>("txtFields_7");
            for (int step = 0; step < 200; ++step)
                QTest::keyClick(comment, Qt::Key_Z, Qt::ControlModifier);
            QVERIFY(comment->toPlainText().isEmpty());
            composer.fill("txtFields_7", QString(300, 'c'));
            QTest::keyClick(comment, Qt::Key_Z, Qt::ControlModifier);
            comment->moveCursor(QTextCursor::Start);
            QTest::keyClick(comment, Qt::Key_C);
            QVERIFY(comment->toPlainText().size() > 255);
            composer.fill("txtFields_7", QString(300, 'c'));
            {
                const FullDisk full;
                composer.click("cmdAdd");
            }
            QVERIFY(dialog.isVisible());
            QCOMPARE(composer.document().title(), "Essai");
            composer.click("cmdAdd");
        });
        composer.click("MenuDocumentProprietes");
        QCOMPARE(composer.host.errors.size(), 2);
        QCOMPARE(composer.host.errors.first(), "Mise à jour du Document 1 impossible. : Titre vide");
        const DocumentRecord stored = must(composer.base().documents().get(composer.document().id()));
        QCOMPARE(composer.document().title(), "Tome [*] 2");
        QCOMPARE(
            (QStringList{ stored.titre, stored.sujet, stored.auteur, stored.version, stored.dateCreation }),
            (QStringList{ "Tome [*] 2", "Botanique", "Anne", "0123456789", sDateDuJour() }));
        QCOMPARE(stored.commentaire, QString(255, 'c'));
    }

    void aFullDiskIsToldWithWhatTheUserWasDoing()
    {
        Composer composer;
        composer.newBase();
        composer.selectNode(composer.addNode("Un"));
        const FullDisk full;
        composer.newDocument("Deux");
        composer.inDialog([&](QDialog &) {
            composer.find<QComboBox>("cboStyle")->setCurrentIndex(0);
            composer.click("cmdOK");
        });
        composer.click("MenuArborescenceApparence");
        QCOMPARE(composer.host.errors.size(), 2);
        QCOMPARE(LeftOf(composer.host.errors[0], "\n"), "Ajout d'un nouveau Document impossible.");
        QCOMPARE(LeftOf(composer.host.errors[1], "\n"),
            "Erreur lors de la mise à jour d'informations sur l'arborescence");
    }

    void titlesShowAsTheyAre()
    {
        Composer composer;
        composer.newBase("Notes [*]", "Us & coutumes [*]");
        QCOMPARE(composer.mainWindow().windowHandle()->title(), "Tarnel : Notes [*]");
        composer.inDialog([](QDialog &dialog) {
            QCOMPARE(dialog.windowHandle()->title(), "Propriétés du Document : Us & coutumes [*]");
        });
        composer.click("MenuDocumentProprietes");
        emit composer.find<QMenu>("MenuAffichage")->aboutToShow();
        QCOMPARE(composer.find<QAction>("MenuAffichageFenetre_1")->text(), "&1 Us && coutumes [*] : 1");
    }

    void closingAMaximisedWindowMaximisesTheNext()
    {
        Composer composer;
        composer.newBase();
        composer.newDocument("Second");
        composer.window().parentWidget()->showMaximized();
        composer.click("MenuDocumentFermer");
        QVERIFY(composer.window().parentWidget()->isMaximized());
        composer.click("MenuBaseFermer");
        QCOMPARE(composer.mainWindow().windowTitle(), "Tarnel");
    }

    void aMinimisedWindowGivesWayToOneThatShows()
    {
        Composer composer;
        composer.newBase();
        composer.newDocument("Deux");
        composer.newDocument("Trois");
        composer.find<QMdiSubWindow>("Document_3")->showMinimized();
        QTRY_COMPARE(composer.document().title(), "Deux");
        composer.click("MenuDocumentFermer");
        QCOMPARE(composer.document().title(), "Essai");

        emit composer.find<QMenu>("MenuAffichage")->aboutToShow();
        QVERIFY(composer.click("MenuAffichageFenetre_3"));
        QCOMPARE(composer.document().title(), "Trois");
        QVERIFY(!composer.find<QMdiSubWindow>("Document_3")->isMinimized());
    }

    void cascadeAndIconsPutWindowsInOrder()
    {
        Composer composer;
        composer.newBase();
        composer.newDocument("Deux");
        composer.newDocument("Trois");
        auto *area = composer.find<QMdiArea>("Documents");
        QVERIFY(composer.click("MenuAffichageCascade"));
        const QList<QMdiSubWindow *> frames = area->subWindowList(QMdiArea::StackingOrder);
        QCOMPARE(frames.size(), 3);
        for (int i = 1; i < frames.size(); ++i) {
            const QPoint step = frames[i]->pos() - frames[i - 1]->pos();
            QVERIFY(step.x() > 0 && step.y() > frames[i]->widget()->y() / 2); // each title can be read
        }

        for (QMdiSubWindow *frame : { frames[0], frames[1] }) {
            frame->showMinimized();
            frame->move(200, 100);
        }
        QVERIFY(composer.click("MenuAffichageIcone"));
        for (const QMdiSubWindow *frame : { frames[0], frames[1] })
            QCOMPARE(frame->geometry().bottom(), area->viewport()->rect().bottom());
        QCOMPARE(std::min(frames[0]->x(), frames[1]->x()), 0);
        QVERIFY(!frames[0]->geometry().intersects(frames[1]->geometry()));
    }

    // At a text size of 150 % a screen of 1366 x 768 has room for this.
    void inASmallMainWindowADocumentKeepsItsSize()
    {
        Composer composer;
        composer.newBase();
        const QSize small(910, 470);
        composer.mainWindow().resize(small);
        QApplication::processEvents();
        QCOMPARE(composer.mainWindow().size(), small);
        const auto *area = composer.find<QMdiArea>("Documents");
        const auto *frame = composer.find<QMdiSubWindow>("Document_1");
        QVERIFY(frame->height() >= frame->minimumSizeHint().height());
        QCOMPARE(area->verticalScrollBar()->maximum(), frame->height() - area->viewport()->height());
        QCOMPARE(area->horizontalScrollBar()->maximum(), 0);

        area->verticalScrollBar()->setValue(area->verticalScrollBar()->maximum());
        composer.mainWindow().resize(1000, 700);
        QApplication::processEvents();
        QTRY_COMPARE(frame->geometry(), area->viewport()->rect()); // it fills the area again
    }

    void aSmallMainWindowFollowsTheCaretAndTheFocus()
    {
        Composer composer;
        composer.newBase();
        composer.mainWindow().resize(910, 470);
        composer.mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&composer.mainWindow()));
        auto *area = composer.find<QMdiArea>("Documents");
        composer.window().treeView().setFocus();
        QApplication::processEvents();
        QCOMPARE(area->verticalScrollBar()->value(), 0); // an empty tree shows its top
        composer.selectNode(composer.addNode("Long", QString("ligne\n").repeated(100)));
        const auto shows = [area](const QWidget &field) {
            const QRect caret = field.inputMethodQuery(Qt::ImCursorRectangle).toRect();
            const QRect place(field.mapTo(area, caret.topLeft()), caret.size());
            return area->viewport()->geometry().contains(place);
        };
        auto *text = composer.find<QTextEdit>("theRichTextBox");
        text->setFocus();
        QTest::keyClick(text, Qt::Key_End, Qt::ControlModifier);
        QVERIFY(!text->textCursor().atStart());
        QTRY_VERIFY(shows(*text));

        composer.window().showDomain(Domain::Film);
        area->verticalScrollBar()->setValue(0);
        auto *description = composer.find<QWidget>("TextInformation_2");
        QVERIFY(!shows(*description));
        composer.find<QWidget>("CheckSonFilm")->setFocus();
        for (int tabs = 0; tabs < 10 && !description->hasFocus(); ++tabs)
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        QVERIFY(description->hasFocus());
        QTRY_VERIFY(shows(*description));
    }

    void theSplitterMovesWithinItsLimits()
    {
        Composer composer;
        composer.newBase();
        QWidget *tree = composer.find("ZoneArbreMemo"), *text = composer.find("ZoneInfoMemo");
        QWidget *handle = composer.find<QSplitter>("ZoneSeparateur")->handle(1);
        const int start = tree->width(), whole = tree->width() + text->width();
        const auto drag = [&](int distance) {
            const QPoint grip = handle->rect().center();
            QTest::mousePress(handle, Qt::LeftButton, {}, grip);
            QTest::mouseMove(handle, grip + QPoint(distance, 0));
            QTest::mouseRelease(handle, Qt::LeftButton, {}, handle->rect().center());
            return tree->width();
        };
        QCOMPARE(drag(40), start + 40);
        QCOMPARE(tree->width() + text->width(), whole);
        QCOMPARE(drag(400), 372);
        QCOMPARE(drag(-400), 204);
        composer.newDocument("Autre");
        QCOMPARE(composer.window().findChild<QWidget *>("ZoneArbreMemo")->width(), start);
    }

    void logoutStoresTheTitleBeingTyped()
    {
        Composer composer;
        composer.newBase();
        const RecordId node = composer.addNode("Un");
        composer.selectNode(node);
        auto *field = openTitleField(composer);
        QTRY_VERIFY(field->hasFocus());
        QTest::keyClicks(field, "Premier");
        QVERIFY(composer.mainWindow().prepareSessionEnd(false));
        QCOMPARE(composer.document().tree().node(node).titre, "Premier");
    }

    void closingStoresTheTitleBeingTyped_data()
    {
        QTest::addColumn<QString>("entry");
        QTest::newRow("Document") << "MenuDocumentFermer";
        QTest::newRow("base") << "MenuBaseFermer";
        QTest::newRow("program") << "";
    }
    void closingStoresTheTitleBeingTyped()
    {
        QFETCH(const QString, entry);
        Composer composer;
        const QString description = composer.newBase();
        const RecordId node = composer.addNode("Un");
        composer.selectNode(node);
        const auto type = [&](const QString &title) { openTitleField(composer)->setText(title); };
        const auto close
            = [&] { return entry.isEmpty() ? composer.restart(description) : composer.click(entry); };
        {
            const FullDisk full;
            type("Refusé");
            close();
            QTRY_COMPARE(composer.host.errors.size(), 1);
        }
        QVERIFY(composer.workspace().activeWindow());
        type("Premier");
        QVERIFY(close());
        QVERIFY(composer.restart(description));
        QCOMPARE(composer.document().tree().node(node).titre, "Premier");
    }

    void aUnitIsStoredWhenAnotherDocumentComesToTheFront()
    {
        Composer composer;
        composer.newBase();
        EditionForm &first = composer.window();
        const RecordId node = composer.addNode("Un");
        composer.newDocument("Deux");
        EditionForm &second = composer.window();
        composer.workspace().activate(first);
        composer.selectNode(node);
        composer.fill("Document_1/theRichTextBox", "précieux");
        const auto stored = [&] { return must(first.document().tree().loadUnit(node)).contains("cieux"); };
        {
            const FullDisk full;
            composer.workspace().activate(second);
        }
        composer.workspace().activate(first);
        runAside({}, [&] { // which may have the base
            QMetaObject::invokeMethod(
                qApp, [&] { composer.workspace().activate(second); }, Qt::BlockingQueuedConnection);
        });
        QVERIFY(!stored());
        QCOMPARE(composer.host.errors, QStringList());

        composer.workspace().activate(first);
        const int caret = first.editor().textCursor().position();
        composer.workspace().activate(second);
        QVERIFY(stored());
        QCOMPARE(first.editor().textCursor().position(), caret);
        QVERIFY(first.document().text().isUndoAvailable());
    }

    void aUnitIsStoredInAPauseWithoutDisturbingTheUser()
    {
        Composer composer;
        composer.newBase();
        const RecordId node = composer.addNode("Un");
        composer.selectNode(node);
        composer.mainWindow().activateWindow();
        composer.fill("theRichTextBox", "précieux");
        QTest::keyClick(&composer.window().editor(), Qt::Key_Left, Qt::ShiftModifier);
        const auto *title = openTitleField(composer);
        QTRY_VERIFY(title->hasFocus());
        composer.host.statuses.clear();

        QTRY_COMPARE(composer.storedText(node), "précieux");
        QVERIFY(composer.document().tree().node(node).hasText);
        QVERIFY(title->hasFocus());
        QCOMPARE(title->selectedText(), "Un");
        QCOMPARE(composer.window().editor().textCursor().selectedText(), "x");
        QCOMPARE(composer.host.statuses, QStringList());
        composer.window().editor().undo();
        QCOMPARE(composer.unitText(), "");
    }

    void aPauseStoresNothingAtTheWrongMoment()
    {
        Composer composer;
        composer.newBase();
        const RecordId node = composer.addNode("Un", "avant"), next = composer.addNode("Deux");
        composer.selectNode(node);
        composer.fill("theRichTextBox", "après");
        composer.duringWork([&] { letPausePass(composer); });
        composer.inDialog([&](QDialog &) { letPausePass(composer); });
        composer.click("MenuDocumentProprietes");
        QCOMPARE(composer.storedText(node), "avant");
        letPausePass(composer);
        QCOMPARE(composer.storedText(node), "après");

        composer.fill("theRichTextBox", "");
        letPausePass(composer);
        QCOMPARE(composer.storedText(node), "après");
        composer.selectNode(next);
        QCOMPARE(composer.storedText(node), "");
    }

    void aPauseTellsAFailureOnce()
    {
        Composer composer;
        composer.newBase();
        const RecordId node = composer.addNode("Un"), next = composer.addNode("Deux");
        composer.selectNode(node);
        composer.fill("theRichTextBox", "précieux");
        for (int failures = 0; failures < 4; failures += 2) {
            {
                const FullDisk full;
                letPausePass(composer);
                letPausePass(composer);
                QCOMPARE(composer.host.errors.size(), failures + 1);
                composer.selectNode(next);
                letPausePass(composer);
                QCOMPARE(composer.host.errors.size(), failures + 2);
            }
            letPausePass(composer);
            QCOMPARE(composer.storedText(node), composer.unitText());
            composer.fill("theRichTextBox", "encore");
        }
    }

    // Its message would end the field, and half a title would be stored.
    void aFailureInAPauseWaitsForTheTitleBeingTyped()
    {
        Composer composer;
        composer.newBase();
        composer.selectNode(composer.addNode("Un"));
        composer.fill("theRichTextBox", "précieux");
        const QPointer title = openTitleField(composer);
        QTRY_VERIFY(title->hasFocus());
        const FullDisk full;
        letPausePass(composer);
        QCOMPARE(composer.host.errors, QStringList());
        QVERIFY(title && title->hasFocus());
        composer.window().editor().setFocus();
        letPausePass(composer);
        QCOMPARE(composer.host.errors.size(), 1);
    }

    void aLargeUnitIsStoredLessOften()
    {
        Composer composer;
        composer.newBase();
        const QByteArray rtf = "{\\rtf1 texte" + QByteArray(5'000'000, '\n') + '}';
        composer.selectNode(
            must(composer.document().tree().add({ .titre = "Un", .rtf = rtf }, Place::LastChild, noNode)));
        QCOMPARE(pauseTimer(composer).interval() / 1000, 10);
    }

    void documentsOfOneTitleAreKeptApart()
    {
        Composer composer;
        const QString description = composer.newBase("Notes", "Même");
        composer.selectNode(composer.addNode("Un", "premier"));
        const RecordId second = composer.newDocument("Même");
        composer.selectNode(composer.addNode("Un", "second"));
        QVERIFY(composer.find<QMdiSubWindow>("Document_" + QString::number(second)));

        composer.pickDocumentNext(0);
        composer.click("MenuDocumentOuvrir");
        QCOMPARE(composer.host.messages, QStringList{ "Le Document sélectionné est déjà ouvert" });
        QCOMPARE(composer.unitText(), "premier");

        composer.click("MenuDocumentFermer");
        QCOMPARE(composer.unitText(), "second");
        QVERIFY(composer.find<QToolBar>("ToolbarDocument")->isVisible());

        composer.fill("theRichTextBox", "changé");
        composer.window().parentWidget()->close();
        QTRY_VERIFY(!composer.workspace().activeWindow());
        QVERIFY(!composer.find<QToolBar>("ToolbarDocument")->isVisible());
        composer.pickDocumentNext(1);
        QVERIFY(composer.restart(description));
        QCOMPARE(composer.unitText(), "changé");
    }

    void deletingADocumentIsAllOrNothing()
    {
        Composer composer;
        composer.newBase();
        composer.selectNode(composer.addNode("Un"));
        composer.fill("theRichTextBox", "tapé");
        composer.host.answers = { Answer::No, Answer::Yes, Answer::Yes };
        composer.click("MenuDocumentSupprimer");
        {
            const FullDisk full;
            composer.click("MenuDocumentSupprimer");
        }
        QCOMPARE(composer.host.errors.size(), 1);
        QCOMPARE(composer.unitText(), "tapé");

        composer.click("MenuDocumentSupprimer");
        QVERIFY(!composer.workspace().activeWindow());
        QCOMPARE(must(composer.base().documents().count()), 0);
        QVERIFY(!composer.click("MenuDocumentOuvrir"));
    }

    void anEmptiedUnitStaysEmpty()
    {
        Composer composer;
        composer.newBase();
        const RecordId first = composer.addNode("Un", "texte"), second = composer.addNode("Deux");
        composer.selectNode(first);
        composer.fill("theRichTextBox", "  ");
        composer.selectNode(second);
        QVERIFY(!composer.document().tree().node(first).hasText);
        QCOMPARE(composer.storedText(first), "");
    }

    void aUnitThatCannotBeReadIsNeverOverwritten()
    {
        Composer composer;
        composer.newBase();
        const RecordId sound = composer.addNode("Sain", "texte");
        const RecordId damaged = must(composer.document().tree().add(
            { .titre = "Abîmé", .rtf = "{\\rtf1 {coupé" }, Place::LastChild, noNode));
        composer.selectNode(sound);
        composer.selectNode(damaged);
        QCOMPARE(composer.host.errors.size(), 1);
        QVERIFY2(composer.host.errors.first().contains("Abîmé"), qPrintable(composer.host.errors.first()));
        composer.fill("theRichTextBox", "par-dessus");
        QCOMPARE(composer.unitText(), "");

        composer.selectNode(sound);
        QCOMPARE(composer.unitText(), "texte");
        QVERIFY(composer.document().tree().node(damaged).hasText);
        QCOMPARE(composer.storedText(damaged), "<unreadable>");
    }

    void aTableThatSeveralTabsCannotReadGivesOneBox()
    {
        Composer composer;
        const QString description = composer.newBase();
        const QString database = composer.base().path();
        composer.click("MenuBaseFermer");
        askShell(database, "DROP TABLE ListeLangue");

        OuvreAncienFichier(composer.workspace(), description);
        QCOMPARE(composer.host.errors.size(), 1);
        QVERIFY2(composer.host.errors[0].contains("ListeLangue"), qPrintable(composer.host.errors[0]));
    }

    void aBaseThatLacksAListOpensAndKeepsItsBackup()
    {
        Composer composer;
        const QString description = composer.newBase();
        const QString database = composer.base().path();
        composer.click("MenuBaseFermer");
        const QString backup = backupName(database, true);
        const QByteArray whole = must(readFile(backup));
        askShell(database, "DROP TABLE Terme");

        OuvreAncienFichier(composer.workspace(), description);
        QCOMPARE(composer.host.errors.value(0),
            "Chargement de liste des Termes de la base impossible.\nLa table <Terme> n'existe pas");
        composer.selectNode(composer.addNode("Un", "texte"));
        composer.click("MenuBaseFermer");
        QCOMPARE(must(readFile(backup)), whole);
    }

    void aWindowClosesByKeyAndByItsBox()
    {
        Composer composer;
        composer.newBase();
        composer.newDocument("Deux");
        composer.mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&composer.mainWindow()));
        const RecordId node = composer.addNode("Un");
        composer.selectNode(node);
        composer.window().treeView().edit(composer.document().tree().indexOf(node));
        QTest::keyClicks(QApplication::focusWidget(), "En saisie");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_F4, Qt::ControlModifier);
        QTRY_COMPARE(composer.workspace().windows().size(), 1);
        QCOMPARE(must(composer.base().niveaux().tree(2)).front().titre, "En saisie");

        // The pointer rests where it is: the frame has seen no move.
        auto *frame = composer.find<QMdiSubWindow>("Document_1");
        const int barHeight = frame->widget()->y();
        QTest::mouseClick(frame, Qt::LeftButton, {}, { frame->width() - barHeight / 2 - 2, barHeight / 2 });
        QTRY_VERIFY(composer.workspace().windows().empty());
    }

    void whatATabHoldsIsNotLostUnasked()
    {
        Composer composer;
        const QString description = composer.newBase();
        composer.window().showDomain(Domain::Glossaire);
        composer.fill("TextTermeGlossaire", "Étamine");
        composer.window().showDomain(Domain::Zozi);

        composer.host.questions.clear();
        composer.host.answers = { Answer::No, Answer::Cancel, Answer::No };
        for (const char *entry : { "MenuDocumentFermer", "MenuBaseFermer", "MenuBaseQuitter" })
            QVERIFY(composer.click(entry));
        QVERIFY(composer.mainWindow().isVisible());
        QCOMPARE(composer.host.questions,
            QStringList(3,
                "La saisie de l'onglet GLOSSAIRE n'a pas été enregistrée. Souhaitez-vous tout de même "
                "fermer ?"));
        QCOMPARE(composer.window().domain(), Domain::Glossaire);
        QCOMPARE(composer.find<QLineEdit>("TextTermeGlossaire")->text(), "Étamine");

        composer.host.answers = { Answer::Yes };
        composer.click("MenuDocumentFermer");
        QVERIFY(composer.workspace().windows().empty());
        QVERIFY(composer.click("MenuBaseQuitter"));
        QVERIFY(!composer.mainWindow().isVisible());
    }

    void theProgramStaysWhileWorkIsRunning()
    {
        Composer composer;
        composer.newBase();
        composer.duringWork([&] { QVERIFY(!composer.mainWindow().close()); });
        QVERIFY(composer.session().IsBaseOpen() && composer.mainWindow().isVisible());
    }

    // Keys that were typed ahead arrive together, before the window has closed.
    void aWindowNeverClosesUnderTheNextCommand()
    {
        Composer composer;
        composer.newBase();
        composer.window().close();
        runAside({}, [] {});
        QCOMPARE(composer.workspace().windows().size(), 1);

        composer.inDialog([&](QDialog &) {
            composer.window().close(); // also the key that comes after the command's
            QApplication::processEvents();
            QCOMPARE(composer.workspace().windows().size(), 1);
            composer.fill("txtFields_0", "Autre");
            composer.click("cmdAdd");
        });
        composer.window().close();
        composer.click("MenuDocumentProprietes");
        QCOMPARE(composer.document().title(), "Autre");
    }

    void tabStopsThatAnotherWindowHasShownCountAsChanged()
    {
        Composer composer;
        composer.newBase();
        composer.selectNode(composer.addNode("Un"));
        QVERIFY(!composer.window().TabsChanged());
        changeParagraphs(composer.window().editor().textCursor(),
            [](RtfLayout &layout) { layout.tabs += RtfTab{ 10800 }; });
        QVERIFY(composer.window().TabsChanged());
        QVERIFY(!composer.window().TabsChanged());
        composer.newDocument("Autre");
        composer.selectNode(composer.addNode("Deux"));
        QVERIFY(composer.window().TabsChanged());
    }

    void theRightButtonOffersTheMenuOfTheText()
    {
        Composer composer;
        composer.newBase();
        const auto *menu = composer.find<QMenu>("MenuUniteTextuelle");
        QWidget &text = *composer.window().editor().viewport();
        composer.rightClick(text, { 5, 5 }); // before a node is chosen, there is no text
        QVERIFY(!menu->isVisible());
        composer.selectNode(composer.addNode("Un"));
        composer.rightClick(text, { 5, 5 });
        QVERIFY(menu->isVisible());
        QVERIFY(composer.find<QAction>("MenuUniteTextuelleFormatCaracteres")->isEnabled());
    }

    void menusFollowTheWindowAndItsTab()
    {
        Composer composer;
        const auto shortcut
            = [&](const char *name) { return composer.find<QAction>(name)->shortcut().toString(); };
        const auto enabled = [&](const char *name) { return composer.find<QAction>(name)->isEnabled(); };
        QCOMPARE(shortcut("MenuBaseOuvrir"), "Ctrl+O");
        QVERIFY(!enabled("MenuBaseFermer") && !enabled("MenuDocumentNouveau"));

        composer.newBase();
        QCOMPARE(shortcut("MenuDocumentOuvrir"), "Ctrl+O");
        QCOMPARE(shortcut("MenuBaseOuvrir"), "");
        QVERIFY(!enabled("ToolbarGeneral/nouvelle") && !enabled("ajouter"));
        QVERIFY(enabled("MenuEditionAnnuler") && enabled("MenuEditionToutSelectionner"));
        QStringList domains;
        for (const QAction *entry : composer.find<QMenu>("MenuDomaine")->actions())
            if (entry->isVisible())
                domains << entry->text();
        QCOMPARE(domains, QStringList({ "&Zozi", "&Bibliographie", "&Glossaire" }));
    }
};

QTEST_MAIN(TestDocuments)
#include "tst_documents.moc"
