#include "common/core/markup/html.h"
#include "common/core/markup/uniquenames.h"
#include "common/core/settings.h"
#include "tests/support/corehost.h"

#include <QTemporaryDir>
#include <QTest>

class TestHtml : public QObject
{
    Q_OBJECT

    CoreHost m_host;

private slots:
    void runningText_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("html");

        QTest::newRow("tags and signs") << "a<b & c </B> \"x\" '"
                                        << "a&lt;b &amp; c &lt;/B&gt; &quot;x&quot; '";
        QTest::newRow("letters") << "É è à ÿ ß × ÷"
                                 << "&Eacute; &egrave; &agrave; &yuml; &szlig; &#215; &#247;";
        QTest::newRow("beyond the letters") << "œ € \u00A0λ 😀"
                                            << "&#339; &#8364; &#160;&#955; &#128512;";
        QTest::newRow("web address") << "voir http://a.fr/?x=1&y=é ici"
                                     << "voir  <A HREF=\"http://a.fr/?x=1&amp;y=&eacute;\">"
                                        "http://a.fr/?x=1&amp;y=&eacute;</A> ici";
        QTest::newRow("ends at a tag, begins inside a word")
            << "(http://a.fr<i>"
            << "(<A HREF=\"http://a.fr\">http://a.fr</A>&lt;i&gt;";
        QTest::newRow("ends at a line break") << "ftp://a.fr\nsuite"
                                              << "<A HREF=\"ftp://a.fr\">ftp://a.fr</A>\nsuite";
        QTest::newRow("the first of each kind")
            << "x http://a http://b/@c ftp://d ftp://e f@g h@i HTTP://j"
            << "x  <A HREF=\"http://a\">http://a</A> http://b/@c  <A HREF=\"ftp://d\">ftp://d</A> ftp://e "
               "<A HREF=\"mailto:f@g\">f@g</A> h@i HTTP://j";
        QTest::newRow("mail between tags") << "<B>a@b</B>"
                                           << "&lt;B&gt;<A HREF=\"mailto:a@b\">a@b</A>&lt;/B&gt;";
        QTest::newRow("mail at the start") << "a@b c@d"
                                           << "a@b c@d";
        QTest::newRow("no mail at all") << "10 @ 5"
                                        << "10 @ 5";
        QTest::newRow("references stay text") << "[a]"
                                              << "[a]";
    }
    void runningText()
    {
        QFETCH(QString, typed);
        QTEST(sHtmlEncode(typed), "html");
    }

    // A reference must arrive at the anchor that the bibliography's page makes from the same key.
    void referencesArriveAtTheirAnchors()
    {
        QCOMPARE(sHtmlAnchor("[Éluard 1926]", true, true),
            QString("<A NAME=\"__LUARD_1926_\"><B>[&Eacute;luard 1926]</B>"));
        QCOMPARE(sLinkReferencesHTML("] é [Éluard 1926], [Éluard\n1926] [x", "à lire.htm"),
            QString("] &eacute; <A HREF=\"%C3%A0%20lire.htm#__LUARD_1926_\">[&Eacute;luard 1926]</A>, "
                    "<A HREF=\"%C3%A0%20lire.htm#__LUARD_1926_\">[&Eacute;luard\n1926]</A> [x"));
        QCOMPARE(sHtmlAnchor("Œuvre", false, false), QString("<A NAME=\"&#338;UVRE\">"));
        QCOMPARE(sHtmlLinkToAnchor("œuvre", true), QString("<A HREF=\"#%C5%92UVRE\"><B>&#339;uvre</B></A>"));
    }

    // Whichever begins first is the link; the other is part of its text.
    void addressesAndReferencesOverlap()
    {
        QCOMPARE(sLinkReferencesHTML("[cf http://a] http://b/[1]", "r"),
            QString("<A HREF=\"r#_CF_HTTP___A_\">[cf http://a]</A>  "
                    "<A HREF=\"http://b/[1]\">http://b/[1]</A>"));
    }

    void options()
    {
        HtmlOptions options;
        options.cr = true;
        QCOMPARE(htmlRunningText("a\n[b]", options), QString("a<P>\n[b]"));
        options.car = 0;
        options.ref = { true, " b.htm " };
        QCOMPARE(htmlRunningText("a\n[b]", options), QString("a<BR>\n<A HREF=\"b.htm#_B_\">[b]</A>"));

        const QString start = "<!-- DOCUMENT HTML GENERE PAR L'APPLICATION Velmo 1.0.0 2000 -->\n"
                              "<!-- DOCTYPE HTML SYSTEM \"html.dtd\" -->\n"
                              "<HTML><HEAD><TITLE>%1</TITLE></HEAD>\n"
                              "<BODY BACKGROUND=\"%2\"%3>%4\n";
        QCOMPARE(
            sHtmlPageStart(options, "titre"), start.arg("", "", "", "<!--IMG SRC=\"\" ALIGN=\"MIDDLE\"-->"));
        options.titre = { true, "" };
        options.couleur.checked = true;
        options.back = { true, "fond 1.gif" };
        options.image = { true, "début.gif" };
        const QString image = "<IMG SRC=\"d%C3%A9but.gif\" ALIGN=\"MIDDLE\">";
        QCOMPARE(sHtmlPageStart(options, "a<b http://x"),
            QString(start)
                .replace("%1", "a&lt;b http://x")
                .replace("%2", "fond%201.gif")
                .replace("%3", " BGCOLOR=\"#FFFFFF\"")
                .replace("%4", image));
        options.titre.text = " Été ";
        QVERIFY(sHtmlPageStart(options, "titre").contains("<TITLE>&Eacute;t&eacute;</TITLE>"));
        QCOMPARE(sHtmlPageStartNoDoctype(options, "titre", true),
            QString("<!-- DOCUMENT HTML GENERE PAR L'APPLICATION Velmo 1.0.0 2000 -->\n"
                    "<!--DOCTYPE HTML SYSTEM \"html.dtd\"-->\n"
                    "<HTML><HEAD><TITLE>titre</TITLE></HEAD>\n"));
    }

    void optionsAreKept()
    {
        QTemporaryDir folder;
        IniFile ini(folder.filePath("Velmo.ini"));
        HtmlOptions options = HtmlOptions::load(ini);
        QCOMPARE(options.couleur.text, QString("#FFFFFF"));
        QCOMPARE(options.car, 1);
        options.fin = options.cr = true;
        options.car = 0;
        options.titre = { true, "Mes notes" };
        options.back = { false, "fond.gif" };
        options.store(ini);
        QVERIFY(ini.save());

        const HtmlOptions read = HtmlOptions::load(IniFile(ini.path()));
        QVERIFY(read.fin && read.cr && !read.entete && !read.frame);
        QCOMPARE(read.car, 0);
        QVERIFY(read.titre.checked);
        QCOMPARE(read.titre.text, QString("Mes notes"));
        QVERIFY(!read.back.checked && !read.couleur.checked);
        QCOMPARE(read.back.text + read.couleur.text, QString());
        QCOMPARE(read.prefixe.text, QString("figure"));
    }

    void smallPieces()
    {
        QCOMPARE(sHtmlHeading("a", 0) + sHtmlHeading("b@c d@e", 9), QString("<H1>a</H1><H6>b@c d@e</H6>"));
        QCOMPARE(sHtmlListLevel(3, 1) + '|' + sHtmlListLevel(1, 3) + '|' + sHtmlListLevel(2, 2),
            QString("<UL>|</UL></UL>|"));
        QCOMPARE(
            sHtmlAnchor("", true, true, "x") + sHtmlLinkToAnchor("", true) + sHtmlLinkToFile("", "f", "a"),
            QString());
        QCOMPARE(sHtmlLinkToFile("Titre 1", "100%.htm", "TARGET=\"display\"", "n°1"),
            QString("<A HREF=\"100%25.htm#N_1\" TARGET=\"display\">Titre 1</A>"));
        QCOMPARE(sHtmlBodyColor("") + sHtmlBodyBackground(""),
            QString("<!--BODY BGCOLOR=\"\"--><!--BODY BACKGROUND=\"\"!-->"));
    }

    void namesAreUnique()
    {
        UniqueNames names;
        QStringList given;
        for (const char *name : { "A", "a", "A_3", "A", "A", "A_2" })
            given += names.unique(name);
        QCOMPARE(given, QStringList({ "A", "a_2", "A_3", "A_4", "A_5", "A_2_2" }));
    }
};

QTEST_GUILESS_MAIN(TestHtml)
#include "tst_html.moc"
