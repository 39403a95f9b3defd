#include "common/core/table.h"
#include "common/gui/widgets/choicebox.h"
#include "common/gui/widgets/recordview.h"
#include "common/gui/widgets/tablemodel.h"
#include "common/gui/widgets/titletree.h"

#include <QClipboard>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTableView>
#include <QTest>
#include <QVBoxLayout>
#include <QWheelEvent>

namespace
{

// With the text that a keyboard sends: keyClick would send a "c".
void pressCopy(QWidget &view)
{
    QTest::sendKeyEvent(QTest::Click, &view, Qt::Key_C, "\x03", Qt::ControlModifier);
}

} // namespace

class TestLists : public QObject
{
    Q_OBJECT

private slots:
    void copyingWithoutACurrentRowCopiesNothing()
    {
        RecordView list;
        list.setOrder([](RecordId id) { return QString::number(id); }, std::less());
        const Table table{ .header = { "Titre" }, .rows = {} };
        QTableView grid;
        grid.setModel(new TableModel(table, &grid));

        QGuiApplication::clipboard()->setText("avant");
        pressCopy(list);
        pressCopy(grid);
        QCOMPARE(QGuiApplication::clipboard()->text(), "avant");

        list.setRecords({ 7 });
        list.select(7);
        pressCopy(list);
        QCOMPARE(QGuiApplication::clipboard()->text(), "7");
    }

    void aClickThatSlipsKeepsItsRow()
    {
        RecordView list;
        list.setOrder([](RecordId id) { return QString::number(id); }, std::less());
        list.setRecords({ 1, 2 });
        const Table table{ .header = { "Titre" }, .rows = { { "1" }, { "2" } } };
        TitleTree tree;
        tree.setModel(new TableModel(table, &tree));
        for (QAbstractItemView *view : std::initializer_list<QAbstractItemView *>{ &list, &tree }) {
            view->show();
            const QPoint border = view->visualRect(view->model()->index(0, 0)).bottomLeft() + QPoint(30, 0);
            QTest::mousePress(view->viewport(), Qt::LeftButton, {}, border);
            QTest::mouseMove(view->viewport(), border + QPoint(0, 3));
            QTest::mouseRelease(view->viewport(), Qt::LeftButton, {}, border + QPoint(0, 3));
            QCOMPARE(view->selectionModel()->selectedIndexes(), { view->model()->index(0, 0) });
        }
    }

    void theWheelKeepsWhatWasTyped()
    {
        ChoiceBox box;
        box.setEntries({ "Art", "Mer" });
        box.setEditText("M");
        QWheelEvent turn({ 5, 5 }, { 5, 5 }, {}, { 0, -120 }, Qt::NoButton, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(&box, &turn);
        QCOMPARE(box.currentText(), "M");
    }

    void arrowsInAFieldTakeAnEntry_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("taken");
        QTest::newRow("completed") << "ro"
                                   << "Romans";
        QTest::newRow("completed to the entry that was there") << "v"
                                                               << "Vent";
        QTest::newRow("unknown") << "Zorn"
                                 << "Zorn";
        QTest::newRow("an entry: the next one") << "Art"
                                                << "Romans";
        QTest::newRow("emptied") << ""
                                 << "Art";
    }
    void arrowsInAFieldTakeAnEntry()
    {
        QFETCH(QString, typed);
        QFETCH(QString, taken);
        for (const Qt::Key key : { Qt::Key_Down, Qt::Key_PageDown }) {
            ChoiceBox box;
            box.setEntries({ "Art", "Romans", "Rose", "Vent" });
            box.setCurrentIndex(3);
            box.show();
            const QSignalSpy chosen(&box, &QComboBox::activated);
            box.setEditText(typed);
            QTest::keyClick(&box, key);
            QCOMPARE(box.currentText(), taken);
            QCOMPARE(chosen.count(), typed == taken ? 0 : 1);
            QVERIFY(!box.view()->isVisible());
        }
    }

    void aQuickClickTakesAnEntry()
    {
        ChoiceBox box;
        box.setEntries({ "Art", "Romans", "Rose", "Vent" });
        box.show();
        const QPoint arrow(box.width() - 5, box.height() / 2);
        QTest::mousePress(&box, Qt::LeftButton, {}, arrow);
        QTest::mouseRelease(&box, Qt::LeftButton, {}, arrow);
        QVERIFY(box.view()->isVisible());
        const QModelIndex rose = box.model()->index(2, 0);
        QTest::mouseClick(box.view()->viewport(), Qt::LeftButton, {}, box.view()->visualRect(rose).center());
        QVERIFY(!box.view()->isVisible());
        QCOMPARE(box.currentText(), "Rose");
    }

    void closingTheWindowChoosesNothing()
    {
        ChoiceBox box;
        box.setEntries({ "Romans" });
        box.setEditText("Ro");
        box.show();
        for (const Qt::Key key : { Qt::Key_Tab, Qt::Key_F4 }) {
            box.showPopup();
            QTest::keyClick(box.view(), Qt::Key_Down);
            QTest::keyClick(box.view(), key, Qt::AltModifier);
            QCOMPARE(box.currentText(), "Ro");
        }
    }

    void newEntriesKeepTheCaretAndTheSelection()
    {
        ChoiceBox box;
        box.setEditText("Zla");
        for (const int selected : { 0, 2, -1 }) {
            box.lineEdit()->setSelection(1, selected);
            box.setEntries({ "Zola" });
            QCOMPARE(box.lineEdit()->cursorPosition(), 1 + selected);
            QCOMPARE(box.lineEdit()->selectedText().size(), std::abs(selected));
        }
    }

    void keysInAnOpenList_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QList<Qt::Key>>("keys");
        QTest::addColumn<QString>("left");
        QTest::addColumn<bool>("goesOn"); // to the next field
        using Keys = QList<Qt::Key>;
        QTest::newRow("Tab takes") << "Ro" << Keys{ Qt::Key_Down, Qt::Key_Down, Qt::Key_Tab } << "Rose"
                                   << true;
        QTest::newRow("Shift+Tab too") << "Art" << Keys{ Qt::Key_Down, Qt::Key_Backtab } << "Romans" << true;
        QTest::newRow("Enter takes") << "Ro" << Keys{ Qt::Key_Down, Qt::Key_Return } << "Romans" << false;
        QTest::newRow("F4 too") << "Ro" << Keys{ Qt::Key_Down, Qt::Key_F4 } << "Romans" << false;
        for (const Qt::Key key : { Qt::Key_Return, Qt::Key_F4, Qt::Key_Tab })
            QTest::addRow("none highlighted, %d", key) << "Ro" << Keys{ key } << "Ro" << (key == Qt::Key_Tab);
        QTest::newRow("a letter is typed") << "Ro" << Keys{ Qt::Key_Down, Qt::Key_A } << "Roa" << false;
        const Qt::Key accent = Qt::Key_Dead_Diaeresis;
        QTest::newRow("one with an accent") << "Ro" << Keys{ Qt::Key_Down, accent } << "Roë" << false;
        QTest::newRow("one is deleted") << "Ro" << Keys{ Qt::Key_Down, Qt::Key_Backspace } << "R" << false;
        QTest::newRow("the caret moves") << "Ro" << Keys{ Qt::Key_Left, Qt::Key_A } << "Rao" << false;
    }
    void keysInAnOpenList()
    {
        QFETCH(QString, typed);
        QFETCH(QList<Qt::Key>, keys);
        QWidget window;
        QVBoxLayout fields(&window);
        QLineEdit before, next;
        ChoiceBox box;
        for (QWidget *field : std::initializer_list<QWidget *>{ &before, &box, &next })
            fields.addWidget(field);
        box.setEntries({ "Art", "Romans", "Rose", "Vent" });
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        box.setFocus();
        box.setEditText(typed);
        QTest::keyClick(&box, Qt::Key_Down, Qt::AltModifier);
        for (const Qt::Key key : keys) {
            QWidget *list = box.view();
            QInputMethodEvent letter;
            letter.setCommitString("ë");
            if (key == Qt::Key_Dead_Diaeresis)
                QApplication::sendEvent(list, &letter);
            else
                QTest::keyClick(list->isVisible() ? list : &box, key);
        }
        QVERIFY(!box.view()->isVisible());
        QTEST(box.currentText(), "left");
        QTEST(!box.hasFocus(), "goesOn");
    }
};

QTEST_MAIN(TestLists)
#include "tst_lists.moc"
