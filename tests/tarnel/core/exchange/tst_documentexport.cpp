#include "common/core/markup/html.h"
#include "common/core/markup/rtfdocument.h"
#include "common/core/markup/uniquenames.h"
#include "tarnel/core/exchange/documentexport.h"
#include "tarnel/core/exchange/rtfimport.h"
#include "tarnel/core/exchange/unithtml.h"
#include "tests/support/corehost.h"
#include "tests/support/exportfiles.h"
#include "tests/support/testbase.h"

using namespace tarnel;

namespace
{

const QString expectedFiles = TEST_DATA "/exchange/";

const std::vector<NewNiveau> projet = {
    { "Été & cie", NodeKind::Noeud,
        R"({\rtf1 Un {\b mot} <a> \{b\} \\ \'ab\~\'9c\~\'bb\par a\tab b\line suite\par\qc\i Centre\par})",
        0 },
    { "Vide", NodeKind::Noeud, {}, 1 },
    { "Été & cie", NodeKind::Feuille,
        R"({\rtf1\bullet\tab Puce\par\outlinelevel1 Vide\par\pard\li720 Retrait{\pict\pngblip 0102}\par})",
        2 },
    { "L'autre", NodeKind::Feuille, R"({\rtf1 [Image Divers/Photo] [Masson 98]})", 0 },
};

HtmlOptions allPageOptions()
{
    HtmlOptions options;
    options.entete = options.fin = true;
    options.titre = { true, "Mon projet" };
    options.couleur = { true, "#FFFFCC" };
    options.back = { true, "fond.gif" };
    options.image = { true, "logo.gif" };
    return options;
}

} // namespace

class TestDocumentExport : public QObject
{
    Q_OBJECT

    CoreHost m_host;
    TestBase m_base;

    ExportSource documentOf(const std::vector<NewNiveau> &outline)
    {
        const RecordId id = m_base.addDocument("Projet");
        must(m_base.niveaux().addOutline(id, noNode, outline));
        return { m_base, id, must(m_base.niveaux().tree(id)) };
    }

private slots:
    void text()
    {
        compareExport(*documentAsText(documentOf(projet), "/web/Projet.txt"), expectedFiles + "texte");
    }

    void html_data()
    {
        QTest::addColumn<bool>("frames");
        QTest::addColumn<bool>("dressed");
        QTest::newRow("page") << false << true;
        QTest::newRow("page-nue") << false << false;
        QTest::newRow("frames") << true << true;
        QTest::newRow("frames-nues") << true << false;
    }
    void html()
    {
        QFETCH(bool, frames);
        QFETCH(bool, dressed);
        HtmlOptions options = dressed ? allPageOptions() : HtmlOptions();
        options.frame = frames;
        compareExport(*documentAsHtml(documentOf(projet), options, "/web/Projet.htm"),
            expectedFiles + QTest::currentDataTag());
    }

    void unitAsHtml_data()
    {
        QTest::addColumn<QString>("rtf");
        QTest::addColumn<QString>("html");
        QTest::newRow("formats that overlap") << R"(\b a\i b\b0 c\ul d)"
                                              << "<P><B>a<I>b</I></B><I>c<U>d</U></I></P>\n";
        QTest::newRow("other formats") << R"(\b a\fs40\strike b\par\par c)"
                                       << "<P><B>ab</B><BR>\n<BR>\n<B>c</B></P>\n";
        QTest::newRow("alignments") << R"(\qc a\par b\par\qr c)"
                                    << "<P><CENTER>a<BR>\nb</CENTER></P>\n<P>c</P>\n";
        QTest::newRow("list")
            << R"(\li720{\listtext\'b7}a\par{\b\bullet} b\par\pard c \bullet)"
            << "<P><DT><DD><LI>a<BR></LI></DD>\n<DT><DD><LI>b</LI></DD></P>\n<P>c &#8226;</P>\n";
        QTest::newRow("path and other script") << R"(C:\\fichier \u960?\u-10179?\u-8704?)"
                                               << "<P>C:\\fichier &#960;&#128512;</P>\n";
        QTest::newRow("blanks that a browser drops")
            << R"( a  b {\b  c}\line  d\tab e)"
            << "<P>&#160;a &#160;b <B>&#160;c</B><BR>\n&#160;d\te</P>\n";
        QTest::newRow("styled reference") << "[Son a] [Masson 98]"
                                          << "<P>[<U>Son a</U>] [Masson 98]</P>\n";
    }
    void unitAsHtml()
    {
        QFETCH(QString, rtf);
        UniqueNames anchors;
        const ReferenceStyle style{ { .souligne = true }, false };
        QTEST(*unitHtml("{\\rtf1 " + rtf.toLatin1() + '}', style, anchors), "html");
    }

    void rtfComesBackAsTheSameTreeAndFormats()
    {
        const QByteArray red = R"({\rtf1{\fonttbl{\f0 Garamond;}}{\colortbl;\red200\green1\blue2;})"
                               R"(\qc\li720\tx1440\f0\fs30\cf1\b rouge{\pict\pngblip\picwgoal150 0102}\par})";
        const QByteArray blue = R"({\rtf1{\fonttbl{\f0 Verdana;}}{\colortbl;\red3\green4\blue200;})"
                                R"(\f0 noir \cf1 bleu\par\par fin\par})";
        std::vector<NewNiveau> outline = { { "L'été {1} \\ π", NodeKind::Noeud, red, 0 } };
        for (int depth = 1; depth < 8; ++depth)
            outline.push_back({ "Vide " + QString::number(depth), NodeKind::Noeud, {}, depth });
        outline.push_back({ "Neuvième", NodeKind::Feuille, blue, 8 });
        outline.push_back({ "Fin", NodeKind::Feuille, red, 0 });

        const QString path = m_base.folder.filePath("aller-retour.rtf");
        QVERIFY(writeExport(*documentAsRtf(documentOf(outline), path), FormatExport::Rtf));
        const RecordId copy = must(ImportRtfDocument(m_base, path));
        const std::vector<Niveau> tree = must(m_base.niveaux().tree(copy));
        QCOMPARE(tree.size(), outline.size());
        for (size_t i = 0; i < tree.size(); ++i) {
            QCOMPARE(tree[i].titre, outline[i].titre);
            QCOMPARE(tree[i].depth, outline[i].depth);
            QCOMPARE(tree[i].hasText, !outline[i].rtf.isEmpty());
            if (tree[i].hasText)
                QVERIFY(*richTextOf(*m_base.niveaux().unit(copy, tree[i].id)) == *richTextOf(outline[i].rtf));
        }
    }

    void rtfTitlesBelowTheNinthLevelAreParagraphs()
    {
        std::vector<NewNiveau> outline;
        for (int depth = 0; depth < 11; ++depth)
            outline.push_back({ QString::number(depth + 1), NodeKind::Noeud, {}, depth });
        outline.back().rtf = R"({\rtf1 [Son a]})";
        ExportSource source = documentOf(outline);
        source.style = ReferenceStyle{ { .gras = true } };
        const RichText paragraphs = *richTextOf(documentAsRtf(source, "a.rtf")->front().text.toLatin1());
        QCOMPARE(paragraphs.size(), 12);
        QCOMPARE(paragraphs[8].heading, 9);
        QCOMPARE(paragraphs[9].heading, 0);
        QCOMPARE(paragraphs[10].text(), "11");
        QVERIFY(paragraphs[11].runs.front().look.bold);
    }

    // LibreOffice loses the text otherwise.
    void rtfEndsEachSuperscriptWithItsGroup()
    {
        const ExportSource source
            = documentOf({ { "Titre", NodeKind::Feuille, R"({\rtf1 XIX{\super e}\par})" } });
        QVERIFY(documentAsRtf(source, "a.rtf")->front().text.contains(R"(\super e})"));
    }

    void aDamagedUnitIsNamed()
    {
        const ExportSource source
            = documentOf({ { "Sain" }, { "Abîmé", NodeKind::Feuille, "{\\rtf1 {\\b cou" } });
        for (const auto &files :
            { documentAsText(source, "a"), documentAsRtf(source, "a"), documentAsHtml(source, {}, "a") }) {
            QVERIFY(!files);
            QVERIFY2(files.reason().contains("<Abîmé>"), qPrintable(files.reason()));
        }
    }
};

QTEST_MAIN(TestDocumentExport)
#include "tst_documentexport.moc"
