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
};

QTEST_MAIN(TestLists)
#include "tst_lists.moc"
