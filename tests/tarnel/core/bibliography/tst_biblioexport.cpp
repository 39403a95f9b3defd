#include "common/core/markup/html.h"
#include "tarnel/core/bibliography/bibliostyle.h"
#include "tarnel/core/bibliography/storedbiblio.h"
#include "tarnel/core/bibliography/storedmodeles.h"
#include "tests/support/corehost.h"
#include "tests/support/exportfiles.h"
#include "tests/support/storedreferences.h"

using namespace tarnel;
using Scope = BiblioExportOptions::Scope;

// data/biblioexport has a folder for each format and scope, with the files that the export must give.
class BiblioExport : public QObject
{
    Q_OBJECT

    CoreHost m_host;
    TestBase m_base;
    const StoredBiblio m_biblio{ m_base, m_base.document };

private slots:
    void initTestCase()
    {
        must(AjouteModelesParDefaut(m_base));
        addSampleReferences(m_base, m_base.document);
        addReference(m_base, m_base.addDocument("Autre"),
            { .themeLabel = "Histoire",
                .reference = "[Dupont 98]",
                .titre = "Ailleurs",
                .auteur = "Dupont J." });
    }

    void files_data()
    {
        QTest::addColumn<QString>("folder");
        const QDir data(TEST_DATA "/biblioexport");
        QVERIFY(data.exists("txt"));
        for (const QString &name : data.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
            QTest::newRow(qPrintable(name)) << data.filePath(name);
    }
    void files()
    {
        QFETCH(QString, folder);
        const QString format = QString(QTest::currentDataTag()).section('-', 0, 0);
        const QString scope = QString(QTest::currentDataTag()).section('-', 1);
        const BiblioExportOptions options{
            .format = format == "txt" ? FormatExport::Texte
                : format == "html"    ? FormatExport::Html
                                      : FormatExport::Rtf,
            .typeRtf = format == "word" ? TypeRtf::Word
                : format == "aideedit"  ? TypeRtf::AideEdit
                                        : TypeRtf::ForeHelp,
            .scope = scope == "theme" ? Scope::OneTheme
                : scope == "results"  ? Scope::Results
                                      : Scope::AllThemes,
            .withTitles = scope != "sorted",
            .sorted = scope == "sorted",
            .presentation = { .description = true },
            .style = biblioStyle,
        };
        std::vector<ThemeSelection> themes = must(m_biblio.everything());
        if (options.scope != Scope::AllThemes)
            themes.erase(themes.begin());
        compareExport(exportBiblio(themes, options, must(readModeles(m_base)), {},
                          "/v1.2/refs" + exportExtension(options.format)),
            folder);
    }

    // The reference is a norm with no journal. An empty model stands for the fixed layout.
    void layouts_data()
    {
        for (const char *column : { "modele", "text", "html", "rtf" })
            QTest::addColumn<QString>(column);
        QTest::newRow("fixed") << ""
                               << "[NF 95]\n\tNF, \n\t -1 , \n\t7-9. \n\n"
                               << "<LI><A NAME=\"_NF_95_\"><B>[NF 95]</B>\n<UL>\nNF,<BR>\n<I> -1 "
                                  "</I>,<BR>\n7-9. <BR>\n12, <BR>\n</UL></LI><BR>\n"
                               << "{\\b [NF 95]}\\par\n\\pard\\li567 NF,\\par\n{\\i  -1 },\\par\n7-9. "
                                  "\\par\\pard\n12, \\par\\pard\n\\par\n";
        QTest::newRow("short key")
            << defaultModeles()[1].text << "[NF  95]\n\tNF, \n\t -1 , \n\t12.\n\n"
            << "<B><A NAME=\"_NF_95_\">[NF  95]</B><BR>\nNF<I>, <BR>\n -1 </I>, <BR>\n7-9.<BR>\n<BR>\n"
            << "{\\b [NF  95]}\\par\n\\tab NF, \\par\n\\tab {\\i  -1 }, \\par\n\\tab 7-9.\\par\n\\par\n";
        QTest::newRow("every target knows every tag")
            << "<NORME>|<TOME>|<NBRE_TOMES>|<NBRE_PAGES>|<PAGES>|<NOTES>"
            << "NF|0|0|12|12|\n"
            << "NF|0|0|12|7-9|<BR>\n"
            << "NF|0|0|12|7-9|\\par\n";
        QTest::newRow("after an empty field") << "<REVUE>, <AUTEURS>"
                                              << " NF\n"
                                              << " NF<BR>\n"
                                              << "NF\\par\n";
        QTest::newRow("markup") << "{\\b l'é→}<U>"
                                << "{\\b l'é→}<U>\n"
                                << "{\\b l'&eacute;&#8594;}<U><BR>\n"
                                << "{\\b l'é\\u8594?}<U>\\par\n";
        QTest::newRow("unpaired braces") << "}{<GRAS>{\\}<TOME>}\\<!GRAS>{"
                                         << "}{{\\}0}\\{\n"
                                         << "}{<B>{\\}0}\\</B>{<BR>\n"
                                         << "\\}\\{{\\b {\\}0}\\\\}\\{\\par\n";
    }
    void layouts()
    {
        QFETCH(QString, modele);
        const ReferenceBiblio norm = referenceOf({ .reference = "[NF 95]",
            .norme = true,
            .titre = " -1 ",
            .pages = "7-9",
            .nombrePages = "12",
            .nombreTomes = "0",
            .auteur = "NF" });
        const RenderRules rules{ .description = true, .style = biblioStyle.references };
        const auto render = [&](RenderTarget target) {
            return modele.isEmpty() ? renderFixedLayout(norm, target, rules)
                                    : renderReference(norm, ParsedModele(modele), target, rules);
        };
        QTEST(render(RenderTarget::Text), "text");
        QTEST(render(RenderTarget::Html), "html");
        QTEST(render(RenderTarget::Rtf), "rtf");
    }

    void anArticleHasPagesButNoPageCount()
    {
        const RenderRules rules{ .style = biblioStyle.references };
        for (const char *count : { "", " " }) {
            const ReferenceBiblio article = referenceOf({ .pages = "7-9", .nombrePages = count });
            QCOMPARE(renderReference(article, ParsedModele("<PAGES>"), RenderTarget::Text, rules), "7-9\n");
        }
    }

    void labelsAndModelsThatHaveGone()
    {
        m_base.shell("DELETE FROM ListeAuteur; DELETE FROM ListeModeleBiblio");
        const BiblioExportOptions options{
            .format = FormatExport::Texte, .scope = Scope::Results, .style = biblioStyle
        };
        const ExportFiles files = exportBiblio(
            { { {}, must(m_biblio.referencesOfTheme("Été")) } }, options, must(readModeles(m_base)), {}, {});
        QCOMPARE(files.front().text, "[Martin 95]\n\t, \n\tLe jazz, \n\t1995. \n\n");
    }
};

QTEST_GUILESS_MAIN(BiblioExport)
#include "tst_biblioexport.moc"
