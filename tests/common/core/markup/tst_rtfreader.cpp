#include "common/core/markup/rtfpicture.h"
#include "common/core/markup/rtfreceivers.h"
#include "common/core/markup/rtfwriter.h"

#include <QFile>
#include <QRandomGenerator>
#include <QTest>

namespace
{

QByteArray fixture(const QString &name)
{
    QFile file(TEST_DATA "/rtfreader/" + name);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// "#2 Title" begins an entry.
QString shown(const std::vector<OutlineEntry> &entries)
{
    QString text;
    for (const OutlineEntry &entry : entries) {
        if (entry.level > 0)
            text += '#' + QString::number(entry.level) + ' ' + entry.title + '\n';
        if (!entry.text.isEmpty())
            text += entry.text + '\n';
    }
    return text;
}

class Collector : public RtfReceiver
{
public:
    void paragraph(const RtfParagraph &paragraph) override { paragraphs.push_back(paragraph); }

    std::vector<RtfParagraph> paragraphs;
};

std::vector<RtfParagraph> paragraphsOf(const QByteArray &rtf)
{
    Collector collector;
    readRtf(rtf, collector);
    return collector.paragraphs;
}

} // namespace

class TestRtfReader : public QObject
{
    Q_OBJECT

private slots:
    void wordProcessorFiles_data()
    {
        QTest::addColumn<QString>("name");
        QTest::newRow("text document") << "document";
        QTest::newRow("web page") << "page";
    }
    void wordProcessorFiles()
    {
        QFETCH(QString, name);
        const QByteArray rtf = fixture(name + ".rtf");
        const RtfOutline outline = rtfOutline(rtf);
        QVERIFY(outline.report.isRtf && outline.report.isWhole && !outline.report.isMacintosh);
        QCOMPARE(shown(outline.entries), QString::fromUtf8(fixture(name + ".txt")));
    }

    void information()
    {
        const RtfInformation information(fixture("document.rtf"));
        QCOMPARE(information.sRtfInfoTitle(), QString("L’été à Nîmes"));
        QCOMPARE(information.sRtfInfoSubject(), QString("Essai {d’accolades}"));
        QCOMPARE(information.sRtfInfoAuthor(), QString("Zoé Œuvrard"));
        QCOMPARE(information.sRtfInfoKeywords(), QString("œuf, Łódź"));
        QCOMPARE(information.sRtfInfoComment(), QString("Un commentaire"));
        QCOMPARE(information.sRtfInfoManager() + information.sRtfInfoVersion(), QString());

        const RtfInformation old(R"({\rtf1{\info{\title}{\author Nom
 Pr\'E9nom}{\*\company {\b A}B}\version3}\author x})");
        QCOMPARE(old.sRtfInfoTitle(), QString());
        QCOMPARE(old.sRtfInfoAuthor(), QString("Nom Prénom"));
        QCOMPARE(old.sRtfInfoCompany(), QString("AB"));
        QCOMPARE(old.sRtfInfoVersion(), QString("3"));
    }

    void text_data()
    {
        QTest::addColumn<QByteArray>("rtf");
        QTest::addColumn<QString>("text");

        QTest::newRow("groups") << QByteArray(R"({\rtf1\ansi un {\b deux} trois})") << "un deux trois";
        QTest::newRow("fragment") << QByteArray(R"(a \b b\b0 c)") << "a bc";
        QTest::newRow("last paragraph end") << QByteArray("abc\\par\n") << "abc";
        QTest::newRow("line ends are no text")
            << QByteArray("{\\rtf1 a\r\nb\\par\r\nc\\\r\nd}") << "ab\nc\nd";
        QTest::newRow("escapes") << QByteArray(R"({\rtf1\'E9\'e9 \{\\\}\~\rquote\emdash -})")
                                 << "éé {\\}\u00A0’—-";
        QTest::newRow("substitutes") << QByteArray(
            R"({\rtf1\u1\'01\u8364?\uc2\u955 ab\u955\'61\'62c{\uc0\u955}\u-10179 xx\u-8704 xy\uc1\u233})")
                                     << "€λλcλ😀é";
        QTest::newRow("code pages") << QByteArray(
            R"({\rtf1\ansi\ansicpg1250{\fonttbl{\f0\fcharset0 A;}{\f1\fcharset238 B;})"
            R"({\f2\fcharset204 C;}{\f3\fcharset128 D;}{\f4\fcharset2 Symbol;}}\f0\'9c\f1\'b3\f2\'e9\f3\'88\'9f\f4 a\'b7})")
                                    << "œłй亜α•";
        QTest::newRow("signs by their private numbers") << QByteArray(
            R"({\rtf1{\fonttbl{\f0 A;}{\f1\fcharset2 Symbol;}}{\listtext\f0 \u61623?\tab}a\f1\u-3999 ?})")
                                                        << "•\taα";
        QTest::newRow("Macintosh") << QByteArray(R"({\rtf1\mac{\fonttbl{\f0 Geneva;}}\'8e\f0\'8e})") << "éé";
        QTest::newRow("what is not text") << QByteArray(
            R"({\rtf1{\*\unknown a{\b b}}{\header c}a{\v d}{\*\bkmkstart e}b{\field{\*\fldinst f}{\fldrslt c}})"
            R"({\deleted g}{\pict 00}{\footnote h}{\nonshppict{\pict 00}}})")
                                          << "abc";
        QTest::newRow("the better of two wordings")
            << QByteArray(R"({\rtf1{\upr{a?}{\*\ud{a\u955}}}})") << "aλ";
        QTest::newRow("a table in a table") << QByteArray(
            R"({\rtf1 a\nestcell b\nestcell{\*\nesttableprops\trowd\nestrow}{\nonesttables\par}c\cell d\cell{\trowd\row}e})")
                                            << "a\tb\nc\td\ne";
        QTest::newRow("binary data") << QByteArray("{\\rtf1 a{\\pict\\bin4 }{\\}}b}") << "ab";
        QTest::newRow("a star in the middle of a group")
            << QByteArray(R"({\rtf1 avant {\b\*\cs7 gras} {\i\*\inconnu mot} {\*\cs7\b suite}})")
            << "avant gras mot suite";
        QTest::newRow("the font Symbol") << QByteArray(
            R"({\rtf1{\fonttbl{\f0 A;}{\f1\fdecor Symbol;}}a{\f1\'a3\'b3\'b1\'aeW2\u-3931?\u97?}b})")
                                         << "a≤≥±→Ω2∞ab";
        QTest::newRow("symbol fields") << QByteArray(
            R"({\rtf1{\fonttbl{\f0 A;}{\f1\fcharset2 Symbol;}}{\field{\*\fldinst SYMBOL 179 \\f "Symbol" \\s 12}{\fldrslt\f1}})"
            R"({\field{\*\fldinst{\f1 symbol 0x6C \\f Symbol}}}{\field{\*\fldinst SYMBOL 97 \\f "Symbol"}{\fldrslt x}})"
            R"({\field{\*\fldinst SYMBOL 8364 \\u}}{\field{\*\fldinst SYMBOL 224 \\f "Wingdings"}}{\field{\*\fldinst PAGE}}})")
                                       << "≥λx€→";
        QTest::newRow("bullets typed in Wingdings") << QByteArray(
            R"({\rtf1{\fonttbl{\f0 A;}{\f1\fcharset2 Wingdings;}}{\f1\'a7}\tab a\par{\f1\'d8\'fc\'a8\u-3929?}b})")
                                                    << "•\ta\n•✓☐•b";
        QTest::newRow("columns") << QByteArray(R"({\rtf1 un\column deux})") << "un\ndeux";
        QTest::newRow("tables of the header without a star") << QByteArray(
            R"({\rtf1{\listtable{\list{\listlevel{\leveltext\'01-;}{\levelnumbers;}}{\listname nom;}}})"
            R"({\listoverridetable x}{\revtbl{Inconnu;}}{\rsidtbl x}{\pgdsctbl{\pgdsc0 Standard;}}{\generator G;}a})")
                                                             << "a";
        QTest::newRow("deep nesting")
            << "{\\rtf1 a" + QByteArray(3000, '{') + 'b' + QByteArray(3000, '}') + "c}"
            << "abc";
        QTest::newRow("Japanese of a Macintosh, with a backslash as second byte")
            << QByteArray(R"({\rtf1\mac{\fonttbl{\f0\fcharset78 Osaka;}}\f0\'93\'fa\'96\{\'95\\})")
            << "日本表";
        QTest::newRow("western bytes in a Japanese font") << QByteArray(
            R"({\rtf1{\fonttbl{\f0 A;}{\f1\fcharset128 B;}}{\listtext\f1\'96\tab}a\par\f1\'88\'9f\'96 b\'c7\'88\'9f\'88})")
                                                          << "–\ta\n亜– bﾇ亜ˆ";
        QTest::newRow("lists by \\pn") << QByteArray(
            R"({\rtf1{\*\pn\pnlvlblt{\pntxtb\'b7}}a\par b\par\pard{\*\pn\pnlvlbody\pnlcrm\pnstart3{\pntxtb (}{\pntxta )}})"
            R"(c\par d\par\pard e\par{\*\pn\pnlvlbody\pndec{\pntxta .}}f\par{\pntext 7.\tab}g\par h})")
                                       << "•\ta\n•\tb\n(iii)\tc\n(iv)\td\ne\n1.\tf\n7.\tg\n3.\th";
        QTest::newRow("lists by their table") << QByteArray(
            R"({\rtf1{\*\listtable{\list{\listlevel\levelnfc0\levelstartat1{\leveltext\'02\'00.;}{\levelnumbers\'01;}})"
            R"({\listlevel\levelnfc4{\leveltext\leveltemplateid5\'04\'00.\'01);}}\listid-7})"
            R"({\list{\listlevel\levelnfc23{\leveltext\'01\u-3913 ?;}}\listid8}})"
            R"({\*\listoverridetable{\listoverride\listid-7\ls1}{\listoverride\listid8\ls2})"
            R"({\listoverride\listid-7{\lfolevel\listoverridestartat\levelstartat9}\ls3}})"
            R"(\ls1 a\par\ilvl1 b\par c\par\pard d\par\ls2 e\par\ls1 f\par\ilvl1 g\par\pard\ls3 h\par i\par\ls4 j})")
                                              << "1.\ta\n1.a)\tb\n1.b)\tc\nd\n•\te\n2.\tf\n2.a)\tg\n9."
                                                 "\th\n10.\ti\nj";
        QTest::newRow("lists and links of AbiWord") << QByteArray(
            R"({\rtf1{\*\listtable{\list{\listlevel\levelnfc0\levelstartat1{\leveltext\'02\'00.;}}\listid3}})"
            R"({\*\listoverridetable{\listoverride\listid3\ls1}}{\listtext\pard\li720{\f0\tab a }{\b b}{\par})"
            "\n}{\\listtext  \t}\\pard{\\ls1{c}{\\par}\n}"
            R"(\pard d {\field{\*\fldinst HYPERLINK "x"}{\*\fldrslt{e}}}})")
                                                    << "a b\n1.\tc\nd e";
        QTest::newRow("labels between tabs")
            << QByteArray("{\\rtf1{\\listtext\t\\'95\t}a\\\n{\\listtext\t1.\t}b}") << "•\ta\n1.\tb";
        QTest::newRow("sections") << QByteArray(R"({\rtf1 un\sect deux\par\sect trois})")
                                  << "un\ndeux\ntrois";
        QTest::newRow("DOS") << QByteArray(R"({\rtf1\pc \'82t\'82 5\'9b})") << "été 5¢";
        QTest::newRow("DOS in western Europe") << QByteArray(R"({\rtf1\pca \'82t\'82 \'9b})") << "été ø";
        QTest::newRow("a font's own code page")
            << QByteArray(R"({\rtf1{\fonttbl{\f0 A;}{\f1\cpg1250 B;}}\f0\'b3\f1\'b3})") << "³ł";
        QTest::newRow("closes too much") << QByteArray(R"(a}}b)") << "ab";
    }
    void text()
    {
        QFETCH(QByteArray, rtf);
        QTEST(sRtfToText(rtf), "text");
    }

    // Such as a field of a record.
    void textThatHoldsRtf()
    {
        QCOMPARE(sRtfToText(QString(" {\\rtf1 {\\b œuf} à Łódź\\'21} ")), QString("œuf à Łódź!"));
    }

    void headingsByStyleAndOutline()
    {
        const QByteArray rtf
            = R"({\rtf1{\stylesheet{Normal;}{\s3 Titre 2;}{\s4\outlinelevel4 Mon style;}{\s5 Titre;}}
\s3 a\par\pard\s4 b\par\pard\s5 c\par\pard\outlinelevel0 d\line e\par\pard\s3\outlinelevel9 f\par\pard\s3\par})";
        QCOMPARE(shown(rtfOutline(rtf).entries), QString("#2 a\n#5 b\nc\n#1 d e\nf\n"));
    }

    void headingsWithoutDefinition()
    {
        QCOMPARE(shown(rtfOutline(R"({\rtf1\s1 a\par\pard b\par\pard\s9 c\par\pard\s10 d})").entries),
            QString("#1 a\nb\n#9 c\nd\n"));
        const QByteArray defined = R"({\rtf1{\stylesheet{\s1 Corps;}{\s4 Titre 3;}}\s1 a\par\s2 b\par\s4 c})";
        QCOMPARE(shown(rtfOutline(defined).entries), QString("a\n#2 b\n#3 c\n"));
    }

    void stylesBasedOnHeadings()
    {
        const QByteArray rtf
            = R"({\rtf1{\stylesheet{Normal;}{\s5\sbasedon4 Annexe;}{\s4\sbasedon2 Chapitre;}{\s2 heading 2;})"
              R"({\s6\sbasedon2\outlinelevel9 Sommaire;}{\s7\sbasedon8 A;}{\s8\sbasedon7 B;}{\*\cs9 Titre 1 Car;}})"
              R"(\s5 a\par\s6 b\par\s7 c\par\pard d\par\s4 e})";
        QCOMPARE(shown(rtfOutline(rtf).entries), QString("#2 a\nb\nc\nd\n#2 e\n"));
    }

    // Some systems have a font Symbol, which shows nothing for them.
    void decodedSignsLeaveTheirFont()
    {
        const auto paragraphs = paragraphsOf(
            R"({\rtf1\deff2{\fonttbl{\f0 A;}{\f1\fcharset2 Symbol;}{\f2 B;}{\f3\fcharset2 Wingdings;}})"
            R"(\f0 5 {\f1 m 2\u97?}m\par\plain\f1 \'b4\f3\'e0\'21})");
        QStringList runs;
        for (const RtfParagraph &paragraph : paragraphs)
            for (const RtfRun &run : paragraph.runs)
                runs += run.look.font + ':' + run.text;
        QCOMPARE(runs, QStringList({ "A:5 μ 2", "Symbol:a", "A:m", "B:×→", "Wingdings:\uF021" }));
    }

    void raisedAndLowered()
    {
        QList<int> raised;
        const auto paragraphs
            = paragraphsOf(R"({\rtf1 a{{\*\updnprop5801}\up8 b}\dn4 c\up0 d\super e\nosupersub f\sub g})");
        for (const RtfRun &run : paragraphs[0].runs)
            raised += run.look.raised;
        QCOMPARE(raised, QList<int>({ 0, 1, -1, 0, 1, 0, -1 }));
    }

    void lastParagraphKeepsItsFormat()
    {
        for (const QByteArray rtf : { R"({\rtf1 a\par\qc\li300 b})", R"({\rtf1 a\par{\qc\li300 {\b b}}})",
                 R"({\rtf1 {a}\par{\b b}\qc\li300 c})" })
            QCOMPARE(paragraphsOf(rtf).back().layout, (RtfLayout{ Qt::AlignHCenter, 300 }));
    }

    void ownDocumentsHaveHeadings()
    {
        const QString title = "L'été {1} λ";
        QString rtf = sRtfDocumentStart(true) + '\n';
        for (int level = 1; level <= 9; ++level)
            rtf += sRtfHeadingStart(level) + rtfEscape(title) + sRtfHeadingEnd(level) + "\n\\par"
                + sRtfBodyStyle(level) + rtfEscape("a\tb\nc") + "\\par}\n";
        const RtfOutline outline = rtfOutline((rtf + '}').toLatin1());
        QVERIFY(outline.report.isWhole);
        QCOMPARE(outline.entries.size(), size_t(9));
        for (int level = 1; level <= 9; ++level) {
            const OutlineEntry &entry = outline.entries[level - 1];
            QCOMPARE(entry.level, level);
            QCOMPARE(entry.title, title);
            QCOMPARE(entry.text, QString("a\tb\nc"));
        }
    }

    void looksAndPictures()
    {
        const auto paragraphs = paragraphsOf(fixture("document.rtf"));
        const std::vector<RtfRun> &words = paragraphs[2].runs;
        QCOMPARE(words.size(), size_t(9));
        QVERIFY(words[1].look.bold && !words[2].look.bold && words[5].look.underline && words[7].look.strike);
        QVERIFY(words[3].look.italic);
        QCOMPARE(words[3].look.color.value(), qRgb(0xC0, 0, 0));
        QCOMPARE(words[3].look.font, QString("Liberation Serif"));
        QCOMPARE(paragraphs[3].layout.alignment, Qt::AlignHCenter);
        QCOMPARE(paragraphs[3].layout.left, 567);
        QCOMPARE(paragraphs[4].runs[1].kind, RtfRun::Aside);
        QCOMPARE(paragraphs[4].runs[1].text, QString("Le texte de la note."));

        const RtfRun &picture = paragraphs[paragraphs.size() - 2].runs[1];
        QCOMPARE(picture.kind, RtfRun::Picture);
        QCOMPARE(picture.picture.kind, QByteArray("pngblip"));
        QCOMPARE(qRound(shownPicture(picture.picture).size.width()), 38); // one centimetre
        QVERIFY(
            picture.picture.data.startsWith("\x89PNG") && picture.picture.data.endsWith("\xAE\x42\x60\x82"));
    }

    void floatingObjectsComeOnce()
    {
        const QByteArray shape = R"({\shp{\*\shpinst{\sp{\sn pib}{\sv{\pict\pngblip 01}}}%}})";
        const QByteArray result = R"({\object\objemb{\*\objdata 00}{\result{\pict\pngblip 02}}%})";
        const auto pictures = [](const QByteArray &objects) {
            const auto paragraphs = paragraphsOf("{\\rtf1 " + QByteArray(objects).replace('%', "") + '}');
            QByteArray found;
            for (const RtfRun &run : paragraphs.at(0).runs)
                found += run.picture.data;
            return found.toHex();
        };
        QCOMPARE(pictures(QByteArray(shape).replace('%', result)), QByteArray("01"));
        QCOMPARE(pictures(QByteArray(result).replace('%', shape)), QByteArray("02"));
        QCOMPARE(pictures(shape + result + shape), QByteArray("010201"));
        const QByteArray filling = R"({\sp{\sn fillBlip}{\sv{\pict\pngblip 03}}})";
        QCOMPARE(pictures(QByteArray(shape).replace('%', filling)), QByteArray("01"));
        QCOMPARE(pictures(shape + R"({\shp{\*\shpinst)" + filling + "}}"), QByteArray("0103"));
    }

    void floatingPicturesHaveTheSizeOfTheirShape()
    {
        const auto paragraphs = paragraphsOf(
            R"({\rtf1{\shp{\*\shpinst\shpleft567\shptop0\shpright3967\shpbottom2266{\sp{\sn pib}{\sv)"
            R"({\pict\pngblip\picw2400\pich1600 01}}}}}{\pict\pngblip\picw30\pich20 02}})");
        const std::vector<RtfRun> &runs = paragraphs.at(0).runs;
        QCOMPARE(shownPicture(runs.at(0).picture).size.toSize(), QSize(227, 151));
        QCOMPARE(shownPicture(runs.at(1).picture).size.toSize(), QSize(30, 20));
    }

    void filesCutShort()
    {
        const QByteArray rtf = fixture("document.rtf").trimmed();
        const QString whole = sRtfToText(rtf);
        for (qsizetype length = 6; length < rtf.size(); length += 11) {
            const QByteArray part = rtf.left(length);
            QVERIFY(!rtfOutline(part).report.isWhole);
            QVERIFY(sRtfToText(part).size() <= whole.size());
        }
    }

    void anyBytesAreHarmless()
    {
        const QByteArray pieces[] = { "{", "}", "\\", "\\'", "\\u-1", "\\bin", "\\bin99999999999 ", "\\*",
            "\\par", "\\uc999999999 ", "\\fonttbl", "\\colortbl;", "\\cf-5 ", "\\f-3 ", "\\stylesheet",
            "\\upr", "\\ud", "\\pict", "\\info", "\\title", "\\footnote", "\\listtext", "\\cell", "\\row",
            "\\fs-9 ", "\\pn", "\\ls1 ", "\\ilvl99 ", "\\field", "\\fldinst ", "\\leveltext",
            QByteArray("\0", 1), "\xFF" };
        QRandomGenerator random(20);
        const QByteArray rtf = fixture("document.rtf");
        for (int round = 0; round < 400; ++round) {
            QByteArray damaged = rtf;
            for (int change = 0; change < 12; ++change) {
                const int at = random.bounded(int(damaged.size()));
                damaged.replace(at, random.bounded(20), pieces[random.bounded(int(std::size(pieces)))]);
            }
            QVERIFY(sRtfToText(damaged).size() <= damaged.size());
        }
        QVERIFY(!rtfOutline("{\\rtf1 a" + QByteArray(3'000'000, '{')).report.isWhole);
        QVERIFY(!rtfOutline("ceci n'est pas du RTF").report.isRtf);
    }
};

QTEST_GUILESS_MAIN(TestRtfReader)
#include "tst_rtfreader.moc"
