#include "tests/support/velmoprogram.h"

#include "common/core/files.h"

#include <QLabel>
#include <QPrinterInfo>
#include <QRadioButton>
#include <QTreeView>

using namespace velmo;

// A memo on its way out and in, through the windows of the main window's commands.
class TestMemoExchange : public QObject
{
    Q_OBJECT

    std::unique_ptr<Program> program;

    TestHost &host() { return program->host; }
    MemoDocument *memo() { return program->session().memo(); }
    bool write(const QString &file, const QByteArray &bytes)
    {
        return bool(writeFile(program->path(file), bytes));
    }
    QByteArray read(const QString &file)
    {
        const auto bytes = readFile(program->path(file));
        return bytes ? *bytes : QByteArray("no " + file.toUtf8());
    }

    // NOTES.MMO with a sheet below a node.
    void openNotes()
    {
        host().files << program->path("NOTES.MMO");
        QVERIFY(program->click("MenuBaseNouvelle"));
        MemoNode *ete = memo()->add(memo()->root(), { .nom = "Été" });
        memo()->add(ete, { .nom = "Lettre", .feuille = true, .texte = "Bonjour à {tous}" });
        QVERIFY(program->click("MenuBaseSauver"));
    }
    // Opens a window by its menu entry, does what the user does there and closes it.
    void inWindow(const QString &entry, const QString &window, const std::function<void()> &act)
    {
        program->inDialog([=](QDialog &dialog) {
            const auto close = qScopeGuard([&dialog] { dialog.reject(); });
            QCOMPARE(dialog.objectName(), window);
            const auto *icon = dialog.findChild<QLabel *>("Image2");
            QVERIFY(icon && !icon->pixmap().isNull());
            act();
        });
        QVERIFY(program->click(entry));
        QVERIFY(program->allDialogsMet());
        QVERIFY(!QApplication::overrideCursor());
    }

private slots:
    void init()
    {
        program = std::make_unique<Program>();
        Options options;
        options.confirmClosing = false;
        program->session().setOptions(options);
    }
    void cleanup() { program.reset(); }

    void exports_data()
    {
        QTest::addColumn<QStringList>("choice");
        QTest::addColumn<QString>("file");
        QTest::addColumn<QByteArray>("content");

        QTest::newRow("texte") << QStringList{ "OptionTXT" } << "NOTES.txt"
                               << QByteArray("\r\nLettre\r\n\tBonjour à {tous}\r\n");
        QTest::newRow("Word") << QStringList{ "OptionRTF", "OptionWord6" } << "NOTES.rtf"
                              << QByteArray("Bonjour \xe0 \\{tous\\}\\par}");
        QTest::newRow("ForeHelp") << QStringList{ "OptionRTF", "OptionForeHelp" } << "NOTES.rtf"
                                  << QByteArray("\\page \\pard\\s0 {${\\footnote $ Lettre}}");
        QTest::newRow("AideEdit") << QStringList{ "OptionRTF", "OptionAideEdit" } << "NOTES.rtf"
                                  << QByteArray("K{\\footnote K Lettre}");
        QTest::newRow("HTML") << QStringList{ "OptionHTML" } << "NOTES.htm"
                              << QByteArray("Bonjour &agrave; {tous}");
    }
    void exports()
    {
        QFETCH(const QStringList, choice);
        QFETCH(const QString, file);
        QFETCH(const QByteArray, content);
        openNotes();
        host().files << program->path(file);
        inWindow("MenuBaseExporter", "ExporterMemo", [&] {
            for (const QString &button : choice)
                QVERIFY(program->click(button));
            QVERIFY(program->click("Exporter"));
            QVERIFY(!program->find("ExporterMemo/Exporter")->isVisible());
        });
        QCOMPARE(host().fileQuestions.last().proposed, program->path(file));
        QVERIFY2(read(file).contains(content), read(file).constData());
        QCOMPARE(host().errors + host().messages, QStringList());

        // The next export opens on the same choice, also after a restart.
        QVERIFY(program->restart());
        openNotes();
        inWindow("MenuBaseExporter", "ExporterMemo", [&] {
            for (const QString &button : choice)
                QVERIFY2(program->find<QRadioButton>(button)->isChecked(), qPrintable(button));
            QCOMPARE(program->find("EnteteRTF")->isEnabled(), choice.first() == "OptionRTF");
            QCOMPARE(program->find("OptHTML")->isEnabled(), choice.first() == "OptionHTML");
        });
    }

    void theLastFormatMayBeAnotherWindows()
    {
        Options options = program->session().options();
        options.formatExport = 9;
        program->session().setOptions(options);
        openNotes();
        inWindow("MenuBaseExporter", "ExporterMemo",
            [&] { QVERIFY(program->find<QRadioButton>("OptionHTML")->isChecked()); });
        QVERIFY(program->restart());
        QCOMPARE(program->session().options().formatExport, 9);
    }

    void theExportWindowLeadsToTheHtmlOptions()
    {
        openNotes();
        host().files << program->path("NOTES.htm");
        inWindow("MenuBaseExporter", "ExporterMemo", [&] {
            program->inDialog([&](QDialog &) {
                QVERIFY(program->click("CheckTitre") && program->fill("TextTitre", "Mes vacances"));
            });
            QVERIFY(program->click("OptionHTML") && program->click("OptHTML"));
            QVERIFY(program->click("Exporter"));
        });
        QVERIFY2(read("NOTES.htm").contains("<TITLE>Mes vacances</TITLE>"), read("NOTES.htm").constData());
    }

    // What can go wrong leaves every file as it was, says so and keeps the window open for another try.
    void exportsThatFail()
    {
        openNotes();
        const QByteArray notes = read("NOTES.MMO");
        QVERIFY(write("cours.hpj", "projet") && write("cours.lst", "liste"));
        host().files << program->path("NOTES.MMO") << program->path("cours.lst") << program->path("cours.rtf")
                     << "" // refused twice, then a question
                     << program->path("nulle part/cours.rtf");
        host().answers << Answer::No;
        inWindow("MenuBaseExporter", "ExporterMemo", [&] {
            QVERIFY(program->click("OptionRTF"));
            QVERIFY(program->click("OptionAideEdit"));
            QVERIFY(program->click("Exporter"));
            QCOMPARE(host().messages.size(), 2);
            QCOMPARE(host().questions.size(), 1);
            QVERIFY(program->click("Exporter"));
        });
        QVERIFY(host().files.isEmpty());
        QCOMPARE(host().errors.size(), 1);
        QVERIFY(host().errors.first().contains("nulle part/cours.rtf"));
        QCOMPARE(read("NOTES.MMO"), notes);
        QCOMPARE(read("cours.hpj") + read("cours.lst"), "projetliste");
        QVERIFY(!FileExists(program->path("cours.rtf")));
    }

    void eachWriterTellsItsOwnFailure()
    {
        openNotes();
        const QString path = program->path("absent/x");
        host().files = QStringList(4, path);
        inWindow("MenuBaseExporter", "ExporterMemo", [&] {
            for (const char *format : { "OptionTXT", "OptionRTF", "OptionWord6", "OptionHTML" })
                QVERIFY(program->click(format) && program->click("Exporter"));
        });
        QStringList sentences;
        for (const QString &error : host().errors) {
            QVERIFY2(error.endsWith("Fichier ou dossier introuvable"), qPrintable(error));
            sentences << error.section('\n', 0, 0);
        }
        QCOMPARE(sentences,
            QStringList({ "Erreur d'écriture des données, exportation impossible",
                "Erreur d'ouverture du fichier <" + path + "> ,exportation impossible",
                "Erreur de récupération des données, exportation impossible",
                "Erreur d'écriture des données dans le fichier <" + path + "> ,exportation impossible" }));
    }

    void aRootAloneIsNotExported()
    {
        host().files << program->path("VIDE.MMO");
        QVERIFY(program->click("MenuBaseNouvelle"));
        QVERIFY(program->click("MenuBaseExporter"));
        QCOMPARE(host().messages,
            QStringList{
                "Exportation impossible l'arbre Memo est vide ! La racine seule ne peut être exportée." });
    }

    void prints()
    {
        openNotes();
        auto *tree = program->find<QTreeView>("ArbreMemo");
        tree->collapse(tree->currentIndex());
        host().files << program->path("arbre.txt") << program->path("feuille.txt");
        inWindow("MenuBaseImprimer", "PrintMemoNoeud", [&] {
            QVERIFY(program->click("VersFichier"));
            QVERIFY(program->click("Imprimer"));
        });
        QCOMPARE(read("arbre.txt"),
            "\xEF\xBB\xBFSORTIE DE LA BRANCHE :  NOTES.MMO\r\n \r\n___NOTES.MMO\r\n   |___Été\r\n      "
            "|___Lettre\r\n");
        QVERIFY(tree->isExpanded(tree->currentIndex()));

        QVERIFY(program->click("ToutDevelopper"));
        QModelIndex letter = tree->model()->index(0, 0);
        while (tree->model()->hasChildren(letter))
            letter = tree->model()->index(0, 0, letter);
        tree->setCurrentIndex(letter);
        inWindow("MenuBaseImprimer", "PrintMemoFeuille", [&] {
            QVERIFY(program->click("VersFichier"));
            QVERIFY(program->click("Imprimer"));
            if (!QPrinterInfo::availablePrinterNames().isEmpty())
                return;
            host().files << program->path("feuille.pdf");
            QVERIFY(program->click("VersImprimante"));
            QVERIFY(program->click("Imprimer"));
            QVERIFY(read("feuille.pdf").startsWith("%PDF"));
        });
        QCOMPARE(read("feuille.txt"),
            "\xEF\xBB\xBF"
            "FEUILLE : NOTES.MMO\\Été\\Lettre\r\n \r\nCONTENU : \r\nBonjour à {tous}\r\n");
    }

    void imports()
    {
        QVERIFY(write("essai.v2.txt", "1 Un\r\nTexte\r\n1.1 Deux\r\n"));
        QVERIFY(write("abime.rtf", "{\\rtf1\\ansi {\\b coup\xe9"));
        host().files << "" << program->path("abime.rtf") << program->path("absent.txt")
                     << program->path("essai.v2.txt");
        inWindow("MenuBaseImporter", "ImporterMemo", [&] {
            QVERIFY(program->click("Importer")); // and cancels
            QVERIFY(program->click("Importer"));
            QVERIFY(program->click("OptionTXT"));
            QVERIFY(program->click("Importer"));
            QCOMPARE(host().errors.size(), 2); // each told once, with the window still there
            QVERIFY(!memo());
            QVERIFY(program->click("Importer"));
        });
        QVERIFY(memo() && memo()->isModified() && !memo()->isSaved());
        QCOMPARE(memo()->path(), program->path("ESSAI.MMO"));
        QCOMPARE(memo()->count(), 4);
        QVERIFY(!program->find<QAction>("MenuBaseImporter")->isEnabled());

        // The first save asks where.
        host().files << program->path("ailleurs.MMO");
        QVERIFY(program->click("MenuBaseSauver"));
        QVERIFY(FileExists(program->path("ailleurs.MMO")));
        QVERIFY(!FileExists(program->path("ESSAI.MMO")));
    }
};

QTEST_MAIN(TestMemoExchange)
#include "tst_memoexchange.moc"
