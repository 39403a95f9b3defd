#include "common/core/markup/html.h"
#include "common/core/text.h"
#include "common/documents/glossary/glossaireexport.h"
#include "common/documents/glossary/glossaireimport.h"

#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QtTest>

class GlossaireExchange : public QObject
{
    Q_OBJECT

    // One term a line: subject, word and definition.
    static QStringList shown(const ImportedGlossaire &glossaire)
    {
        QStringList lines;
        for (const TermeGlossaire &terme : glossaire.termes)
            lines << terme.sujet + '|' + terme.mot + '|' + terme.definition.text();
        return lines;
    }

private slots:
    void emptyLines_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QStringList>("termes");

        const QStringList octetAndBit{ "Informatique|Octet|Huit bits.",
            "Informatique|Bit|Unité binaire de base." };
        QTest::newRow("as documented")
            << "\nInformatique\n\nOctet\nHuit bits.\n\nBit\nUnité binaire\nde base.\n\n"
            << octetAndBit;
        QTest::newRow("no empty line at either end")
            << "Informatique\n\nOctet\nHuit bits.\n \n  Bit  \n Unité binaire \nde base." << octetAndBit;
        QTest::newRow("without subject") << "Octet\nHuit bits.\n" << QStringList{ "Divers|Octet|Huit bits." };
        QTest::newRow("several subjects") << "A\n\nx\n1\n\n\nB\n\ny\n2\n" << QStringList{ "A|x|1", "B|y|2" };
        QTest::newRow("tabs") << "x\n\tun\tdeux\n\t\ttrois\n\n" << QStringList{ "Divers|x|un\tdeux \ttrois" };
        QTest::newRow("no definition") << "S\n\nx\n\t\n\ny" << QStringList{ "S|x|", "S|y|" };
        QTest::newRow("a line that only looks empty") << "\n\t\n\nx\n1\n" << QStringList{ "Divers|x|1" };
        QTest::newRow("empty") << "" << QStringList{};
    }
    void emptyLines()
    {
        QFETCH(QString, text);
        QFETCH(QStringList, termes);
        QCOMPARE(shown(parseTermeBlocks(text)), termes);
    }

    void subjectsWithoutTermes()
    {
        QCOMPARE(parseTermeBlocks("A\n\n\nB\n\nx\n1\n\nC\n\n").sujets, (QStringList{ "A", "B", "C" }));
    }

    void colons()
    {
        const QString text
            = "Avant\nOctet\u00A0: Huit bits.\nGroupe de bits.\n\na:b:c\nVide :\n: suite\nSeul:";
        QCOMPARE(shown(parseColonTermes(" S ", text)),
            (QStringList{ "S|Octet|Huit bits. Groupe de bits.", "S|a|b:c", "S|Vide|: suite", "S|Seul|" }));
        QVERIFY(!colonImportRefusal(" ").isEmpty());
        QVERIFY(colonImportRefusal("S").isEmpty());
    }

    // Whatever a definition holds, the text export brings it back with blanks for line ends.
    void textAndBack()
    {
        QRandomGenerator random(7);
        const QStringList pieces{ " ", " ", "\n", "\t", "mot", "un long mot", ":",
            "https://example.org/" + QString(90, 'x'), "É", "\n\n" };
        std::vector<ChosenSujet> sujets{ { "Éléments", {} }, { "Vide", {} }, { "Zoologie", {} } };
        for (int i = 0; i < 300; ++i) {
            QString definition;
            for (int length = random.bounded(40); length > 0; --length)
                definition += pieces[random.bounded(pieces.size())];
            sujets[i % 2 * 2].termes.push_back(
                { "Mot " + QString::number(i), definition, sujets[i % 2 * 2].sujet });
        }
        for (const bool oneSujet : { false, true }) {
            GlossaireExportOptions options{ FormatExport::Texte };
            options.oneSujet = oneSujet;
            const QString text = exportGlossaire(sujets, options, {}, "/x.txt").front().text;
            const ImportedGlossaire back = parseTermeBlocks(text);
            QStringList expected;
            for (const ChosenSujet &choisi : sujets)
                for (const TermeGlossaire &terme : choisi.termes)
                    expected << terme.sujet.toUpper() + '|' + terme.mot + '|'
                            + oneLine(terme.definition.text());
            const QStringList lines = shown(back);
            for (qsizetype i = 0; i < expected.size(); ++i)
                QCOMPARE(lines.value(i), expected[i]);
            QCOMPARE(lines.size(), expected.size());
            QCOMPARE(back.sujets, (QStringList{ "ÉLÉMENTS", "VIDE", "ZOOLOGIE" }));
        }
    }

    void refusedFiles()
    {
        QTemporaryDir folder;
        const QString path = folder.filePath("gloss.txt");
        const auto missing = ImporteGlossaireLignesBlanches(path);
        QVERIFY(!missing);
        QVERIFY(missing.reason().startsWith(
            "Erreur de lecture ou d'analyse du fichier, importation interrompue\n\n"));

        QFile file(path);
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(QByteArray("\x00\x01PNG", 5));
        file.close();
        QVERIFY(!ImporteGlossaireDeuxPoints("S", path));
    }
};

QTEST_GUILESS_MAIN(GlossaireExchange)
#include "tst_glossaireexchange.moc"
