#include "common/core/files.h"
#include "tests/support/fulldisk.h"
#include "tests/tarnel/docwindow/text/unitwriter.h"

#include <QPrintDialog>
#include <QPrinter>

class TestUnitFiles : public QObject
{
    Q_OBJECT

private slots:
    void exportsLeaveTheUnitChanged()
    {
        UnitWriter writer(R"(\qc{\b \'e9t\'e9}\~{\pict\macpict 01}\par deux)");
        QTest::keyClicks(&writer.editor(), "x");
        const RichText unit = writer.unit();
        writer.host.files << writer.path("a.txt") << writer.path("a.rtf");
        QVERIFY(writer.click("MenuUniteTextExportTEXTE") && writer.click("MenuUniteTextExportRTF"));
        QCOMPARE(*readFile(writer.path("a.txt")), QByteArray("\xEF\xBB\xBFxété\u00A0\r\ndeux"));
        QCOMPARE(writer.host.fileQuestions.last().proposed, "Fichier.rtf");
        QVERIFY(writer.isModified());

        writer.selectNode(writer.other);
        writer.click("MenuUniteTextExportRTF");
        writer.click("MenuUniteTextuelleImprimer");
        QCOMPARE(writer.host.messages,
            QStringList({ "L'exportation est impossible, aucune donnée n'est accessible",
                "Impression impossible aucune donnée dans l'Unité Textuelle" }));

        writer.host.questions.clear();
        writer.host.files << writer.path("a.rtf");
        writer.click("MenuUniteTextImportRTF");
        QVERIFY(writer.host.questions.isEmpty() && writer.isModified());
        QCOMPARE(writer.unit(), unit);
    }

    void anExportReplacesNothingByHalves()
    {
        UnitWriter writer("un texte");
        QVERIFY(writeFile(writer.path("a.txt"), "ancien"));
        writer.host.files << writer.description << writer.path("a.txt");
        {
            const FullDisk full(3);
            writer.click("MenuUniteTextExportTEXTE");
        }
        QCOMPARE(writer.host.errors.size(), 1);
        QVERIFY(writer.host.errors[0].contains(writer.path("a.txt")));
        QCOMPARE(*readFile(writer.path("a.txt")), QByteArray("ancien"));
        QVERIFY(readFile(writer.description)->contains("[Base]"));
    }

    void imports_data()
    {
        QTest::addColumn<QString>("format");
        QTest::addColumn<QByteArray>("file"); // null for none
        QTest::addColumn<QString>("text"); // "ancien" when the file is refused

        QTest::newRow("text") << "TEXTE" << QByteArray("{\\rtf1 \xE9}\r\n\tb") << "{\\rtf1 é}\n\tb";
        QTest::newRow("control characters") << "TEXTE" << QByteArray("a\033b\fc") << "ab\nc";
        QTest::newRow("empty text") << "TEXTE" << QByteArray("") << "";
        QTest::newRow("no text") << "TEXTE" << QByteArray("a\0b", 3) << "ancien";
        QTest::newRow("missing") << "RTF" << QByteArray() << "ancien";
        QTest::newRow("RTF with a NUL behind it") << "RTF" << QByteArray("{\\rtf1 a}\0", 10) << "a";
        QTest::newRow("RTF without text") << "RTF" << QByteArray("{\\rtf1}") << "";
        QTest::newRow("cut short") << "RTF" << QByteArray("{\\rtf1 a") << "ancien";
        QTest::newRow("no RTF") << "RTF" << QByteArray("bonjour") << "ancien";
    }
    void imports()
    {
        QFETCH(QString, format);
        QFETCH(QByteArray, file);
        QFETCH(QString, text);
        UnitWriter writer("ancien");
        const QString path = writer.path("source");
        QVERIFY(file.isNull() || writeFile(path, file));
        writer.host.files << path;
        writer.host.answers << Answer::No << Answer::Yes;
        writer.click("MenuUniteTextImport" + format);
        QCOMPARE(writer.host.files.size(), 1);
        writer.click("MenuUniteTextImport" + format);

        const bool isRefused = text == "ancien";
        QCOMPARE(writer.isModified(), !isRefused);
        QCOMPARE(
            writer.host.messages.join('|').count("Importation du fichier <" + path + "> impossible.\n\n"),
            int(isRefused));
        writer.editor().undo();
        QCOMPARE(writer.unitText(), "ancien");
        writer.editor().redo();
        QCOMPARE(writer.unitText(), text);
        writer.selectNode(writer.other);
        QCOMPARE(writer.storedText(writer.node), text);
    }

    void printsTheSelectionOrAll()
    {
        UnitWriter writer(QByteArray("ligne\\par ").repeated(120));
        writer.select(0, 8);
        for (const auto range : { QPrinter::Selection, QPrinter::AllPages }) {
            writer.use("MenuUniteTextuelleImprimer", [&](QDialog &dialog) {
                QPrinter &printer = *qobject_cast<QPrintDialog *>(&dialog)->printer();
                QCOMPARE(printer.printRange(), QPrinter::Selection);
                QCOMPARE(printer.pageLayout().margins(QPageLayout::Point), QMarginsF(72, 72, 72, 72));
                printer.setOutputFileName(writer.path("pages.pdf"));
                printer.setPrintRange(range);
                dialog.done(QDialog::Accepted);
            });
            QCOMPARE(readFile(writer.path("pages.pdf"))->count("/Type /Page\n"),
                range == QPrinter::Selection ? 1 : 3);
        }
        QVERIFY(!writer.isModified());
    }

    // On paper and in files, and nowhere that comes back into the base.
    void theStyleOfReferencesGoesOutOnly()
    {
        UnitWriter writer("Voir [Son b]");
        tarnel::Options options = writer.session().options();
        options.styleReferences = options.referenceStyle.gras = true;
        writer.session().setOptions(options);
        writer.select(5, 12);
        QCOMPARE(writer.pressed(), "gauche");
        writer.editor().copy();
        QTest::keyClick(&writer.editor(), Qt::Key_End);
        writer.editor().paste();

        writer.host.files << writer.path("a.rtf") << writer.path("a.htm");
        writer.host.answers << Answer::No;
        QVERIFY(writer.click("MenuUniteTextExportRTF") && writer.click("MenuUniteTextExportHTML"));
        QVERIFY(readFile(writer.path("a.rtf"))->contains("\\b"));
        QVERIFY(readFile(writer.path("a.htm"))->contains("Voir <B>[Son b][Son b]</B>"));
        writer.select(5, 12);
        writer.use("MenuUniteTextuelleImprimer", [&](QDialog &dialog) {
            qobject_cast<QPrintDialog *>(&dialog)->printer()->setOutputFileName(writer.path("a.pdf"));
            dialog.done(QDialog::Accepted);
        });
        QVERIFY(readFile(writer.path("a.pdf"))->contains("Bold"));

        QVERIFY(writer.document().SaveTextUnit());
        const auto stored = writer.base().niveaux().unit(writer.document().id(), writer.node);
        QVERIFY(stored && stored->contains("[Son b][Son b]") && !stored->contains("\\b"));
    }
};

QTEST_MAIN(TestUnitFiles)
#include "tst_unitfiles.moc"
