#include "common/core/table.h"
#include "common/gui/widgets/choicebox.h"
#include "common/gui/widgets/recordview.h"
#include "common/gui/widgets/tablemodel.h"

#include <QClipboard>
#include <QTableView>
#include <QTest>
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

    void theWheelKeepsWhatWasTyped()
    {
        ChoiceBox box;
        box.setEntries({ "Art", "Mer" });
        box.setEditText("M");
        QWheelEvent turn({ 5, 5 }, { 5, 5 }, {}, { 0, -120 }, Qt::NoButton, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(&box, &turn);
        QCOMPARE(box.currentText(), "M");
    }

    void aKeyMovesOnFromWhatWasTyped()
    {
        for (const Qt::Key key : { Qt::Key_Down, Qt::Key_PageDown }) {
            ChoiceBox box;
            box.setEntries({ "Art", "Mer", "Vent" });
            box.show();
            for (const Qt::Key hasty : { Qt::Key_Return, Qt::Key_F4 }) {
                box.setEditText("M"); // no entry: the list opens, and the text stays
                QTest::keyClick(&box, key);
                QVERIFY(box.view()->isVisible());
                QTest::keyClick(box.view(), hasty);
                QVERIFY(!box.view()->isVisible());
                QCOMPARE(box.currentText(), "M");
            }
            for (const int row : { -1, 0 }) { // a row may lie under the pointer
                box.setEditText("M");
                QTest::keyClick(&box, key);
                box.view()->setCurrentIndex(box.model()->index(row, 0));
                QTest::keyClick(box.view(), Qt::Key_A); // no search for "Art"
                QVERIFY(!box.view()->isVisible());
                QCOMPARE(box.currentText(), "Ma");
            }
            box.setEditText("Mer");
            QTest::keyClick(&box, key);
            QCOMPARE(box.currentText(), "Vent");
        }
    }
};

QTEST_MAIN(TestLists)
#include "tst_lists.moc"
