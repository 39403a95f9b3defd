#include "common/core/files.h"
#include "common/core/markup/html.h"
#include "common/documents/glossary/glossaireexport.h"
#include "common/documents/memo/memoexport.h"
#include "common/documents/memo/memofile.h"
#include "tests/support/corehost.h"
#include "tests/support/exportfiles.h"

#include <QtTest>

// Each folder below data/exchange holds a document and, in a folder for each format, the files that its
// export must give.
class ExportFormats : public QObject
{
    Q_OBJECT

    CoreHost m_host;
    const QString m_data = TEST_DATA "/exchange/";
    HtmlOptions m_html;

    void compare(const ExportFiles &files, const QString &folder) { compareExport(files, m_data + folder); }

private slots:
    void initTestCase()
    {
        m_html.fin = true;
        m_html.cr = true;
        m_html.car = 0;
        m_html.couleur.text.clear();
        m_html.ref = { true, "biblio.htm" };
    }

    void encodings_data()
    {
        QTest::addColumn<int>("format");
        QTest::addColumn<QString>("text");
        QTest::addColumn<QByteArray>("bytes");

        QTest::newRow("text") << 1 << "Été à 10 €\n" << QByteArray("\xEF\xBB\xBFÉté à 10 €\r\n");
        QTest::newRow("plain ASCII") << 1 << "Ete\n" << QByteArray("Ete\r\n");
        QTest::newRow("text about RTF") << 1 << "{\\rtf1} né" << QByteArray("\xEF\xBB\xBF{\\rtf1} né");
        QTest::newRow("RTF") << 2 << "{\\rtf1 n°}" << QByteArray("{\\rtf1 n\xB0}");
        QTest::newRow("help project") << 2 << "/notes/été.rtf" << QByteArray("/notes/\xE9t\xE9.rtf");
    }
    void encodings()
    {
        QFETCH(int, format);
        QFETCH(QString, text);
        QTEST(encodeExport({ {}, text }, FormatExport(format)), "bytes");
    }

    void memo_data()
    {
        QTest::addColumn<QString>("memo");
        QTest::addColumn<QString>("folder");
        QTest::addColumn<int>("format");
        QTest::addColumn<int>("type");

        QTest::newRow("AideEdit") << "cours/cours.MMO"
                                  << "cours/aideedit" << 2 << 3;
        QTest::newRow("ForeHelp") << "cours/cours.MMO"
                                  << "cours/forehelp" << 2 << 1;
        QTest::newRow("text") << "notes/notes.MMO"
                              << "notes/txt" << 1 << 1;
        QTest::newRow("word processor") << "notes/notes.MMO"
                                        << "notes/word" << 2 << 2;
        QTest::newRow("HTML") << "notes/notes.MMO"
                              << "notes/html" << 3 << 1;
    }
    void memo()
    {
        QFETCH(QString, memo);
        QFETCH(QString, folder);
        QFETCH(int, format);
        QFETCH(int, type);

        const auto bytes = readFile(m_data + memo);
        QVERIFY(bytes);
        const auto contenu = readMemo(*bytes);
        QVERIFY(contenu);
        const MemoExportOptions options{ FormatExport(format), TypeRtf(type) };
        const QString path = "C:\\Notes\\" + fileStem(memo) + exportExtension(options.format);
        compare(exportMemo(*contenu, options, m_html, path), folder);
    }

    void glossaire_data()
    {
        QTest::addColumn<QString>("folder");
        QTest::addColumn<int>("format");
        QTest::addColumn<int>("type");

        QTest::newRow("text") << "txt" << 1 << 1;
        QTest::newRow("word processor") << "word" << 2 << 2;
        QTest::newRow("AideEdit") << "aideedit" << 2 << 3;
        QTest::newRow("ForeHelp") << "forehelp" << 2 << 1;
        QTest::newRow("HTML") << "html" << 3 << 1;
    }
    void glossaire()
    {
        QFETCH(QString, folder);
        QFETCH(int, format);
        QFETCH(int, type);

        GlossaireDocument document;
        QVERIFY(document.load(m_data + "gloss/gloss.GLO"));
        GlossaireExportOptions options{ FormatExport(format), TypeRtf(type) };
        const auto sujets = allSujets(document, options.format == FormatExport::Texte);
        const QString path = "C:\\Notes\\gloss" + exportExtension(options.format);
        compare(exportGlossaire(sujets, options, m_html, path), "gloss/" + folder);
    }

    void chosenTermes_data() { glossaire_data(); }
    void chosenTermes()
    {
        QFETCH(QString, folder);
        QFETCH(int, format);
        QFETCH(int, type);

        GlossaireDocument document;
        QVERIFY(document.load(m_data + "gloss/gloss.GLO"));
        GlossaireExportOptions options{ FormatExport(format), TypeRtf(type) };
        options.oneSujet = true;
        ChosenSujet chosen{ "Informatique", {} };
        QVERIFY(!glossaireExportRefusal({ chosen }, options).isEmpty());
        for (const char *mot : { "Bit", "Octet" })
            chosen.termes.push_back(document.terme(*document.find(mot, chosen.sujet)));
        QVERIFY(glossaireExportRefusal({ chosen }, options).isEmpty());
        const QString path = "C:\\Notes\\gloss" + exportExtension(options.format);
        compare(exportGlossaire({ chosen }, options, m_html, path), "gloss/" + folder + "-sujet");
    }
};

QTEST_GUILESS_MAIN(ExportFormats)
#include "tst_exportformats.moc"
