#include "common/core/files.h"
#include "common/core/markup/html.h"
#include "common/documents/bibliography/referenceexport.h"
#include "common/documents/bibliography/referenceimport.h"
#include "common/documents/bibliography/referenceprint.h"
#include "tests/support/corehost.h"
#include "tests/support/exportfiles.h"

#include <QtTest>

using Scope = BiblioExportOptions::Scope;

// data/exchange/refs holds a bibliography and, in a folder for each format, the files that its export must
// give.
class ReferenceExport : public QObject
{
    Q_OBJECT

    CoreHost m_host;
    const QString m_data = TEST_DATA "/exchange/refs/";
    BiblioDocument m_refs;
    ModelesReference m_modeles;
    HtmlOptions m_html;

    void compare(const ExportFiles &files, const QString &folder) { compareExport(files, m_data + folder); }

    std::vector<ThemeSelection> histoire() const
    {
        return { { "Histoire", chosenReferences(m_refs, m_refs.referencesOfTheme("Histoire")) } };
    }

private slots:
    void initTestCase()
    {
        QVERIFY(m_refs.load(m_data + "refs.BIB"));
        m_html.entete = m_html.fin = true;
    }

    void wholeBibliography_data()
    {
        QTest::addColumn<int>("format");
        QTest::addColumn<int>("type");

        QTest::newRow("txt") << 1 << 1;
        QTest::newRow("html") << 3 << 1;
        QTest::newRow("word") << 2 << 2;
        QTest::newRow("aideedit") << 2 << 3;
        QTest::newRow("forehelp") << 2 << 1;
    }
    void wholeBibliography()
    {
        QFETCH(int, format);
        QFETCH(int, type);
        const BiblioExportOptions options{ .format = FormatExport(format), .typeRtf = TypeRtf(type) };
        const QString path = "C:\\Notes\\refs" + exportExtension(options.format);
        compare(exportBiblio(allThemes(m_refs), options, m_modeles, m_html, path), QTest::currentDataTag());
    }

    void sortedByKeyThroughOneModel()
    {
        BiblioExportOptions options{ .format = FormatExport::Texte, .withTitles = false, .sorted = true };
        options.presentation.singleModele = "Référence sur une ligne";
        compare(exportBiblio(allThemes(m_refs), options, m_modeles, m_html, "refs.txt"), "txt-trie");
    }

    void chosenReferencesOfOneTheme()
    {
        BiblioExportOptions options{ .scope = Scope::OneTheme };
        options.presentation = { .description = true, .modeles = false };
        std::vector<ThemeSelection> choisi{ { "Histoire", {} } };
        QVERIFY(!biblioExportRefusal(choisi, options).isEmpty());
        choisi[0].references.push_back(histoire()[0].references[1]);
        QVERIFY(biblioExportRefusal(choisi, options).isEmpty());
        compare(exportBiblio(choisi, options, m_modeles, m_html, "refs.htm"), "html-theme");
    }

    void searchResults()
    {
        const BiblioExportOptions options{
            .format = FormatExport::Rtf, .typeRtf = TypeRtf::AideEdit, .scope = Scope::Results
        };
        compare(exportBiblio(histoire(), options, m_modeles, m_html, "C:\\Notes\\refs.rtf"),
            "aideedit-resultats");
    }

    void printed()
    {
        compare({ { "refs.txt", printedBiblio(allThemes(m_refs), false, {}, m_modeles) } }, "impression");

        int headings = 0;
        for (const PrintedPassage &passage : biblioPassages(allThemes(m_refs), false, {}, m_modeles)) {
            QCOMPARE(passage.bold, passage.newPage); // bold ends with the heading
            headings += passage.newPage;
        }
        QCOMPARE(headings, 2);
    }

    void separatedValues()
    {
        std::vector<ReferenceBiblio> references;
        for (const ThemeSelection &choisi : allThemes(m_refs))
            references.insert(references.end(), choisi.references.begin(), choisi.references.end());
        compare(
            { { "refs.txt", ExporteReferencesSeparees(references, defaultSeparatedFields(), ";") } }, "spv");
    }
};

QTEST_GUILESS_MAIN(ReferenceExport)
#include "tst_referenceexport.moc"
