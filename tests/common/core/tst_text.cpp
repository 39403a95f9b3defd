#include "common/core/text.h"
#include "common/core/textstatistics.h"

#include <QTest>
#include <QTextCursor>
#include <QTextDocument>

class TestText : public QObject
{
    Q_OBJECT

private slots:
    void statisticsAddUp()
    {
        TextStatistics counts;
        for (const char16_t *text : { u"un  deux", u"", u" ", u"a\tb", u"rose\r\nlis\r\n" })
            CountTextStatistics(text, counts);
        QVERIFY(counts == (TextStatistics{ .characters = 20, .words = 6, .blanks = 3 }));
    }

    void listsAreSortedAsInFrench()
    {
        const QStringList sorted{ "", "2 CV", "À bientôt", "abeille", "Âge", "cœur", "cote", "côte", "école",
            "Ecole 2", "élan", "Zoé", "zoo" };
        for (qsizetype i = 0; i < sorted.size(); ++i)
            for (qsizetype j = 0; j < sorted.size(); ++j)
                QVERIFY2((frenchCompare(sorted[i], sorted[j]) < 0) == (i < j),
                    qPrintable(sorted[i] + " / " + sorted[j]));
        QCOMPARE(frenchCompare("ÉCOLE", "école"), 0);
    }

    void anEditorKeepsItsNoBreakBlanks()
    {
        QTextDocument document;
        QTextCursor cursor(&document);
        cursor.insertText("Vraiment\u00A0? «\u202Foui\u202F»\tdit-il\n\n fin ");
        cursor.insertText(QString(QChar::LineSeparator) + "x");
        QCOMPARE(editorText(document), QString("Vraiment\u00A0? «\u202Foui\u202F»\tdit-il\n\n fin \nx"));
    }

    void blanksAloneAreTrimmed()
    {
        QCOMPARE(trimBlanks("  \ta \u00A0 "), QString("\ta \u00A0"));
        QCOMPARE(trimBlanks("   "), QString());
        QCOMPARE(oneLine("a\r\nb\nc\rd"), QString("a b c d"));
    }

    void numbersAtTheStart_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<double>("value");
        for (const auto &[text, value] :
            std::initializer_list<std::pair<const char *, double>>{ { "05", 5 }, { "7 2", 72 }, { "3min", 3 },
                { "", 0 }, { "-1.5.2", -1.5 }, { "3e9", 3 }, { "n° 4", 0 }, { "1,5", 1 } })
            QTest::newRow(text) << QString(text) << value;
    }
    void numbersAtTheStart()
    {
        QFETCH(QString, text);
        QFETCH(double, value);
        QCOMPARE(numericValue(text), value);
    }

    void safeNames()
    {
        QCOMPARE(sToSafeName("Été 2000/01"), QString("_t__2000_01"));
        QCOMPARE(sToSafeName("Œuvre «A»\\\"@_"), QString("Œuvre_«A»____"));
        QCOMPARE(sToSafeName("   "), QString("   "));
        QCOMPARE(iFindPunctuation("mot (suite), fin"), 4);
        QCOMPARE(iFindPunctuation("sans signe"), -1);
    }

    void sidesOfASeparator_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("separator");
        QTest::addColumn<QStringList>("sides"); // left and right of the first, left and right of the last
        const auto row = [](const char *text, const char *separator, const QStringList &sides) {
            QTest::addRow("%s by %s", text, separator) << QString(text) << QString(separator) << sides;
        };
        row("a\\b\\c", "\\", { "a", "b\\c", "a\\b", "c" });
        row("a\\b\\", "\\", { "a", "b\\", "a\\b", "" });
        row("\\abc", "\\", { "", "abc", "", "abc" });
        row("aaa", "aa", { "", "a", "", "a" });
        row("abc", "x", { "abc", "abc", "abc", "abc" });
        row("abc", "", { "abc", "abc", "abc", "abc" });
        row("", "x", { "", "", "", "" });
    }
    void sidesOfASeparator()
    {
        QFETCH(QString, text);
        QFETCH(QString, separator);
        QFETCH(QStringList, sides);
        QCOMPARE(QStringList({ LeftOf(text, separator), RightOf(text, separator), LeftOfLast(text, separator),
                     RightOfLast(text, separator) }),
            sides);
    }

    void wrapping_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("wrapped"); // at 10 characters
        const auto row = [](const char *name, const char *text, const char *wrapped) {
            QTest::newRow(name) << QString(text) << QString(wrapped);
        };
        row("at a blank", "aaaa bbbb cccc", "aaaa bbbb\ncccc");
        row("blank after the width", "abcdefghij klm", "abcdefghij\nklm");
        row("long word", "abcdefghijklmno", "abcdefghij\nklmno");
        row("short enough", "  ab\n\n\ncd  ", "  ab\n\n\ncd  ");
        row("short end", "aaaa bbbb cccc\ndd", "aaaa bbbb\ncccc\ndd");
        row("short lines", "aaaaa\nbbbbb\nccccc", "aaaaa\nbbbbb\nccccc");
        row("one empty line", "aaaaa\n\nbbbbbbbb\nccccc", "aaaaa\n\nbbbbbbbb\nccccc");
        row("emoji", "abcdefghi😀klm", "abcdefghi\n😀klm");
    }
    void wrapping()
    {
        QFETCH(QString, text);
        QTEST(sWrapText(text, 10), "wrapped");
    }

    void wrappingWithLineEnds()
    {
        QCOMPARE(
            sWrapText("aa\naaaa bbbb cccc\nlast line", 10, "-"), QString("aa-\naaaa bbbb-\ncccc\nlast line"));
        QCOMPARE(sWrapTextTab("aaaa bbbb cccc", 10, "-"), QString("\taaaa-\n\tbbbb cccc"));
    }

    void wrappingWithTabs()
    {
        QCOMPARE(sWrapTextTab("aaaa bbbb cccc", 10), QString("\taaaa\n\tbbbb cccc"));
        QCOMPARE(sWrapText("abc", 0), QString("abc"));
        QCOMPARE(sWrapText("a b😀", 1), QString("a\nb\n😀"));
    }
};

QTEST_GUILESS_MAIN(TestText)
#include "tst_text.moc"
