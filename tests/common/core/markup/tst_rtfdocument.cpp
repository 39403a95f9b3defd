#include "common/core/files.h"
#include "common/core/markup/rtfcomposer.h"
#include "common/core/markup/rtfdocument.h"
#include "common/core/markup/rtfpicture.h"
#include "common/core/markup/rtfsections.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/text.h"

#include <QImage>
#include <QRandomGenerator>
#include <QTest>
#include <QTextBlock>
#include <QTextDocument>

namespace
{

// Two pixels side by side, red and blue.
const QByteArray dib = "28000000"
                       "02000000"
                       "01000000"
                       "0100"
                       "1800"
                       "00000000"
                       "08000000"
                       "00000000"
                       "00000000"
                       "00000000"
                       "00000000"
                       "0000ffff00000000";

QByteArray wmfWith(const QByteArray &moreRecords)
{
    const QByteArray header = "010009000003"
                              "00000000"
                              "0000"
                              "00000000"
                              "0000";
    const QByteArray stretchDib = "26000000"
                                  "430f"
                                  "2000cc00"
                                  "0000"
                                  "0100020000000000"
                                  "0100020000000000"
        + dib;
    return header
        + "04000000"
          "0301"
          "0800"
        + stretchDib + moreRecords
        + "03000000"
          "0000";
}

QByteArray fixtureHex(const QString &name)
{
    return readFile(TEST_DATA "/pictures/" + name)->toHex();
}

RichText stored(const QByteArray &rtf)
{
    QTextDocument document;
    return loadRtf(rtf, document) ? *richTextOf(writeRtf(document)) : RichText();
}

} // namespace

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
                             "Une image\nAvant \uFFFC après.\n(Dans un cadre.) Autour du cadre.";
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

    void loadingIsNoEdit()
    {
        QTextDocument document;
        QTextCursor(&document).insertText("avant");
        QVERIFY(loadRtf(R"({\rtf1 \'e9t\'e9\par b})", document));
        QCOMPARE(editorText(document), QString("été\nb"));
        QVERIFY(!document.isModified() && !document.isUndoAvailable());
        QVERIFY(std::ranges::all_of(writeRtf(document), [](uchar byte) { return byte < 0x80; }));
        QTextCursor(&document).insertText("x");
        QVERIFY(document.isModified() && document.isUndoAvailable());

        QVERIFY(loadRtf("sans {RTF\r\n\xE9", document));
        QCOMPARE(editorText(document), QString("sans {RTF\né"));
    }

    void damagedTextsFail()
    {
        for (const QByteArray &rtf :
            { QByteArray("{\\rtf1 a{\\b b}"), QByteArray("{\\rtf1 a\0\0}", 11), QByteArray(4, '\0') }) {
            QTextDocument document("avant");
            QVERIFY(!loadRtf(rtf, document));
            QVERIFY(document.isEmpty() && !document.isModified());
        }
    }

    void listNumbersStayOnTheBaseline()
    {
        const RichText text = stored(R"({\rtf1{\listtext 1.\tab}{\super a}b})");
        QList<int> raised;
        for (const RtfRun &run : text.at(0).runs)
            raised += run.look.raised;
        QCOMPARE(raised, QList<int>({ 0, 1, 0 }));
    }

    void blankTexts()
    {
        const std::pair<QByteArray, bool> cases[] = { { "", true }, { R"(\b  \par\line )", true },
            { R"(\par\tab)", false }, { R"(\~)", false }, { R"({\pict\macpict 00})", false } };
        for (const auto &[body, isBlank] : cases) {
            QTextDocument document;
            QVERIFY(loadRtf("{\\rtf1 " + body + '}', document));
            QCOMPARE(isBlankDocument(document), isBlank);
            QCOMPARE(rtfSections("{\\rtf1 " + body + '}').sections.empty(), isBlank);
        }
    }

    void tabsAndEmptyParagraphs()
    {
        const RichText text
            = stored(R"({\rtf1{\fonttbl{\f0 A;}{\f1 B;}{\f2\fcharset2 Symbol;}}\f1\fs40\par)"
                     R"(\tqdec\tx3000\tx0\tqr\tx1001\tqc\tx2000\f2\u97?a\par\pard\f0\fs9\b\par})");
        QCOMPARE(text.size(), size_t(3));
        QCOMPARE(text[0].mark, (RtfLook{ "B", 40 }));
        QCOMPARE(text[1].text(), QString("aα"));
        QCOMPARE(text[1].layout.tabs,
            (QList<RtfTab>{
                { 0 }, { 1001, RtfTab::Right }, { 2000, RtfTab::Center }, { 3000, RtfTab::Decimal } }));
        QCOMPARE(text[2].mark, (RtfLook{ "A", 9, {}, true }));
        QCOMPARE(text[2].layout, RtfLayout());
    }

    // AbiWord loses every other look.
    void eachLookHasItsGroup()
    {
        const QByteArray rtf
            = writeRtf(*richTextOf(R"({\rtf1 Le {\b gras} suite\par{\super a}\par\pard\qc b})"));
        QVERIFY(rtf.contains("{\\plain\\f0\\fs24\\b gras}"));
        QCOMPARE(rtf.count("\\plain"), rtf.count("{\\plain"));
        QVERIFY(!rtf.contains("super a\\par")); // where LibreOffice loses the layout of the next paragraph
    }

    void pictures_data()
    {
        QTest::addColumn<QByteArray>("words"); // as they are written back
        QTest::addColumn<QByteArray>("hex");
        QTest::addColumn<QSizeF>("size");
        QTest::addColumn<bool>("isDrawn"); // red on the left, blue on the right

        const QByteArray metafileSize = R"(\pich1270\picw2540)";
        QTest::newRow("bitmap") << QByteArray(R"(\dibitmap0)") << dib << QSizeF(2, 1) << true;
        QTest::newRow("scaled") << QByteArray(R"(\dibitmap0\pichgoal300\picscalex50\picwgoal600)") << dib
                                << QSizeF(20, 20) << true;
        QTest::newRow("in a metafile")
            << "\\wmetafile8" + metafileSize << wmfWith({}) << QSizeF(96, 48) << true;
        QTest::newRow("in LibreOffice's metafile")
            << "\\wmetafile8" + metafileSize << fixtureHex("bitmap.wmf") << QSizeF(96, 48) << true;
        QTest::newRow("in LibreOffice's enhanced metafile")
            << "\\emfblip" + metafileSize << fixtureHex("bitmap.emf") << QSizeF(96, 48) << true;
        QTest::newRow("a metafile that also draws a line")
            << "\\wmetafile8" + metafileSize << wmfWith("05000000130201000100") << QSizeF(96, 48) << false;
        QTest::newRow("device-dependent bitmap")
            << QByteArray(R"(\wbitmap0\pich2\picw16\wbmbitspixel1\wbmplanes1\wbmwidthbytes2)")
            << QByteArray("ff00ff00") << QSizeF(16, 2) << false;
        QTest::newRow("damaged, without sizes")
            << QByteArray(R"(\pngblip)") << QByteArray("89504e47") << QSizeF(96, 96) << false;
    }
    void pictures()
    {
        QFETCH(QByteArray, words);
        QFETCH(QByteArray, hex);
        const QByteArray group = "{\\pict" + words + '\n' + hex + '}';
        QTextDocument document;
        QVERIFY(loadRtf("{\\rtf1 " + group + '}', document));
        QVERIFY(writeRtf(document).contains(group));

        const QTextImageFormat format = document.begin().begin().fragment().charFormat().toImageFormat();
        QTEST(QSizeF(format.width(), format.height()), "size");
        const auto image = document.resource(QTextDocument::ImageResource, format.name()).value<QImage>();
        QVERIFY(!image.isNull());
        QTEST(image.pixelColor(0, 0) == Qt::red && image.pixelColor(image.width() - 1, 0) == Qt::blue,
            "isDrawn");
    }

    void damagedPicturesAreHarmless()
    {
        QRandomGenerator random(7);
        const RtfPicture sound[]
            = { { "dibitmap0", QByteArray::fromHex(dib) }, { "wmetafile8", QByteArray::fromHex(wmfWith({})) },
                  { "emfblip", QByteArray::fromHex(fixtureHex("bitmap.emf")) } };
        for (int round = 0; round < 600; ++round) {
            RtfPicture picture = sound[round % 3];
            picture.data[random.bounded(int(picture.data.size()))] = char(random.generate());
            picture.data.chop(random.bounded(2) * random.bounded(int(picture.data.size())));
            for (const char *word : { "picwgoal", "pichgoal", "picscalex", "piccropl", "piccropb" })
                picture.measures[word] = int(random.generate()) >> random.bounded(32);
            const ShownPicture shown = shownPicture(picture);
            QVERIFY(!shown.image.isNull() && !shown.size.isEmpty() && shown.size.width() < 3000);
        }
    }

    void sectionsKeepTheirFormats()
    {
        const QByteArray file = *readFile(TEST_DATA "/rtfreader/document.rtf");
        const RtfSections cut = rtfSections(file);
        QCOMPARE(cut.information.sRtfInfoTitle(), QString("L’été à Nîmes"));
        QStringList titles;
        RtfComposer joined(RtfComposer::Start::Standard);
        for (const RtfSection &section : cut.sections) {
            titles += section.title;
            if (section.level > 0)
                joined.addMarkup(sRtfHeadingStart(section.level) + rtfEscape(section.title)
                    + sRtfHeadingEnd(section.level) + "\\par");
            QVERIFY(readStoredRtf(section.rtf, joined));
        }
        QCOMPARE(titles.join('|'), QString("|L’été « à la plage »|Une liste|Un tableau|Une image"));

        const QByteArray whole = joined.finish();
        QCOMPARE(whole.count("\\fonttbl") + whole.count("\\colortbl"), 2);
        const RichText before = stored(file);
        const RichText after = stored(whole);
        QCOMPARE(after.size(), before.size());
        for (size_t i = 0; i < before.size(); ++i) {
            QCOMPARE(after[i].heading, before[i].heading);
            QCOMPARE(after[i].text(), before[i].text());
            QVERIFY(before[i].heading > 0 || after[i] == before[i]);
        }
    }

    void headingsLoseNothing()
    {
        const auto sections
            = rtfSections(R"({\rtf1\outlinelevel0 Un{\footnote note}\par\par\outlinelevel2 Trois})").sections;
        QCOMPARE(sections.size(), size_t(3));
        QCOMPARE(sRtfToText(sections[0].rtf), QString("(note)"));
        QVERIFY(sections[1].title.isEmpty() && sections[1].rtf.isEmpty());
        QCOMPARE(sections[2].level, 3);
    }
};

QTEST_MAIN(TestRtfDocument)
#include "tst_rtfdocument.moc"
