#include "tarnel/core/text/textquery.h"

#include <QTest>
#include <QTextCursor>
#include <QTextDocument>

using namespace tarnel;

class TestTextQuery : public QObject
{
    Q_OBJECT

private slots:
    void replacesEachOccurrenceOnce_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<TextQuery>("query");
        QTest::addColumn<QString>("replacement");
        QTest::addColumn<QString>("expected");
        QTest::newRow("case aside, accents not") << "Été ete\nété" << TextQuery{ "été" } << "x"
                                                 << "x ete\nx";
        QTest::newRow("case") << "Mer mer" << TextQuery{ .text = "mer", .matchCase = true } << "x"
                              << "Mer x";
        QTest::newRow("whole words") << "merle mer, l'amer mer2 d'outre-mer merè" << TextQuery{ "mer", true }
                                     << "x"
                                     << "merle x, l'amer mer2 d'outre-x merè";
        QTest::newRow("a whole word with its apostrophe") << "l'eau, fil'o" << TextQuery{ "l'", true } << "x"
                                                          << "xeau, fil'o";
        QTest::newRow("no-break blank") << "oui\u00a0! oui !" << TextQuery{ "oui !" } << "x"
                                        << "x x";
        QTest::newRow("typographic apostrophe") << "l’eau, l'eau" << TextQuery{ "l'eau" } << "x"
                                                << "x, x";
        QTest::newRow("typographic apostrophe in a query with options")
            << "l'eau, l’eau, l'eaux, L'eau" << TextQuery{ "l’eau", true, true } << "x"
            << "x, x, l'eaux, L'eau";
        QTest::newRow("not in what it inserts") << "aaa" << TextQuery{ "aa" } << "aaaa"
                                                << "aaaaa";
        QTest::newRow("pasted control characters") << "aa" << TextQuery{ "a" } << "x\u0001"
                                                   << "xx";
        QTest::newRow("empty") << "abc" << TextQuery{} << "x"
                               << "abc";
    }

    void replacesEachOccurrenceOnce()
    {
        QFETCH(QString, text);
        QFETCH(TextQuery, query);
        QFETCH(QString, replacement);
        QTextDocument unit(text);
        replaceAll(unit, query, replacement);
        QTEST(unit.toPlainText(), "expected");
    }

    void replacementKeepsTheFormatAndIsOneStep()
    {
        QTextDocument unit, expected;
        unit.setHtml("<p>un un <b>un</b></p><p><i>u</i>n</p>");
        expected.setHtml("<p>un deux <b>deux</b></p><p><i>deux</i></p>");
        const QString before = unit.toHtml();
        QCOMPARE(replaceAll(unit, TextQuery{ "un" }, "deux", 1), 3);
        QCOMPARE(unit.toHtml(), expected.toHtml());
        unit.undo();
        QCOMPARE(unit.toHtml(), before);
    }

    void aReplacementMovesNoCaretInFrontOfIt()
    {
        QTextDocument unit("Un mot");
        const auto selection = [&](int start, int end) {
            QTextCursor cursor(&unit);
            cursor.setPosition(start);
            cursor.setPosition(end, QTextCursor::KeepAnchor);
            return cursor;
        };
        const QTextCursor inFront = selection(0, 0), passage = selection(0, 6), behind = selection(2, 2);
        QTextCursor word = selection(0, 2);
        replaceSelection(word, "Des");
        QCOMPARE(unit.toPlainText(), "Des mot");
        QCOMPARE(inFront.position(), 0);
        QCOMPARE(passage.selectedText(), "Des mot");
        QCOMPARE(behind.position(), 3);
        QCOMPARE(word.position(), 3);
        QVERIFY(!word.hasSelection());
    }
};

QTEST_MAIN(TestTextQuery)
#include "tst_textquery.moc"
