#include "common/documents/bibliography/referenceexport.h"
#include "common/documents/bibliography/referenceimport.h"

#include <QtTest>

class ReferenceImport : public QObject
{
    Q_OBJECT

private slots:
    // Authors, title, year and description, with ";" between them.
    void lines_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QStringList>("values"); // four a reference

        const auto row = [](const char *name, const QString &text, const QStringList &values) {
            QTest::newRow(name) << text << values;
        };
        row("bare", "Dupont;Titre;1998;note", { "Dupont", "Titre", "1998", "note" });
        row("the description keeps its separators", "a;b;1998; x;y ;;", { "a", "b", "1998", "x;y ;" });
        row("missing fields, blank lines", "\n  \na\n\nb;c\n", { "a", "", "", "", "b", "c", "", "" });
        row("blanks inside, tabs at the ends", "  a ; b ;1998;\t\n\t;x;;  ",
            { "a ", " b ", "1998", "\t", "\t", "x", "", "" });
        row("years", "a;b;s.d.\na;b;0\na;b;1999b\na;b;99999",
            { "a", "b", "s.d.", "", "a", "b", "", "", "a", "b", "1999b", "", "a", "b", "99999", "" });
        row("quoted", "\"a;\"\"1\"\"\";\"b\nc\";1998;\"d;\n\";\ne;f",
            { "a;\"1\"", "b\nc", "1998", "d;\n", "e", "f", "", "" });
        row("quotes within a value", "Dupont;Le \"mot\";1998;dit \"a\";\"b\"",
            { "Dupont", "Le \"mot\"", "1998", "dit \"a\";\"b\"" });
        row("quotes that enclose no value", "\"a\";\"b\" c;1998;\"note\" de lecture\nd;\"e",
            { "a", "b\" c", "1998", "\"note\" de lecture", "d", "e", "", "" });
    }
    void lines()
    {
        QFETCH(QString, text);
        QFETCH(QStringList, values);
        const SeparatedImport options{ .fields = { &ReferenceBiblio::auteurs, &ReferenceBiblio::titre,
                                           &ReferenceBiblio::annee, &ReferenceBiblio::description } };
        QStringList read;
        for (const ReferenceBiblio &reference : parseSeparatedReferences(text, options)) {
            read << reference.auteurs << reference.titre << reference.annee << reference.description;
            QCOMPARE(reference.theme, "DIVERS");
            QCOMPARE(reference.modele, modeleNonDefini);
        }
        QCOMPARE(read, values);
    }

    void exportedValuesReadBack_data()
    {
        QTest::addColumn<QString>("separator");
        for (const char *separator : { ";", "\t", "|", "a" })
            QTest::newRow(separator) << separator;
    }
    void exportedValuesReadBack()
    {
        QFETCH(QString, separator);
        const QStringList values{ "", "a;b", "\"cité\"", "c\"est", "\"", "\"\"", "une\nligne", ";", "x;",
            "|\t|", "fin\"", "-", "\n", "\";\"" };
        std::vector<ReferenceBiblio> references;
        for (const QString &one : values)
            for (const QString &other : values) {
                ReferenceBiblio reference;
                reference.auteurs = "n° " + QString::number(references.size()); // no line is blank
                reference.titre = one;
                reference.annee = "1998";
                reference.isbn = other;
                reference.description = one;
                references.push_back(reference);
            }
        const SeparatedImport options{ .separator = separator };
        const auto read = parseSeparatedReferences(
            ExporteReferencesSeparees(references, options.fields, separator), options);
        QCOMPARE(read.size(), references.size());
        for (size_t i = 0; i < read.size(); ++i) {
            QCOMPARE(read[i].auteurs, references[i].auteurs);
            QCOMPARE(read[i].titre, references[i].titre);
            QCOMPARE(read[i].annee, references[i].annee);
            QCOMPARE(read[i].isbn, references[i].isbn);
            QCOMPARE(read[i].description, references[i].description);
        }
    }

    // Whatever is cut off or changed, no line gives more than one reference.
    void damagedTexts()
    {
        const QString sound = "\"a;\"\"1\"\"\";\"b\nc\";1998;\"d;\n\";\n e;f \n";
        for (const bool takesRest : { true, false })
            for (qsizetype at = 0; at < sound.size(); ++at) {
                QStringList damaged{ sound.left(at) };
                for (const QChar character : QString("\";\n "))
                    damaged << QString(sound).replace(at, 1, character);
                for (const QString &text : damaged) {
                    const auto read = parseSeparatedReferences(text, { .descriptionTakesRest = takesRest });
                    QVERIFY2(qsizetype(read.size()) <= text.count('\n') + 1 && read.empty() == text.isEmpty(),
                        qPrintable(text));
                }
            }
    }

    void proposedPath()
    {
        QCOMPARE(importedBiblioPath("/Mes.Docs/refs.2.txt"), "/Mes.Docs/refs.BIB");
        const auto missing = ImporteReferencesSeparees("/nonexistent/refs.txt", {});
        QVERIFY(!missing);
        QVERIFY(missing.reason().startsWith(
            "Erreur de lecture du fichier </nonexistent/refs.txt>  importation impossible."));
    }
};

QTEST_GUILESS_MAIN(ReferenceImport)
#include "tst_referenceimport.moc"
