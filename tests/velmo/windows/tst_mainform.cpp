#include "tests/support/velmoprogram.h"

#include "common/core/files.h"
#include "common/gui/dialogs/dialogkeys.h"
#include "common/gui/dialogs/filechooser.h"

#include <QLineEdit>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenu>
#include <QPlainTextEdit>
#include <QScrollBar>
#include <QSignalSpy>
#include <QStyleOptionTitleBar>

using namespace velmo;

// The main window with its three kinds of document side by side.
class TestMainForm : public QObject
{
    Q_OBJECT

    std::unique_ptr<Program> program;

    bool create(const QString &option, const QString &file)
    {
        program->host.files << program->path(file);
        return program->click(option) && program->click("MenuBaseNouvelle");
    }
    QMdiSubWindow *front() { return program->find<QMdiArea>("Documents")->activeSubWindow(); }
    QStringList places()
    {
        QStringList places;
        for (const QString name : { "MemoForm", "BiblioForm", "GlossaireForm" }) {
            const QRect place = program->find(name)->parentWidget()->geometry();
            places << QString("%1 %2,%3 %4x%5")
                          .arg(name)
                          .arg(place.x())
                          .arg(place.y())
                          .arg(place.width())
                          .arg(place.height());
        }
        return places;
    }

    // With a pointer that has rested there since before the window came up.
    void clickCloseBox()
    {
        QMdiSubWindow *frame = front();
        QStyleOptionTitleBar bar;
        bar.initFrom(frame);
        bar.subControls = QStyle::SC_All;
        bar.titleBarFlags = frame->windowFlags();
        bar.rect.setHeight(frame->style()->pixelMetric(QStyle::PM_TitleBarHeight, &bar, frame));
        const QRect box = frame->style()->subControlRect(
            QStyle::CC_TitleBar, &bar, QStyle::SC_TitleBarCloseButton, frame);
        QTest::mouseClick(frame, Qt::LeftButton, {}, box.center());
        QApplication::processEvents();
    }

private slots:
    void init()
    {
        program = std::make_unique<Program>();
        Options options;
        options.confirmClosing = false;
        options.reopenLastFiles = true;
        options.keepDocumentPlaces = true;
        program->session().setOptions(options);
    }
    void cleanup() { program.reset(); }

    // Also from a field whose editor knows the key for something of its own.
    void everyShortcutRunsItsEntry_data()
    {
        QTest::addColumn<QString>("option");
        QTest::addColumn<QString>("field");
        QTest::newRow("a line") << "OptionMemo"
                                << "NomNoeud";
        QTest::newRow("a list with a line") << "OptionBiblio"
                                            << "TextAuteur";
        QTest::newRow("a text") << "OptionBiblio"
                                << "TextDescription";
        QTest::newRow("a definition") << "OptionGlossaire"
                                      << "TextDefinition";
    }
    void everyShortcutRunsItsEntry()
    {
        QFETCH(QString, option);
        QFETCH(QString, field);
        QVERIFY(create("OptionMemo", "A.MMO") && create("OptionBiblio", "A.BIB")
            && create("OptionGlossaire", "A.GLO"));
        QVERIFY(program->click(option));
        QVERIFY(program->fill(field, "un deux"));
        for (QAction *entry : program->window().findChildren<QAction *>(Qt::FindDirectChildrenOnly)) {
            if (entry->shortcut().isEmpty() || !entry->isEnabled())
                continue;
            entry->disconnect(); // the key is to be seen, not what the entry does
            const QSignalSpy chosen(entry, &QAction::triggered);
            const QKeyCombination key = entry->shortcut()[0];
            QTest::keyClick(QApplication::focusWidget(), key.key(), key.keyboardModifiers());
            QVERIFY2(chosen.size() == 1, qPrintable(entry->shortcut().toString()));
        }
    }

    void ctrlYRedoesBesideAGlossary()
    {
        installDialogKeys();
        QVERIFY(create("OptionGlossaire", "A.GLO") && create("OptionBiblio", "A.BIB"));
        QVERIFY(program->fill("TextDescription", "Roman"));
        for (const Qt::Key key : { Qt::Key_Z, Qt::Key_Y }) {
            QTest::keyClick(QApplication::focusWidget(), key, Qt::ControlModifier);
            const QString text = program->find<QPlainTextEdit>("TextDescription")->toPlainText();
            QCOMPARE(text, key == Qt::Key_Y ? "Roman" : "");
        }
    }

    void whatIsTypedBelongsToTheChosenKind()
    {
        QVERIFY(create("OptionMemo", "A.MMO"));
        QVERIFY(program->fill("NomNoeud", "Été"));
        auto *name = program->find<QLineEdit>("NomNoeud");
        QVERIFY(program->click("OptionBiblio")); // of which none is open
        QVERIFY(!name->hasFocus());
        QVERIFY(program->find<QAction>("MenuBaseNouvelle")->isEnabled());
        QTest::mouseClick(name, Qt::LeftButton);
        QVERIFY(name->hasFocus());
        QCOMPARE(program->session().activeKind(), Kind::Memo);
    }

    void aMemoStandsInFrontOfItsLinkedFiles()
    {
        QVERIFY(create("OptionGlossaire", "A.GLO"));
        program->session().glossaire()->add({ "arbre", "plante", "Divers" });
        QVERIFY(program->click("MenuBaseSauver") && program->click("MenuBaseFermer"));
        QVERIFY(create("OptionMemo", "A.MMO"));
        program->session().memo()->setLinks({ .glossaire = program->path("A.GLO") });
        program->session().memo()->add(program->session().memo()->root(), { .nom = "Lettre" });
        QVERIFY(program->click("MenuBaseSauver") && program->click("MenuBaseFermer"));

        program->host.files << program->path("A.MMO");
        QVERIFY(program->click("MenuBaseOuvrir"));
        QVERIFY(program->session().glossaire());
        QCOMPARE(front()->widget(), program->find("MemoForm"));
        QVERIFY(front()->isAncestorOf(QApplication::focusWidget()));

        MemoLinks links = program->session().memo()->links();
        links.closeLinkedFiles = true;
        program->session().memo()->setLinks(links);
        program->host.answers = { Answer::No };
        QVERIFY(program->click("MenuBaseFermer"));
        QVERIFY(!program->session().glossaire());
        QCOMPARE(program->session().activeKind(), Kind::Memo);
    }

    void theFileOfAnotherOpenDocumentIsRefused()
    {
        QVERIFY(create("OptionGlossaire", "A.GLO"));
        program->session().glossaire()->add({ "arbre", "plante", "Divers" });
        QVERIFY(program->click("MenuBaseSauver"));
        const QString taken = program->path("A.GLO");
        const QByteArray before = *readFile(taken);

        program->host.files << taken; // then the chooser comes again
        QVERIFY(create("OptionMemo", "A.MMO"));
        QCOMPARE(program->session().memo()->path(), program->path("A.MMO"));
        program->host.files << taken;
        QVERIFY(program->click("MenuBaseSauverSous"));
        QCOMPARE(*readFile(taken), before);
        QCOMPARE(program->host.messages.filter("est ouvert dans le programme").size(), 2);
    }

    void loggingOutAsksAboutUnsavedWork()
    {
        QVERIFY(create("OptionMemo", "A.MMO"));
        QVERIFY(program->window().endSession(false));
        QVERIFY(program->fill("NomNoeud", "Été"));
        QVERIFY(!program->window().endSession(false));
        QCOMPARE(program->host.questions, QStringList());

        program->host.answers = { Answer::Cancel, Answer::Cancel, Answer::Yes };
        QVERIFY(program->click("MenuBaseQuitter"));
        QCOMPARE(program->host.questions.size(), 1);
        QVERIFY(!program->window().endSession(true));
        QVERIFY(program->window().isVisible() && program->session().hasUnsavedWork());
        QVERIFY(program->window().endSession(true));
        QVERIFY(readFile(program->path("A.MMO"))->contains("nom_branche \xC9t\xE9"));
    }

    // Letters typed by slip, with Ctrl missed: neither a reference nor a term can be made of them.
    void aRefusedEntryKeepsNoDocumentFromBeingSaved()
    {
        QVERIFY(create("OptionMemo", "A.MMO") && create("OptionBiblio", "A.BIB")
            && create("OptionGlossaire", "A.GLO"));
        program->session().memo()->add(program->session().memo()->root(), { .nom = "Lettre" });
        program->session().biblio()->add({ .theme = "Divers", .auteurs = "Hugo", .titre = "Odes" });
        QVERIFY(program->fill("TextAuteur", "q") && program->fill("TextMot", "q"));
        QVERIFY(program->click("MenuFenetreIconifier") && program->click("OptionMemo"));

        program->host.answers = { Answer::Yes, Answer::Yes, Answer::Yes };
        QVERIFY(program->click("MenuBaseQuitter"));
        QCOMPARE(program->host.messages,
            QStringList({ "Vous devez saisir obligatoirement le titre de la référence.",
                "Vous devez saisir obligatoirement la définition du terme à ajouter." }));
        QVERIFY(program->fileText("A.MMO").contains("Lettre") && program->fileText("A.BIB").contains("Odes"));
        QVERIFY(program->window().isVisible());
        QCOMPARE(front()->widget(), program->find("GlossaireForm"));
        QVERIFY(!front()->isMinimized());
        QCOMPARE(front()->widget()->focusWidget(), program->find("TextDefinition"));

        program->host.answers = { Answer::No, Answer::No }; // only the entries are left to ask about
        QVERIFY(program->click("MenuBaseQuitter"));
        QVERIFY(!program->window().isVisible());
    }

    void aTerminatedProgramSavesWhatWasTyped()
    {
        QVERIFY(create("OptionGlossaire", "A.GLO") && program->fill("TextMot", "arbre"));
        QVERIFY(program->fill("TextDefinition", "plante"));
        QVERIFY(create("OptionMemo", "A.MMO") && program->fill("NomNoeud", "Stored"));
        QVERIFY(program->click("MemoForm/Ajouter") && program->fill("NomNoeud", "Typed"));
        program->session().saveUnattended();
        QCOMPARE(program->host.messages + program->host.questions + program->host.errors, QStringList());
        QVERIFY(
            program->fileText("A.MMO").contains("Stored") && program->fileText("A.MMO").contains("Typed"));
        QVERIFY(program->fileText("A.GLO").contains("plante"));
    }

    void autosaveWaitsForAnOpenDialog()
    {
        program->session().setOptions({ .autosave = true });
        QVERIFY(create("OptionMemo", "A.MMO") && program->fill("NomNoeud", "Été"));
        QVERIFY(program->click("MemoForm/Ajouter"));
        program->session().autosave().now = [] { return QDateTime::currentMSecsSinceEpoch() + 86'400'000; };
        program->window().findChild<QTimer *>("Timer1")->start(1);
        program->inDialog([&](QDialog &) {
            QTest::qWait(50);
            QVERIFY(program->session().memo()->isModified());
        });
        QVERIFY(program->click("PushAbout"));
        QTRY_VERIFY(!program->session().memo()->isModified());
    }

    void aRecentFileOpensFromItsMenu()
    {
        for (const char *name : { "A.GLO", "B.GLO" }) {
            QVERIFY(create("OptionGlossaire", name));
            program->session().glossaire()->add({ "arbre", "plante", "Divers" });
            QVERIFY(program->click("MenuBaseSauver") && program->click("MenuBaseFermer"));
        }
        QVERIFY(program->click("MenuGlossaireFile_1")); // the older one
        QCOMPARE(program->session().glossaire()->path(), program->path("A.GLO"));
    }

    void everythingCanBeReachedInTheSmallestWindow()
    {
        QVERIFY(create("OptionBiblio", "A.BIB"));
        program->window().resize(1, 1);
        QApplication::processEvents();
        for (const char *name : { "OptionMemo", "OptionBiblio", "OptionGlossaire" })
            QVERIFY2(program->find(name)->width() >= program->find(name)->sizeHint().width(), name);
        QScrollBar *bar = program->find<QMdiArea>("Documents")->verticalScrollBar();
        QTRY_VERIFY(bar->isVisible());
        bar->setValue(bar->maximum());
        QVERIFY(front()->geometry().bottom() <= front()->parentWidget()->height());

        // What was clicked must stay in its place for a second click.
        bar->setValue(0);
        QTest::mouseClick(program->find("TextTitre"), Qt::LeftButton);
        program->find("AjoutBiblio")->setFocus();
        QApplication::processEvents();
        QCOMPARE(bar->value(), 0);
        QTest::keyClick(program->find("TextTitre"), Qt::Key_End);
        program->find("TextTitre")->setFocus();
        program->find("AjoutBiblio")->setFocus(Qt::TabFocusReason);
        QTRY_VERIFY(bar->value() > 0);

        // A click that leads back from another program brings the focus before it arrives.
        bar->setValue(0);
        QEvent left(QEvent::ApplicationDeactivate);
        QApplication::sendEvent(qApp, &left);
        program->find("TextTitre")->setFocus();
        program->find("AjoutBiblio")->setFocus(Qt::ActiveWindowFocusReason);
        QApplication::processEvents();
        QCOMPARE(bar->value(), 0);
    }

    // It must not flicker for ever between two layouts, whatever part of the long name is in sight.
    void aLongNameAtTheBottomOfTheTreeDoesNotHang()
    {
        QVERIFY(create("OptionMemo", "A.MMO"));
        for (int item = 0; item < 12; ++item) { // each comes before those that are there
            QVERIFY(program->fill("NomNoeud", item == 0 ? QString(200, 'W') : QString::number(item)));
            QVERIFY(program->click("MemoForm/Ajouter"));
        }
        auto *tree = program->find<QAbstractItemView>("ArbreMemo");
        for (int height = 100; height < 300; ++height) {
            tree->resize(tree->width(), height);
            QApplication::processEvents();
        }
    }

    void everythingCanBeReachedInACascade()
    {
        QVERIFY(create("OptionMemo", "A.MMO") && create("OptionBiblio", "A.BIB")
            && create("OptionGlossaire", "A.GLO"));
        QVERIFY(program->click("MenuFenetreCascade"));
        const auto *area = program->find<QMdiArea>("Documents");
        for (const QMdiSubWindow *window : area->subWindowList())
            QVERIFY2(area->viewport()->rect().contains(window->geometry()), qPrintable(places().join(", ")));
    }

    void minimisedWindowsAreLinedUp()
    {
        QVERIFY(program->click("MenuFenetreIconifier"));
        QVERIFY(program->window().isMinimized()); // there is no other
        program->window().showNormal();

        QVERIFY(create("OptionMemo", "A.MMO") && create("OptionBiblio", "A.BIB"));
        QVERIFY(program->click("MenuFenetreIconifier") && program->click("MenuFenetreIconifier"));
        QVERIFY(!program->window().isMinimized());
        const QList<QMdiSubWindow *> icons = program->find<QMdiArea>("Documents")->subWindowList();
        icons[0]->move(90, 20);
        QVERIFY(program->click("MenuFenetreIcones"));
        QVERIFY(icons[0]->isMinimized() && icons[1]->isMinimized());
        const int bottom = icons[0]->parentWidget()->height() - icons[0]->height();
        QCOMPARE(icons[0]->pos(), QPoint(0, bottom));
        QCOMPARE(icons[1]->pos(), QPoint(icons[0]->width(), bottom));
    }

    void theCloseBoxAsksFirst()
    {
        QVERIFY(create("OptionMemo", "A.MMO") && create("OptionGlossaire", "A.GLO"));
        QVERIFY(program->fill("TextDefinition", "plante"));
        program->host.answers = { Answer::Cancel, Answer::No };
        clickCloseBox();
        QVERIFY(program->session().glossaire());
        clickCloseBox();
        QCOMPARE(program->host.questions, QStringList(2, "Souhaitez-vous sauvegarder le Glossaire ?"));
        QVERIFY(!program->session().glossaire() && program->session().memo());
    }

    void theMenuListsTheWindows()
    {
        QVERIFY(create("OptionMemo", "A.MMO") && create("OptionBiblio", "A.BIB"));
        QVERIFY(program->click("MenuFenetreIconifier") && program->click("MenuFenetreIconifier"));
        auto *menu = program->find<QMenu>("MenuFenetre");
        for (int opened = 0; opened < 2; ++opened)
            emit menu->aboutToShow();
        const QList<QAction *> listed = menu->actions().last(2);
        QCOMPARE(listed[0]->text() + listed[1]->text(), "ZoziBibliographie");
        QVERIFY(menu->actions().at(menu->actions().size() - 3)->isSeparator());
        listed[0]->trigger();
        QCOMPARE(front()->widget(), program->find("MemoForm"));
        QVERIFY(!front()->isMinimized());
        QCOMPARE(program->session().activeKind(), Kind::Memo);
    }

    // As the chooser closes, a window manager may give the keyboard to another window, or to none.
    void aMinimisedWindowComesBackWithItsFocus()
    {
        QVERIFY(create("OptionGlossaire", "A.GLO"));
        QVERIFY(create("OptionMemo", "A.MMO") && program->fill("NomNoeud", "Été"));
        QVERIFY(program->click("MenuFenetreIconifier"));
        QVERIFY(QApplication::focusWidget() != program->find("NomNoeud"));
        QVERIFY(program->click("OptionMemo"));
        QCOMPARE(QApplication::focusWidget(), program->find("NomNoeud"));

        QVERIFY(program->click("MenuFenetreIconifier"));
        auto *menu = program->find<QMenu>("MenuFenetre");
        emit menu->aboutToShow();
        menu->actions().last()->trigger();
        QCOMPARE(QApplication::focusWidget(), program->find("NomNoeud"));
    }

    void aLookAtAnotherKindLeavesTheFocusInItsField()
    {
        QVERIFY(create("OptionGlossaire", "A.GLO"));
        program->find("TextDefinition")->setFocus();
        QVERIFY(program->click("OptionBiblio")); // which has no document to type into
        QVERIFY(!front()->isAncestorOf(QApplication::focusWidget()));
        QVERIFY(program->click("OptionGlossaire"));
        QCOMPARE(QApplication::focusWidget(), program->find("TextDefinition"));
    }

    void aNewDocumentGetsTheKeyboard()
    {
        QWidget other;
        other.show();
        program->inDialog([&](QDialog &chooser) {
            other.activateWindow();
            QTRY_VERIFY(other.isActiveWindow());
            chooser.reject();
        });
        runFileChooser({ FileQuestion::New }, &program->window());
        QVERIFY(create("OptionGlossaire", "A.GLO"));
        QTRY_COMPARE(QApplication::focusWidget(), program->find("TextMot"));
    }

    void everythingComesBackWhereItWas()
    {
        QVERIFY(create("OptionMemo", "A.MMO") && create("OptionBiblio", "A.BIB")
            && create("OptionGlossaire", "A.GLO"));
        program->session().memo()->add(program->session().memo()->root(), { .nom = "Lettre" });
        program->session().biblio()->add({ .theme = "Divers", .auteurs = "Hugo", .titre = "Odes" });
        program->session().glossaire()->add({ "arbre", "plante", "Divers" });
        program->find("MemoForm")->parentWidget()->setGeometry(30, 40, 700, 500);
        program->find("GlossaireForm")->parentWidget()->setGeometry(110, 20, 610, 520);
        QVERIFY(program->click("OptionMemo") && program->click("MenuFenetreIconifier"));
        QVERIFY(program->click("OptionBiblio"));
        const QStringList before = places();
        for (int start = 0; start < 3; ++start) {
            program->host.answers = { Answer::Yes, Answer::Yes, Answer::Yes };
            QVERIFY(program->restart());
            QCOMPARE(places(), before);
            QVERIFY(program->find("MemoForm")->parentWidget()->isMinimized());
            QCOMPARE(front()->widget(), program->find("BiblioForm"));
            QCOMPARE(program->session().activeKind(), Kind::Biblio);
        }
    }

    void besideAMaximisedDocumentEachKeepsItsPlace()
    {
        const auto frame = [&](const char *name) { return program->find(name)->parentWidget(); };
        QVERIFY(create("OptionMemo", "A.MMO") && create("OptionBiblio", "A.BIB")
            && create("OptionGlossaire", "A.GLO"));
        program->session().memo()->add(program->session().memo()->root(), { .nom = "Lettre" });
        program->session().biblio()->add({ .theme = "Divers", .auteurs = "Hugo", .titre = "Odes" });
        program->session().glossaire()->add({ "arbre", "plante", "Divers" });
        frame("MemoForm")->setGeometry(30, 40, 700, 500);
        frame("BiblioForm")->setGeometry(50, 30, 690, 510);
        frame("GlossaireForm")->setGeometry(110, 20, 610, 520);
        const QStringList before = places();
        QVERIFY(program->click("OptionMemo"));
        frame("MemoForm")->showMaximized();
        for (int start = 0; start < 2; ++start) {
            program->host.answers = { Answer::Yes, Answer::Yes, Answer::Yes };
            QVERIFY(program->restart());
            QVERIFY(front()->isMaximized());
            QCOMPARE(front()->geometry(), front()->parentWidget()->rect());
        }
        front()->showNormal(); // and no other is left maximised behind it
        QCOMPARE(places(), before);
    }
};

QTEST_MAIN(TestMainForm)
#include "tst_mainform.moc"
