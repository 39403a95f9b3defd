#include "tarnel/search/findcommands.h"
#include "tests/support/fulldisk.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

#include <QClipboard>
#include <QComboBox>
#include <QLineEdit>
#include <QMdiSubWindow>
#include <QSignalSpy>

using namespace tarnel;

namespace
{

enum PasteChoice { PasteBefore, PasteInside, PasteAfter };

// "A(b c*) d": children in brackets, "/" after a Noeud that has none, "!" after a Feuille that has some, "*"
// after a node with a text.
QString sketch(const std::vector<Niveau> &nodes)
{
    QString text;
    for (size_t i = 0; i < nodes.size(); ++i) {
        const int step = (i + 1 < nodes.size() ? nodes[i + 1].depth : 0) - nodes[i].depth;
        const bool isNoeud = nodes[i].kind == NodeKind::Noeud;
        text += nodes[i].titre + (nodes[i].hasText ? "*" : "");
        text += step > 0 ? (isNoeud ? "(" : "!(") : (isNoeud ? "/" : "") + QString(-step, ')') + ' ';
    }
    return text.trimmed();
}

} // namespace

class TreeUser : public Composer
{
public:
    TreeUser() { description = newBase(); }

    QString shown() { return sketch(document().tree().branch()); }
    QString stored(RecordId id = 0) { return sketch(must(base().niveaux().tree(id ? id : document().id()))); }
    // What the window shows, provided that the base holds the same.
    QString tree() { return shown() == stored() ? shown() : shown() + " <> " + stored(); }
    QString current() { return document().tree().node(document().currentNode()).titre; }

    bool add(const QString &entry, const QString &name)
    {
        host.inputs = { name };
        return click("MenuArborescence" + entry);
    }
    bool answer(const QString &action, Answer answer)
    {
        host.answers = { answer };
        return click(action);
    }
    void press(Qt::Key key, Qt::KeyboardModifier modifier = Qt::ControlModifier)
    {
        window().treeView().setFocus();
        QTest::keyClick(&window().treeView(), key, modifier);
        QApplication::processEvents();
    }
    void paste(PasteChoice choice)
    {
        host.choices = { choice };
        press(Qt::Key_V);
    }
    void type(const QString &text) { fill(QString("Document_%1/theRichTextBox").arg(document().id()), text); }
    void closeDocument() { click("MenuDocumentFermer"); }
    void open(RecordId id) { workspace().OuvreFenetreDocument(id); }

    // A(a* b*) B, with a current.
    void plant()
    {
        top = addNode("A");
        a = addNode("a", "texte a", top);
        b = addNode("b", "texte b", top);
        other = addNode("B");
        selectNode(a);
    }

    QString description;
    RecordId top = 0, a = 0, b = 0, other = 0;
};

class TreeTest : public QObject
{
    Q_OBJECT

private slots:
    void addsAtEveryPlace()
    {
        TreeUser user;
        QVERIFY(!user.add("FeuilleEnfant", "x") && !user.add("NoeudInsert", "x"));
        QVERIFY(!user.click("MenuArborescenceSupprimerArbre") && !user.click("MenuArborescenceCollerArbre"));
        QVERIFY(user.add("Feuille", "m:1|é"));
        QCOMPARE(user.host.questions.last(), "Saisissez le nom de la nouvelle Feuille en Racine");
        user.selectNode(user.document().tree().firstNode());
        user.type("pas encore rangé");
        for (const char *entry :
            { "NoeudInsert", "Noeud", "FeuilleInsert", "Feuille", "FeuilleEnfant", "NoeudEnfant" }) {
            QVERIFY(user.add(entry, entry));
        }
        QVERIFY(user.add("Noeud", ""));
        QCOMPARE(user.tree(), "NoeudInsert/ FeuilleInsert m:1|é(FeuilleEnfant NoeudEnfant/) Feuille Noeud/");
        QCOMPARE(user.current(), "m:1|é");
        QCOMPARE(user.unitText(), "pas encore rangé");
        QVERIFY(user.window().treeView().isExpanded(user.window().treeView().currentIndex()));
    }

    void theOldTextRestsWhenANodeIsAdded()
    {
        TreeUser user;
        user.plant();
        user.mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&user.mainWindow()));
        QTextEdit &text = user.window().editor();
        text.setFocus();
        text.moveCursor(QTextCursor::End);
        const auto press = [&](Qt::Key key, Qt::KeyboardModifiers held = {}) {
            QTest::keyClick(QApplication::focusWidget(), key, held);
        };
        press(Qt::Key_S);
        press(Qt::Key_Z, Qt::ControlModifier);
        user.window().editor().restUntilMoved(); // as after a citation
        QVERIFY(user.add("NoeudEnfant", "suite"));
        text.selectAll();
        QApplication::clipboard()->setText("copié");

        const auto compose = [&](const QString &waiting, const QString &letter) {
            QInputMethodEvent event(waiting, {});
            event.setCommitString(letter);
            QApplication::sendEvent(&text, &event);
        };
        const std::function<void()> changes[] = {
            [&] { press(Qt::Key_E); },
            [&] { press(Qt::Key_Return); },
            [&] { press(Qt::Key_Tab); },
            [&] { press(Qt::Key_Backspace); },
            [&] { press(Qt::Key_Delete, Qt::ControlModifier); },
            [&] { press(Qt::Key_V, Qt::ControlModifier); },
            [&] { press(Qt::Key_Z, Qt::ControlModifier); },
            [&] { user.click("MenuEditionAnnuler"); },
            [&] { user.click("MenuEditionColler"); },
            [&] { user.click("gras"); },
            [&] { compose("^", {}); },
            [&] { compose({}, "ê"); },
        };
        const QString hint = "Cliquez sur un node, puis dans son texte, pour écrire.";
        for (const auto &change : changes) {
            user.host.statuses.clear();
            change();
            QCOMPARE(user.host.statuses.value(user.host.statuses.size() - 1), hint);
            QCOMPARE(text.textCursor().selectedText(), "texte a");
        }
        QVERIFY(!user.document().text().isModified());

        press(Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier);
        QCOMPARE(user.unitText(), "texte as");
        press(Qt::Key_A, Qt::ControlModifier);
        press(Qt::Key_X, Qt::ControlModifier);
        QCOMPARE(user.unitText(), "");
        QCOMPARE(QApplication::clipboard()->text(), "texte as");
        press(Qt::Key_Z, Qt::ControlModifier); // takes back only what was done at rest
        QCOMPARE(user.unitText(), "texte as");
        press(Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier);
        QCOMPARE(user.unitText(), "");

        press(Qt::Key_Backtab, Qt::ShiftModifier);
        QCOMPARE(QApplication::focusWidget(), &user.window().treeView());
        QCOMPARE(user.host.statuses.last(), "");
        press(Qt::Key_Tab);
        press(Qt::Key_E);
        QCOMPARE(user.unitText(), "e");
        text.selectAll();
        QVERIFY(user.add("NoeudEnfant", "fin"));
        press(Qt::Key_Backtab, Qt::ShiftModifier);
        press(Qt::Key_Tab);
        press(Qt::Key_T);
        QCOMPARE(user.unitText(), "et");
        QVERIFY(user.add("NoeudEnfant", "fin"));
        QTest::mouseClick(text.viewport(), Qt::LeftButton);
        press(Qt::Key_T);
        QCOMPARE(user.unitText().size(), 3);
    }

    void aSentenceDoesNotGoOnInTheNeighbourOfADeletedNode()
    {
        TreeUser user;
        user.plant();
        QTextEdit &text = user.window().editor();
        text.setFocus();
        QTest::keyClick(&text, Qt::Key_X);
        QVERIFY(user.add("NoeudInsert", "avant"));
        QVERIFY(user.answer("MenuArborescenceSupprimer", Answer::Yes));
        QTest::keyClick(&text, Qt::Key_X);
        QCOMPARE(user.unitText(), "texte b");
        text.selectAll();
        QTest::keyClick(&text, Qt::Key_X, Qt::ControlModifier);
        QCOMPARE(user.unitText(), "");
        QTest::keyClick(&text, Qt::Key_Z, Qt::ControlModifier);
        QCOMPARE(user.unitText(), "texte b");
    }

    // What is typed there was meant for a text.
    void lettersInTheTreeChangeNoNode()
    {
        TreeUser user;
        user.plant();
        user.press(Qt::Key_B, Qt::NoModifier);
        QCOMPARE(user.host.statuses.last(), "Cliquez sur un node, puis dans son texte, pour écrire.");
        QCOMPARE(user.current(), "a");
    }

    void theOnlyNodeCanBeChosenWithAnArrow()
    {
        TreeUser user;
        QVERIFY(user.add("Feuille", "seule"));
        QCOMPARE(user.document().currentNode(), noNode);
        user.press(Qt::Key_Down, Qt::NoModifier);
        QCOMPARE(user.current(), "seule");
    }

    void renamesInPlace()
    {
        TreeUser user;
        user.plant();
        user.type("en cours");
        TreeView &view = user.window().treeView();
        const auto rename = [&](const QString &title, Qt::Key end = Qt::Key_Return) {
            view.edit(view.currentIndex());
            auto *field = view.findChild<QLineEdit *>();
            field->setText(title);
            QTest::keyClick(field, end);
            QTRY_VERIFY(!view.findChild<QLineEdit *>());
        };
        rename("par Tab", Qt::Key_Tab);
        QCOMPARE(user.current(), "par Tab");
        rename("collé\nen deux lignes");
        QCOMPARE(user.current(), "collé en deux lignes");
        const QString title(300, 'x');
        rename(title);
        rename("");
        {
            const FullDisk full;
            rename("refusé");
            QTRY_COMPARE(user.host.errors.size(), 1);
        }
        QVERIFY(user.host.errors.first().startsWith("Mise à jour du niveau annulée"));
        QCOMPARE(user.tree(), "A(" + title + "* b*) B");
        user.selectNode(user.b);
        QCOMPARE(user.storedText(user.a), "en cours");
    }

    void aTitleWaitsForRunningWork()
    {
        TreeUser user;
        user.plant();
        user.mainWindow().activateWindow();
        TreeView &view = user.window().treeView();
        view.edit(view.currentIndex());
        auto *field = view.findChild<QLineEdit *>();
        QTRY_VERIFY(field->hasFocus());
        field->setText("nouveau");
        user.duringWork([&] {
            view.setFocus();
            QCOMPARE(user.current(), "a");
        });
        QTRY_COMPARE(user.tree(), "A(nouveau* b*) B");
    }

    // Storing a node's first text changes its picture, below the open field of its title.
    void commandsTakeTheTypedTitle()
    {
        TreeUser user;
        TreeView &view = user.window().treeView();
        const auto typeTextAndTitle = [&](const QString &title) {
            user.selectNode(user.addNode("a"));
            user.type("texte");
            view.edit(view.currentIndex());
            QTest::keyClicks(view.findChild<QLineEdit *>(), title);
        };
        for (const QString command : { "MenuDomaineExporterMemo", "MenuDomaineMemoComparer",
                 "MenuDomaineImportMMO", "MenuBaseSauverSous", "MenuArborescenceSupprimer" }) {
            typeTextAndTitle(command);
            QVERIFY(user.click(command));
            QTRY_VERIFY(!view.findChild<QLineEdit *>());
            QCOMPARE(user.current(), command);
        }
        QVERIFY(user.host.questions.last().contains("<MenuArborescenceSupprimer>"));

        typeTextAndTitle("abandon");
        QVERIFY(user.document().SaveTextUnit());
        QVERIFY(user.click("MenuEditionCopier"));
        auto *field = view.findChild<QLineEdit *>();
        QCOMPARE(field->text(), "abandon");
        QTest::keyClick(field, Qt::Key_Escape);
        QCOMPARE(user.current(), "a");
    }

    void onlyAClickOnTheChosenTitleRenames()
    {
        TreeUser user;
        user.plant();
        user.mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&user.mainWindow()));
        QApplication::setDoubleClickInterval(50);
        TreeView &view = user.window().treeView();
        const auto click
            = [&](const QPoint &place) { QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, place); };
        const auto isRenaming
            = [&] { return QTest::qWaitFor([&] { return view.findChild<QLineEdit *>(); }, 200); };
        const QRect row = view.visualRect(view.currentIndex());
        const QPoint title = row.center() - QPoint(row.width() / 2 - 26, 0), beside = row.center();

        user.window().editor().setFocus();
        click(title);
        QVERIFY(view.hasFocus() && !isRenaming());
        QTest::qWait(150); // until a click no longer counts as the one that brought the focus
        click(beside);
        QVERIFY(!isRenaming());
        click(title);
        user.window().editor().setFocus();
        QVERIFY(!isRenaming());
        view.setFocus();
        click(title);
        QTest::keyClick(&view, Qt::Key_C, Qt::ControlModifier);
        QVERIFY(!isRenaming());
        click(title);
        QVERIFY(isRenaming());
    }

    void aClickOnTheFrameKeepsTheFocus()
    {
        TreeUser user;
        user.plant();
        EditionForm &first = user.window();
        const RecordId second = user.newDocument("Second");
        QVERIFY(user.workspace().FermeFenetreEdition(user.window()));
        user.mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&user.mainWindow()));
        first.treeView().setFocus();
        user.workspace().OuvreFenetreDocument(second);
        user.workspace().activate(first);
        const auto clickOnFrame = [&] {
            first.parentWidget()->setFocus(Qt::MouseFocusReason);
            return QApplication::focusWidget();
        };
        first.editor().setFocus();
        QCOMPARE(clickOnFrame(), &first.editor());
        first.treeView().setFocus();
        first.treeView().edit(first.treeView().currentIndex());
        QCOMPARE(clickOnFrame(), &first.treeView());
    }

    void aDocumentComesBackWithItsFocus()
    {
        TreeUser user;
        user.plant();
        EditionForm &first = user.window();
        EditionForm &second = *user.workspace().windowOf(user.newDocument("Second"));
        user.mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&user.mainWindow()));
        const auto goAndComeBack = [&] {
            user.workspace().activate(second);
            QApplication::processEvents();
            user.workspace().activate(first);
            QApplication::processEvents();
            return QApplication::focusWidget();
        };
        user.workspace().activate(first);
        first.treeView().setFocus();
        first.treeView().edit(first.treeView().currentIndex());
        QCOMPARE(goAndComeBack(), &first.treeView());
        first.editor().setFocus();
        first.showDomain(Domain::Bibliographie);
        auto *field = user.find("Document_1/TextTitreBiblio");
        QVERIFY(field);
        field->setFocus();
        QCOMPARE(goAndComeBack(), field);
        QWidget &frame = *first.parentWidget();
        for (const Qt::WindowState state :
            { Qt::WindowMaximized, Qt::WindowNoState, Qt::WindowMinimized, Qt::WindowNoState }) {
            frame.setWindowState(state);
            QApplication::processEvents();
            if (!frame.isMinimized())
                QCOMPARE(QApplication::focusWidget(), field);
        }

        first.showDomain(Domain::Zozi);
        first.treeView().setFocus();
        first.editor().setResting(true);
        frame.showMaximized();
        QApplication::processEvents();
        QVERIFY(!first.editor().takesText());
        QCOMPARE(QApplication::focusWidget(), &first.treeView());

        user.workspace().activate(second);
        user.workspace().activate(first);
        first.showDomain(Domain::Image); // at once, as for a citation
        const QWidget *list = QApplication::focusWidget();
        QCOMPARE(list, user.find("Document_1/ListesDesElements_3"));
        QApplication::processEvents();
        QCOMPARE(QApplication::focusWidget(), list);
        QCOMPARE(goAndComeBack(), list);
    }

    void convertsVerifiesAndSorts()
    {
        TreeUser user;
        user.plant();
        QVERIFY(user.answer("MenuArborescenceConvertir", Answer::Yes));
        QCOMPARE(user.host.questions.last(), "Confirmez-vous la convertion de la Feuille <a> en Noeud ?");
        user.click("trierAZ");
        QCOMPARE(user.host.messages.last(), "Tri inutile, ce Noeud ne possède aucun descendant");
        user.selectNode(user.top);
        user.answer("MenuArborescenceConvertir", Answer::No);
        QCOMPARE(user.tree(), "A(a*/ b*) B");
        user.answer("MenuArborescenceConvertir", Answer::Yes);
        QCOMPARE(user.tree(), "A!(a*/ b*) B");
        user.click("trierAZ");
        QCOMPARE(user.host.messages.last(), "Cette fonctionalité ne s'applique qu'aux nodes de type Noeud");

        TreeView &view = user.window().treeView();
        view.collapse(view.currentIndex());
        user.click("MenuArborescenceVerification");
        QCOMPARE(user.tree(), "A(a* b*) B");
        QVERIFY(view.isExpanded(view.currentIndex()));

        for (const char *title : { "Z", "É", "Aa" })
            user.addNode(title, {}, user.top);
        user.answer("trierAZ", Answer::Yes);
        QCOMPARE(user.host.enterAnswers, Answer::No);
        QCOMPARE(user.tree(), "A(a* Aa b* É Z) B");
    }

    void deletesWithoutTouchingTheNeighbour()
    {
        TreeUser user;
        user.plant();
        user.type("condamné");
        user.click("MenuArborescenceSupprimerArbre");
        QVERIFY(user.host.messages.last().contains("ne possèdant pas de descendants"));
        user.answer("MenuArborescenceSupprimer", Answer::No);
        QCOMPARE(user.host.questions.last(), "Confirmez-vous la suppression de l'élément <a> ?");
        QCOMPARE(user.unitText(), "condamné");
        user.answer("MenuArborescenceSupprimer", Answer::Yes);
        QCOMPARE(user.unitText(), "texte b");
        user.selectNode(user.top);
        QCOMPARE(user.storedText(user.b), "texte b");

        user.click("MenuArborescenceSupprimer");
        QVERIFY(user.host.messages.last().contains("Node possèdant des descendants"));
        user.answer("MenuArborescenceSupprimerArbre", Answer::Yes);
        QCOMPARE(user.tree(), "B");
        QCOMPARE(must(user.base().statistics()).niveaux, 1);
        user.answer("MenuArborescenceSupprimer", Answer::Yes);
        QVERIFY(user.window().editor().isReadOnly());
        QVERIFY(user.host.errors.isEmpty());
    }

    void copiesAndUndoesAPaste()
    {
        TreeUser user;
        user.plant();
        user.type("tout frais");
        user.press(Qt::Key_C);
        user.paste(PasteBefore);
        QCOMPARE(user.unitText(), "tout frais");
        user.selectNode(user.top);
        user.press(Qt::Key_C);
        QVERIFY(user.host.messages.last().startsWith("Action impossible sur une arborescence"));
        user.selectNode(user.other);
        user.paste(PasteInside);
        QCOMPARE(user.tree(), "A(a* a* b*) B(a*)");
        user.mainWindow().activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&user.mainWindow()));
        user.window().treeView().setFocus();
        QVERIFY(user.click("annuler"));
        QCOMPARE(user.tree(), "A(a* a* b*) B/");

        user.press(Qt::Key_Z);
        QCOMPARE(user.tree(), "A(a* a* b*) B/");

        user.paste(PasteAfter);
        user.type("retouché");
        user.press(Qt::Key_Z);
        QCOMPARE(user.tree(), "A(a* a* b*) B/ a*");
        QCOMPARE(user.unitText(), "retouché");
    }

    void anyOtherChangeKeepsThePastedNode()
    {
        const std::function<void(TreeUser &)> changes[] = {
            [](TreeUser &user) { user.answer("MenuArborescenceSupprimer", Answer::Yes); },
            [](TreeUser &user) { must(user.document().tree().rename(user.b, "c")); },
            [](TreeUser &user) { user.add("Feuille", "c"); },
            [](TreeUser &user) {
                user.selectNode(user.top);
                user.answer("trierAZ", Answer::Yes);
            },
            [](TreeUser &user) { // stored by the undo itself
                user.selectNode(user.other);
                user.type("nouveau");
            },
            [](TreeUser &user) {
                const RecordId first = user.document().id();
                user.newDocument("Second");
                user.addNode("c");
                user.open(first);
            },
        };
        for (const auto &change : changes) {
            TreeUser user;
            user.plant();
            user.press(Qt::Key_C);
            user.paste(PasteAfter);
            const RecordId pasted = user.document().currentNode();
            user.selectNode(user.b);
            change(user);
            user.press(Qt::Key_Z);
            QVERIFY(user.document().tree().contains(pasted));
        }
    }

    void pastesTheTextAsItWasThen()
    {
        enum { Copied, CutAndPutBack, CutAndOpenedAgain };
        for (const int way : { Copied, CutAndPutBack, CutAndOpenedAgain }) {
            TreeUser user;
            user.plant();
            user.type("de ce temps");
            user.press(way == Copied ? Qt::Key_C : Qt::Key_X);
            if (way == CutAndPutBack)
                user.press(Qt::Key_Z);
            if (way == CutAndOpenedAgain) {
                user.closeDocument();
                user.open(1);
                user.selectNode(user.a);
            }
            user.type("refait");
            user.paste(PasteAfter);
            QCOMPARE(user.unitText(), "de ce temps");
            QCOMPARE(user.storedText(user.a), "refait");
        }
    }

    void aCutNodeIsPastedWithWhatWasReplacedSince()
    {
        TreeUser user;
        user.plant();
        user.press(Qt::Key_X);
        user.closeDocument();
        user.newDocument("Second");
        user.selectNode(user.addNode("c"));
        replaceEverywhere(user.workspace(),
            { .query = { .text = "texte" }, .scope = SearchScope::Base, .replacement = "mot" });
        user.paste(PasteAfter);
        QCOMPARE(user.unitText(), "mot a");
    }

    void aCutWaitsWithItsText()
    {
        TreeUser user;
        user.plant();
        user.type("non rangé");
        user.press(Qt::Key_X);
        QCOMPARE(user.shown(), "A(b*) B");
        user.add("FeuilleInsert", "n");
        user.press(Qt::Key_Z);
        QCOMPARE(user.tree(), "A(n a* b*) B");
        QCOMPARE(user.unitText(), "non rangé");

        user.press(Qt::Key_X);
        user.host.answers = { Answer::No };
        user.press(Qt::Key_C);
        QVERIFY(user.host.questions.last().contains("\t<a>"));
        user.selectNode(user.top);
        user.answer("MenuArborescenceSupprimerArbre", Answer::Yes);
        QCOMPARE(user.stored(), "a* B");
        user.paste(PasteAfter);
        user.paste(PasteAfter);
        QCOMPARE(user.tree(), "B a* a*");
        QCOMPARE(user.unitText(), "non rangé");

        user.press(Qt::Key_X);
        user.host.answers = { Answer::Yes };
        user.press(Qt::Key_C);
        QCOMPARE(user.tree(), "B a*");
    }

    // The copy was made to keep the old text.
    void undoingAPasteKeepsTheOnlyCopyOfAText()
    {
        TreeUser user;
        user.plant();
        user.press(Qt::Key_C);
        user.selectNode(user.b);
        user.paste(PasteAfter);
        user.selectNode(user.a);
        user.type("refait");
        user.press(Qt::Key_Z);
        QCOMPARE(user.tree(), "A(a* b* a*) B");
        QCOMPARE(user.unitText(), "refait");
    }

    void theParentOfACutNodeStaysANoeud()
    {
        TreeUser user;
        user.selectNode(user.addNode("a", {}, user.addNode("A")));
        user.press(Qt::Key_X);
        QVERIFY(user.click("MenuArborescenceVerification"));
        QCOMPARE(user.stored(), "A(a)");
        user.press(Qt::Key_Z);
        QCOMPARE(user.tree(), "A(a)");
    }

    void aDamagedTextIsNotPastedAsAnEmptyOne()
    {
        TreeUser user;
        user.selectNode(must(user.document().tree().add(
            { .titre = "Abîmé", .rtf = "{\\rtf1 {coupé" }, Place::LastChild, noNode)));
        user.host.errors.clear();
        user.press(Qt::Key_C);
        user.paste(PasteAfter);
        QCOMPARE(user.host.errors.size(), 1);
        QCOMPARE(user.tree(), "Abîmé*");
    }

    void movesBetweenDocuments()
    {
        TreeUser user;
        user.plant();
        const RecordId first = user.document().id();
        user.press(Qt::Key_X);
        const RecordId second = user.newDocument("Second");
        {
            const FullDisk full;
            user.press(Qt::Key_V);
        }
        QCOMPARE(user.host.errors.size(), 1);
        QVERIFY(user.host.errors.first().startsWith("Ajout d'un nouveau Niveau dans la base impossible."));
        QCOMPARE(user.stored(first), "A(a* b*) B");
        user.press(Qt::Key_V, Qt::NoModifier);
        QCOMPARE(user.tree(), "a*");
        QCOMPARE(user.unitText(), "texte a");
        QCOMPARE(user.stored(first), "A(b*) B");

        // Opened again, its Document shows a cut node, which is then only copied.
        user.open(first);
        user.press(Qt::Key_X);
        user.closeDocument();
        user.open(first);
        user.closeDocument();
        user.paste(PasteAfter);
        QCOMPARE(user.tree(), "a* b*");
        QCOMPARE(user.stored(first), "A(b*) B");
        user.press(Qt::Key_Z);
        QVERIFY(user.workspace().windowOf(first));
        QCOMPARE(user.document().id(), second);
        QCOMPARE(user.tree(), "a*");
    }

    void theClipboardOutlivesItsSource_data()
    {
        QTest::addColumn<Qt::Key>("key");
        QTest::addColumn<QStringList>("deletions");
        const QString node = "MenuArborescenceSupprimer";
        const QString branch = "MenuArborescenceSupprimerArbre";
        const QString document = "MenuDocumentSupprimer";
        QTest::newRow("copy, node") << Qt::Key_C << QStringList(node);
        QTest::newRow("copy, parent") << Qt::Key_C << QStringList(branch);
        QTest::newRow("copy, Document") << Qt::Key_C << QStringList(document);
        QTest::newRow("copy, node, Document") << Qt::Key_C << QStringList({ node, document });
        QTest::newRow("cut, parent") << Qt::Key_X << QStringList(branch);
        QTest::newRow("cut, Document") << Qt::Key_X << QStringList(document);
        QTest::newRow("cut, parent, Document") << Qt::Key_X << QStringList({ branch, document });
    }
    void theClipboardOutlivesItsSource()
    {
        QFETCH(Qt::Key, key);
        QFETCH(QStringList, deletions);
        TreeUser user;
        user.plant();
        user.press(key);
        if (key == Qt::Key_C)
            user.type("dernier état");
        for (const QString &deletion : deletions) {
            if (deletion == "MenuArborescenceSupprimerArbre")
                user.selectNode(user.top);
            QVERIFY(user.answer(deletion, Answer::Yes));
        }
        user.newDocument("Second");
        user.press(Qt::Key_V);
        QCOMPARE(user.tree(), "a*");
        QCOMPARE(user.unitText(), key == Qt::Key_C ? "dernier état" : "texte a");
    }

    void aStoreThatFailsStopsTheClipboards()
    {
        TreeUser user;
        user.plant();
        user.selectNode(user.top);
        user.click("MenuArborescenceCopierArbre");
        user.selectNode(user.a);
        user.press(Qt::Key_C);
        user.type("précieux");
        {
            const FullDisk full;
            user.press(Qt::Key_X);
            user.paste(PasteAfter);
            user.click("MenuArborescenceCollerArbre");
            user.answer("MenuArborescenceSupprimer", Answer::Yes);
        }
        QCOMPARE(user.host.errors.size(), 4);
        QVERIFY(user.host.errors.last().startsWith("Suppression du Node <a> interrompue"));
        QCOMPARE(user.tree(), "A(a* b*) B");
        user.selectNode(user.b);
        QCOMPARE(user.storedText(user.a), "précieux");
    }

    // The menu would stand on one node and act on another.
    void aNodeThatCannotBeChosenShowsNoMenu()
    {
        TreeUser user;
        user.plant();
        TreeView &view = user.window().treeView();
        const QSignalSpy menus(&user.window(), &EditionForm::treeMenuRequested);
        const auto rightClick = [&](RecordId node) {
            const QModelIndex index = user.document().tree().indexOf(node);
            view.setCurrentIndex(index);
            emit view.customContextMenuRequested(view.visualRect(index).center());
            QApplication::processEvents();
        };
        user.type("précieux");
        {
            const FullDisk full;
            rightClick(user.b);
        }
        QCOMPARE(user.host.errors.size(), 1);
        QCOMPARE(menus.size(), 0);
        rightClick(user.b);
        QCOMPARE(menus.size(), 1);
    }

    void tiledWindowsKeepTheirWholeTreeAndText()
    {
        TreeUser user;
        std::vector<EditionForm *> windows = { &user.window() };
        for (const char *title : { "Deux", "Trois" })
            windows.push_back(user.workspace().windowOf(user.newDocument(title)));
        QVERIFY(user.click("MenuAffichageMosaique"));
        QApplication::processEvents();
        QVERIFY(!user.window().visibleRegion().isEmpty());
        int top = windows.front()->parentWidget()->y();
        for (const EditionForm *window : windows) {
            const QWidget &editor = window->editor();
            QVERIFY(window->rect().contains(editor.mapTo(window, editor.rect().bottomRight())));
            const QWidget *frame = window->parentWidget();
            QCOMPARE(frame->y(), top);
            QVERIFY(frame->width() <= frame->parentWidget()->width());
            top += frame->height();
        }
    }

    void theBottomOfADeepTreeComesIntoSight()
    {
        TreeUser user;
        std::vector<NewNiveau> chain;
        for (int depth = 0; depth < 3'000; ++depth)
            chain.push_back({ "n", NodeKind::Noeud, {}, depth });
        const RecordId top = must(user.document().tree().addOutline(noNode, chain));
        user.selectNode(top + 2'999);
        const TreeView &view = user.window().treeView();
        QVERIFY(view.viewport()->rect().contains(view.visualRect(view.currentIndex()).topLeft()));
    }

    void clipboardsEndWithTheBase()
    {
        TreeUser user;
        user.plant();
        user.selectNode(user.top);
        QVERIFY(user.click("MenuArborescenceCopierArbre"));
        user.selectNode(user.a);
        user.press(Qt::Key_X);
        user.click("MenuBaseFermer");
        user.newBase("Autre");
        user.plant();
        QVERIFY(!user.click("MenuArborescenceCollerArbre"));
        user.paste(PasteAfter);
        user.press(Qt::Key_C);
        QCOMPARE(user.tree(), "A(a* b*) B");
        QVERIFY(user.restart(user.description));
        QCOMPARE(user.tree(), "A(a* b*) B");
    }

    void pastesAHierarchy()
    {
        TreeUser user;
        user.plant();
        const RecordId first = user.document().id();
        QVERIFY(!user.click("MenuArborescenceCopierArbre"));
        user.selectNode(user.top);
        user.click("MenuArborescenceCopierArbre");
        user.selectNode(user.a);
        QVERIFY(user.click("MenuArborescenceCollerArbre"));
        QCOMPARE(user.tree(), "A(a*(A(a b)) b*) B");
        QCOMPARE(user.document().tree().node(user.document().currentNode()).parent, user.a);
        QVERIFY(user.window().treeView().isExpanded(user.window().treeView().currentIndex()));

        user.closeDocument();
        const RecordId second = user.newDocument("Second");
        user.click("MenuArborescenceCollerArbre");
        QVERIFY(user.host.messages.last().startsWith("Accès impossible à la fenêtre du Document : Essai\n"));
        user.open(first);
        user.open(second);
        user.click("MenuArborescenceCollerArbre");
        QCOMPARE(user.tree(), "A(a(A(a b)) b)");

        user.open(first);
        user.answer("MenuArborescenceSupprimerArbre", Answer::Yes);
        user.click("MenuArborescenceCollerArbre");
        QVERIFY(user.host.messages.last().startsWith("La hiérarchie <A> à copier n'est plus accessible"));
        QVERIFY(!user.click("MenuArborescenceCollerArbre"));
    }

    void theAppearanceChangesTheTreeAndLasts()
    {
        TreeUser user;
        user.plant();
        QList<QImage> looks;
        for (int style = 0; style < 8; ++style) {
            user.inDialog([&](QDialog &) {
                user.find<QComboBox>("cboStyle")->setCurrentIndex(style);
                user.find<QComboBox>("cboIndentation")->setCurrentText("25");
                user.click("cmdOK");
            });
            QVERIFY(user.click("MenuArborescenceApparence"));
            const QImage look = user.window().treeView().grab().toImage();
            QVERIFY(!looks.contains(look));
            looks += look;
        }
        user.inDialog([&](QDialog &) {
            QCOMPARE(user.find<QComboBox>("cboIndentation")->currentText(), "25");
            user.find<QComboBox>("cboLineStyle")->setCurrentIndex(0);
            QVERIFY(!user.find<QTreeView>("StructureView")->rootIsDecorated());
            user.click("cmdCancel");
        });
        user.click("MenuArborescenceApparence");
        user.inDialog([&](QDialog &) {
            user.click("cmdPolice");
            user.click("cmdOK");
        });
        user.inDialog([&](QDialog &) {
            user.fill("FontSize", "14");
            user.click("CheckGras");
            user.click("CheckBarre");
            user.click("cmdOK");
        });
        user.click("MenuArborescenceApparence");
        QVERIFY(user.restart(user.description));
        const QFont font = user.window().treeView().font();
        QVERIFY(font.pointSize() == 14 && font.bold() && !font.strikeOut());
        QCOMPARE(user.window().treeView().indentation(), 25);
        QVERIFY(user.window().treeView().rootIsDecorated());
    }

    void aNodeGetsAStyleOfItsOwnOnce()
    {
        TreeUser user;
        user.plant();
        const auto tick = [&](const char *entry, const char *box) {
            user.inDialog([&](QDialog &dialog) {
                user.click(box);
                dialog.accept();
            });
            user.find<QAction>(entry)->setVisible(true);
            QVERIFY(user.click(entry));
        };
        const auto styleOf = [&](RecordId node) {
            return *must(
                user.base().styles().find(must(user.base().niveaux().style(user.document().id(), node))));
        };
        tick("MenuUniteTextuelleStyleDefaut", "CheckBarre");
        tick("MenuUniteTextuelleStyle", "CheckGras");
        tick("MenuUniteTextuelleStyle", "CheckItalique");
        QVERIFY(styleOf(user.a).barre && styleOf(user.a).gras && styleOf(user.a).italique);
        QVERIFY(styleOf(user.b).barre && !styleOf(user.b).gras);
        QCOMPARE(must(user.base().statistics()).styles, 3);

        // In a damaged base a Document may have none. The one that it gets is that of its new nodes.
        must(user.base().documents().setStyle(user.document().id(), 0));
        tick("MenuUniteTextuelleStyleDefaut", "CheckSouligne");
        QVERIFY(user.restart(user.description));
        const RecordId later = user.addNode("c");
        QVERIFY(styleOf(later).souligne && !styleOf(later).barre);
    }
};

QTEST_MAIN(TreeTest)
#include "tst_tree.moc"
