#include "common/core/markup/rtfwriter.h"

#include <QFile>
#include <QTest>

class TestRtfWriter : public QObject
{
    Q_OBJECT

private slots:
    void anyTextArrives_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("encoded");
        QTest::addColumn<QString>("escaped");

        QTest::newRow("signs") << R"(a\b{c}'`)"
                               << R"(a\\b\{c\}\rquote \lquote )"
                               << R"(a\\b\{c\}'`)";
        QTest::newRow("a hexadecimal escape that was typed") << R"(\'e9)"
                                                             << R"(\\\rquote e9)"
                                                             << R"(\\'e9)";
        QTest::newRow("letters") << "é ñ Œ€\u00A0"
                                 << R"(\'e9 \'f1 \'8c\'80\'a0)"
                                 << "é ñ Œ€\u00A0";
        QTest::newRow("other alphabets") << "λ😀"
                                         << R"(\u955?\u-10179?\u-8704?)"
                                         << R"(\u955?\u-10179?\u-8704?)";
        QTest::newRow("lines") << "a\tb\nc"
                               << R"(a\tab b\par c)"
                               << R"(a\tab b\par c)";
    }
    void anyTextArrives()
    {
        QFETCH(QString, typed);
        QFETCH(QString, encoded);
        QFETCH(QString, escaped);
        QCOMPARE(sRtfEncode(typed), encoded);
        QCOMPARE(rtfEscape(typed), escaped);
        QCOMPARE(sRtfDecode(encoded), typed);
        QCOMPARE(sRtfDecode(escaped), typed);
    }

    void decodingLeavesOtherWords()
    {
        QCOMPARE(sRtfDecode(R"({\b x}\tabx \'E9\'cb \u8217\'92s \)"), QString(R"({\b x}\tabx éË ’s \)"));
    }

    void documentStart()
    {
        for (const bool portrait : { true, false }) {
            QFile expected(TEST_DATA "/rtfwriter/" + QString(portrait ? "portrait.rtf" : "landscape.rtf"));
            QVERIFY(expected.open(QIODevice::ReadOnly));
            QCOMPARE(sRtfDocumentStart(portrait).toLatin1(), expected.readAll());
        }
    }

    void headings()
    {
        QCOMPARE(sRtfHeadingStart(1) + "x" + sRtfHeadingEnd(1),
            QString(R"(\pard\plain \s1\qj\sb240\sa60\keepn \b\f5\fs28\lang1036\kerning28 {\b0 x})"));
        QCOMPARE(sRtfHeadingStart(8) + "x" + sRtfHeadingEnd(8),
            QString(R"(\pard\plain \s8\qj\sb240\sa60 \i\f5\fs20\lang1036  x)"));
        for (const int level : { -1, 0, 10 })
            QCOMPARE(sRtfHeadingStart(level) + sRtfHeadingEnd(level) + sRtfBodyStyle(level), QString());
    }

    void helpTopicsAndTheirLinks()
    {
        QCOMPARE(sRtfTopicId("Zozi n°1 (résumé)"), QString("Zozi_n°1__r_sum__"));
        QCOMPARE(sRtfTopicId("L'été à Paris"), QString("L__t____Paris"));
        QCOMPARE(sRtfTopicId("  "), QString("  "));
        QCOMPARE(sRtfTopicId("λ"), QString("_"));
        QCOMPARE(sRtfHelpHotSpot("L'{été}"), QString(R"({\uldb L\rquote \{\'e9t\'e9\}}{\v L___t__} \par)"));
        QCOMPARE(sRtfHelpTopic("L'{été}", true),
            QString("#{\\footnote # L___t__}\n${\\footnote $ L'\\{été\\}}\nK{\\footnote K L___t__}\n"
                    "\\keepn {\\fs32 L'\\{été\\} } \\par\\pard"));
        QCOMPARE(sRtfHelpTopicTitle("Table", "Table_2"),
            QString("\\pard\\s0 {${\\footnote $ Table}} {#{\\footnote # Table_2}} "
                    "{\\plain {\\plain\\fs40\\b\\ul Table \\par {\\plain \\par\n"));
    }

    void paragraphs()
    {
        QCOMPARE(sRtfParagraph("é") + sRtfCenteredTitle("à"),
            QString("\\pard \\'e9 \\par\\qc{\\fs32{\\b \\'e0}}\\par\n\\pard"));
    }
};

QTEST_GUILESS_MAIN(TestRtfWriter)
#include "tst_rtfwriter.moc"
