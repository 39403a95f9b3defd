#include "common/core/files.h"
#include "common/core/markup/rtfdocument.h"
#include "common/core/text.h"

#include <QImage>
#include <QTest>
#include <QTextBlock>
#include <QTextDocument>

class TestRtfDocument : public QObject
{
    Q_OBJECT

private slots:
    void thereAndBack()
    {
        QTextDocument read;
        QVERIFY(loadRtf(*readFile(TEST_DATA "/rtfreader/document.rtf"), read));
        const QByteArray written = writeRtf(read);
        QTextDocument again;
        QVERIFY(loadRtf(written, again));

        const QString text = "Avant le premier titre.\n"
                             "L’été « à la plage »\n"
                             "Un mot gras, un rouge, un souligné, un barré.\n"
                             "Œufs à 3 € “la douzaine” 😀 Łódź λ\n"
                             "Une note (Le texte de la note.) ici.\nSuite\taprès {accolades} et \\ barre.\n"
                             "Une liste\n•\tpomme\n•\tpoire\n1.\tun\n2.\tdeux\n"
                             "Un tableau\nA1\tB1\nB1 bis\nA2\té\n"
                             "Une image\nAvant \uFFFC après.\n (Dans un cadre.)Autour du cadre.";
        QCOMPARE(editorText(read), text);
        QCOMPARE(editorText(again), text);
        QCOMPARE(writeRtf(again), written);

        for (const QTextDocument *document : { &read, &again }) {
            const QTextBlock heading = document->findBlockByNumber(1);
            QCOMPARE(heading.blockFormat().headingLevel(), 1);
            QCOMPARE(heading.begin().fragment().charFormat().fontPointSize(), 18.0);
            const QTextBlock centred = document->findBlockByNumber(3);
            QCOMPARE(centred.blockFormat().alignment(), Qt::AlignHCenter);
            QCOMPARE(qRound(centred.blockFormat().leftMargin()), 38); // one centimetre
            const QTextCharFormat red
                = (++(++(++document->findBlockByNumber(2).begin()))).fragment().charFormat();
            QVERIFY(red.fontItalic() && red.fontWeight() == QFont::Normal);
            QCOMPARE(red.foreground().color(), QColor(0xC0, 0, 0));
            const QTextBlock picture = document->findBlockByNumber(document->blockCount() - 2);
            const QTextImageFormat image = (++picture.begin()).fragment().charFormat().toImageFormat();
            QVERIFY(!document->resource(QTextDocument::ImageResource, image.name()).value<QImage>().isNull());
            QVERIFY(richTextOf(*document)[picture.blockNumber()].runs[1].picture.data.startsWith("\x89PNG"));
        }
    }

    // Nothing that is typed may be lost between two sessions.
    void typedTextComesBack()
    {
        for (const QString typed : { "\n  'a' `b` \"c\" \\par {d}\t\u00A0e\u00AD\u2011–\u2028f\n\nλ😀\n",
                 "CAFÉ…" }) { // in Windows-1252 these letters make valid UTF-8
            QTextDocument editor;
            editor.setPlainText(typed);
            QTextDocument again;
            QVERIFY(loadRtf(writeRtf(editor), again));
            QCOMPARE(again.toRawText(), editor.toRawText());
        }
    }
};

QTEST_MAIN(TestRtfDocument)
#include "tst_rtfdocument.moc"
