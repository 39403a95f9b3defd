#include "common/core/files.h"
#include "common/core/markup/html.h"
#include "common/documents/memo/memofile.h"
#include "tarnel/exchange/importcommands.h"
#include "tests/support/doubleclick.h"
#include "tests/support/fulldisk.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

#include <QAction>
#include <QLineEdit>

using namespace tarnel;

namespace
{

enum Format { Ascii, Html, Rtf };

} // namespace

// Every command meets a unit with unsaved typing, and a folded branch.
class TestDocumentExchange : public QObject
{
    Q_OBJECT

    std::unique_ptr<Composer> program;
    RecordId folded = 0, edited = 0;

    TestHost &host() { return program->host; }
    QByteArray content(const QString &name) { return must(readFile(program->path(name))); }
    QString file(const QString &name, const QByteArray &bytes)
    {
        must(writeFile(program->path(name), bytes));
        return program->path(name);
    }
    bool isUnfolded(RecordId node)
    {
        return program->window().treeView().isExpanded(program->document().tree().indexOf(node));
    }

    void exportAs(Format format, const QStringList &paths)
    {
        host().choices << format;
        host().files << paths;
        QVERIFY(program->click("MenuDomaineExporterMemo"));
    }

    void useFrames()
    {
        HtmlOptions options;
        options.frame = true;
        options.store(host().settings());
        program->session().saveSettings();
    }

    void verifyWindowAsItWas()
    {
        QCOMPARE(program->document().currentNode(), edited);
        QCOMPARE(program->storedText(edited), "Vite : fin");
        QCOMPARE(program->window().editor().textCursor().position(), 7);
        QVERIFY(!isUnfolded(folded));
        program->window().editor().undo();
        QCOMPARE(program->unitText(), "Vite :fin");
    }

private slots:
    void init()
    {
        program = std::make_unique<Composer>();
        program->newBase();
        folded = program->addNode("Replié");
        program->addNode("Caché", "dedans", folded);
        edited = program->addNode("En cours", "fin");
        program->window().treeView().collapseAll();
        program->selectNode(edited);
        QTest::keyClicks(&program->window().editor(), "Vite : ");
        host().questions.clear();
        host().fileQuestions.clear();
        host().messages.clear();
    }
    void cleanup() { program.reset(); }

    void exports_data()
    {
        QTest::addColumn<int>("format");
        QTest::addColumn<QByteArray>("piece");
        QTest::newRow("text") << int(Ascii)
                              << QByteArray("Caché\r\n\r\ndedans\r\n\r\n\r\nEn cours\r\n\r\nVite : fin\r\n");
        QTest::newRow("HTML") << int(Html) << QByteArray("En cours</H1>\r\n<UL>\r\n<P>Vite : fin</P>");
        QTest::newRow("RTF") << int(Rtf) << QByteArray(" Vite : fin\\par");
    }
    void exports()
    {
        QFETCH(int, format);
        QFETCH(QByteArray, piece);
        exportAs(Format(format), { program->path("sortie") });
        QVERIFY2(content("sortie").contains(piece), content("sortie").constData());
        QCOMPARE(host().questions.contains("Souhaitez-vous afficher le résultat du Document exporté ?"),
            format == Html);
        QCOMPARE(host().errors, QStringList());
        verifyWindowAsItWas();
    }

    void aUnitAsAPage()
    {
        HtmlOptions options;
        options.entete = options.fin = true;
        options.store(host().settings());
        program->session().saveSettings();
        host().files << program->path("unite.htm");
        QVERIFY(program->click("MenuUniteTextExportHTML"));
        QCOMPARE(content("unite.htm"),
            "<!-- DOCUMENT HTML GENERE PAR L'APPLICATION Programme 1.0.0 2000 -->\r\n"
            "<!-- DOCTYPE HTML SYSTEM \"html.dtd\" -->\r\n<HTML><HEAD><TITLE></TITLE></HEAD>\r\n"
            "<BODY BACKGROUND=\"\"><!--IMG SRC=\"\" ALIGN=\"MIDDLE\"-->\r\n\r\n"
            "<P>Vite : fin</P>\r\n</BODY>\r\n</HTML>\r\n");
        QCOMPARE(host().questions, { "Souhaitez-vous afficher le résultat des données exportées ?" });

        program->selectNode(folded);
        QCOMPARE(program->storedText(edited), "Vite : fin");
        QVERIFY(program->click("MenuUniteTextExportHTML"));
        QCOMPARE(host().messages, { "L'exportation est impossible, aucune donnée n'est accessible" });
    }

    void sideFilesAreReplacedOnlyAfterYes()
    {
        useFrames();
        file("Site_display.htm", "ancien");
        host().answers << Answer::No;
        exportAs(Html, { program->path("Site.htm") });
        QVERIFY(host().questions.last().contains("<Site_display.htm>"));
        QCOMPARE(host().enterAnswers, Answer::No);
        QCOMPARE(content("Site_display.htm"), "ancien");
        QVERIFY(!FileExists(program->path("Site.htm")) && !FileExists(program->path("Site_table.htm")));

        host().answers << Answer::Yes;
        exportAs(Html, { program->path("Site.htm") });
        QVERIFY(content("Site_display.htm").contains("Vite : fin"));
        QVERIFY(content("Site_table.htm").contains("Site_display.htm#EN_COURS"));
    }

    void theBaseIsNeverATarget()
    {
        useFrames();
        const Session &session = program->session();
        const QByteArray description = must(readFile(session.descriptionPath()));
        QVERIFY(QFile::link(session.descriptionPath(), program->path("Lien_table.htm")));
        host().answers << Answer::Yes;
        exportAs(Html, { session.databasePath(), session.descriptionPath(), program->path("Lien.htm") });
        QCOMPARE(host().messages.size(), 3);
        QCOMPARE(must(readFile(session.descriptionPath())), description);
        verifyWindowAsItWas();
    }

    void aFullDiskStopsTheCommand()
    {
        const QString old = file("ancien.rtf", "ancien");
        {
            const FullDisk disk(100);
            exportAs(Rtf, { old }); // the unit cannot be stored
            QVERIFY(program->click("MenuDomaineImportMMO"));
            QVERIFY(program->click("MenuDomaineMemoComparer"));
        }
        QCOMPARE(host().errors.size(), 3);
        QVERIFY(host().fileQuestions.isEmpty());

        QVERIFY(program->document().SaveTextUnit());
        {
            const FullDisk disk(100);
            exportAs(Rtf, {});
        }
        QCOMPARE(host().errors.size(), 4);
        QVERIFY2(host().errors.last().contains(old), qPrintable(host().errors.last()));
        QCOMPARE(content("ancien.rtf"), "ancien");
    }

    void anEmptyTreeIsRefusedBeforeAPageIsNamed()
    {
        program->newDocument("Vide");
        exportAs(Html, {});
        QVERIFY(
            host().errors.value(0).startsWith("Anomalie lors de l'exportation des données au format HTML"));
        QVERIFY(host().fileQuestions.isEmpty());
    }

    void anRtfFileOpensAsANewDocument()
    {
        const RecordId first = program->document().id();
        host().files << file("coupé.rtf", "{\\rtf1 {un")
                     << file("cours.rtf", R"({\rtf1\outlinelevel0 Un\par\pard deux\par})");
        QVERIFY(program->click("MenuDomaineImporterRTF"));
        QCOMPARE(host().errors.size(), 1);
        QCOMPARE(program->workspace().windows().size(), 1);

        QVERIFY(program->click("MenuDomaineImporterRTF"));
        QCOMPARE(program->window().windowTitle(), "cours : 2");
        QCOMPARE(program->unitText(), "deux");
        QCOMPARE(program->workspace().OuvreFenetreDocument(first)->editor().toPlainText(), "Vite : fin");
    }

    void anIniFileIsReadAndNothingStored()
    {
        QVERIFY(!program->find<QAction>("MenuDomaineImporterINI")->isVisible());
        const QString missing = program->path("absent.ini");
        host().files << file("plan.ini", "[Plan]\r\nTitre=Un\r\n") << missing;
        ImporteFichierINI(program->workspace());
        QCOMPARE(host().errors, QStringList());
        QCOMPARE(program->workspace().windows().size(), 1);
        QCOMPARE(program->document().tree().branch().size(), 3u);
        QCOMPARE(program->unitText(), "Vite : fin");

        ImporteFichierINI(program->workspace());
        QCOMPARE(host().errors.size(), 1);
        QVERIFY(host().errors.first().startsWith("Ouverture du fichier INI impossible, fichier <" + missing));
    }

    void aMemoJoinsTheTreeAndTheTabs()
    {
        MemoBranche sheet{ 2, { "Plage", true } };
        sheet.item.image = TEST_DATA "/media/windows24.bmp";
        sheet.item.son = "/nulle/part/vagues.wav";
        auto *title = program->find<QLineEdit>("TextTitre_0");
        title->insert("en saisie");
        host().files << file("ETE.MMO", writeMemo({ {}, { { 1, { "R" } }, sheet } }));
        QVERIFY(program->click("MenuDomaineImportMMO"));

        QCOMPARE(host().errors, QStringList());
        QCOMPARE(host().messages.size(), 1);
        QVERIFY(host().messages.first().endsWith("\n/nulle/part/vagues.wav"));
        QCOMPARE(title->text(), "en saisie");
        QCOMPARE(program->find<QAbstractItemView>("ListesDesElements_3")->model()->rowCount(), 1);
        verifyWindowAsItWas();

        const TreeModel &tree = program->document().tree();
        const RecordId root = tree.childrenOf(noNode).back();
        QCOMPARE(tree.node(root).titre, "ETE.MMO");
        QVERIFY(isUnfolded(root));
        program->selectNode(tree.childrenOf(root).front());
        title->clear(); // a reference never replaces what is typed
        doubleClickOn(program->window().editor(), "windows24");
        QCOMPARE(program->window().domain(), Domain::Image);
        QCOMPARE(program->find<QLineEdit>("TextFichier_0")->text(), sheet.item.image);
    }
};

QTEST_MAIN(TestDocumentExchange)
#include "tst_documentexchange.moc"
