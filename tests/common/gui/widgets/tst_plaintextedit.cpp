#include "common/gui/widgets/plaintextedit.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QTest>
#include <QTextBlock>

namespace
{

class CountingEdit : public PlainTextEdit
{
public:
    mutable int drags = 0;

protected:
    QMimeData *createMimeDataFromSelection() const override
    {
        ++drags;
        return PlainTextEdit::createMimeDataFromSelection();
    }
};

} // namespace

class TestPlainTextEdit : public QObject
{
    Q_OBJECT

private slots:
    void aLongRunWithoutBlanksShowsAtOnce()
    {
        PlainTextEdit edit;
        edit.resize(300, 200);
        edit.show();
        const QString words = QString("Il fait beau. ").repeated(20);
        const auto keepsWordsWhole = [&] {
            edit.grab();
            const QTextLine line = edit.document()->firstBlock().layout()->lineAt(0);
            return words.at(line.textStart() + line.textLength() - 1) == ' ';
        };
        edit.setPlainText(words + '\n');
        QVERIFY(keepsWordsWhole());

        QElapsedTimer time;
        time.start();
        edit.moveCursor(QTextCursor::End);
        edit.insertPlainText(QString(500000, 'x'));
        edit.grab();
        edit.insertPlainText(" y");
        edit.grab();
        QVERIFY2(time.elapsed() < 5000, qPrintable(QString("%1 ms").arg(time.elapsed())));

        edit.undo();
        edit.undo();
        QVERIFY(keepsWordsWhole());
    }

    void aDragOutOfTheTextIsTheOnlyOne()
    {
        CountingEdit edit;
        edit.resize(300, 200);
        edit.setPlainText("Un mot");
        edit.selectAll();
        edit.show();
        const QPoint outside(-50, 10);
        QCursor::setPos(edit.viewport()->mapToGlobal(outside));
        QTest::mousePress(edit.viewport(), Qt::LeftButton, {}, edit.cursorRect().center() - QPoint(5, 0));
        QTest::mouseMove(edit.viewport(), outside);
        QTest::qWait(300); // the text scrolls by a timer while the mouse is outside
        QCOMPARE(edit.drags, 1);
    }
};

QTEST_MAIN(TestPlainTextEdit)
#include "tst_plaintextedit.moc"
