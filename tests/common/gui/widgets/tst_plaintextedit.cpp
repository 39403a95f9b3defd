#include "common/gui/widgets/doubleclick.h"
#include "common/gui/widgets/plaintextedit.h"
#include "common/gui/widgets/richtextedit.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QMimeData>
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

    // Its beginning is above what is shown.
    void aDropIntoALongParagraphIsAStepOfItsOwn()
    {
        PlainTextEdit edit;
        edit.resize(200, 80);
        const QString text = QString("Il fait beau. ").repeated(30);
        edit.setPlainText(text);
        edit.show();
        edit.moveCursor(QTextCursor::End);
        QTest::keyClicks(&edit, "Oui");
        const QPoint place = edit.cursorRect().center() - QPoint(20, 0);
        QMimeData data;
        data.setText("un mot");
        QDragEnterEvent enter(place, Qt::CopyAction, &data, Qt::LeftButton, {});
        QApplication::sendEvent(edit.viewport(), &enter);
        QDropEvent drop(place, Qt::CopyAction, &data, Qt::LeftButton, {});
        QApplication::sendEvent(edit.viewport(), &drop);
        QCOMPARE(edit.toPlainText().count("un mot"), 1);
        edit.undo();
        QCOMPARE(edit.toPlainText(), text + "Oui");
    }

    void undoTakesBackOneWord()
    {
        const auto tryIn = [](auto &edit) {
            edit.setPlainText(".");
            QTest::keyClicks(&edit, "un deux   trois");
            QStringList texts;
            for (; edit.document()->isUndoAvailable(); edit.undo())
                texts << edit.toPlainText();
            QCOMPARE(texts, QStringList({ "un deux   trois.", "un deux.", "un." }));
            QCOMPARE(edit.toPlainText(), ".");
            QVERIFY(!edit.document()->isModified());
            edit.redo();
            edit.redo();
            QCOMPARE(edit.toPlainText(), "un deux.");
            edit.setReadOnly(true);
            QTest::keyClicks(&edit, " ");
            QCOMPARE(edit.toPlainText(), "un deux.");
        };
        PlainTextEdit plain;
        tryIn(plain);
        RichTextEdit rich;
        tryIn(rich);
    }

    void aClickThatSlipsSelectsNothing()
    {
        PlainTextEdit edit;
        edit.setPlainText("Mmmm");
        edit.show();
        const auto drag = [&](int distance) {
            QTextCursor caret(edit.document());
            caret.setPosition(1);
            const QPoint place = edit.cursorRect(caret).center();
            const QPoint before = place + QPoint(edit.fontMetrics().horizontalAdvance('m') / 2 - 1, 0);
            QTest::mousePress(edit.viewport(), Qt::LeftButton, {}, before);
            QTest::mouseMove(edit.viewport(), before + QPoint(distance, 0));
            QTest::mouseRelease(edit.viewport(), Qt::LeftButton, {}, before + QPoint(distance, 0));
            return edit.textCursor().selectedText();
        };
        QCOMPARE(drag(3), "");
        QCOMPARE(drag(6), "m");
    }

    // There the next letter would replace what is selected.
    void clicksBesideTheTextOnlySetTheCaret()
    {
        const auto tryIn = [](auto &edit) {
            edit.resize(300, 200);
            edit.setPlainText("Un mot\nla fin");
            edit.show();
            QList<int> lookedUp;
            whenDoubleClicked(&edit, [&](int position) { lookedUp << position; });
            const auto click = [&](const QPoint &place, int times) {
                QTest::mouseClick(edit.viewport(), Qt::LeftButton, {}, place);
                QTest::mouseDClick(edit.viewport(), Qt::LeftButton, {}, place);
                QTest::mouseRelease(edit.viewport(), Qt::LeftButton, {}, place);
                if (times == 3)
                    QTest::mouseClick(edit.viewport(), Qt::LeftButton, {}, place);
                QApplication::processEvents();
                const QTextCursor caret = edit.textCursor();
                return caret.hasSelection() ? caret.selectedText() : QString::number(caret.position());
            };
            const auto placeOf = [&](int position) {
                QTextCursor caret(edit.document());
                caret.setPosition(position);
                return edit.cursorRect(caret).center();
            };
            for (const int times : { 2, 3 }) {
                QCOMPARE(click(placeOf(6) + QPoint(30, 0), times), "6");
                QCOMPARE(click(placeOf(13) + QPoint(30, 0), times), "13");
                QCOMPARE(click(placeOf(13) + QPoint(-3, 100), times), "13");
                QCOMPARE(lookedUp, {});
            }
            QCOMPARE(click(placeOf(13) - QPoint(3, 0), 2), "fin"); // the last half of its last letter
            QCOMPARE(lookedUp, { 12 });
            QCOMPARE(click(placeOf(9), 3), "la fin");
        };
        PlainTextEdit plain;
        tryIn(plain);
        RichTextEdit rich;
        tryIn(rich);
    }
};

QTEST_MAIN(TestPlainTextEdit)
#include "tst_plaintextedit.moc"
