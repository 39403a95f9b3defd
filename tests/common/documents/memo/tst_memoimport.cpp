#include "common/core/files.h"
#include "common/core/markup/html.h"
#include "common/core/textencoding.h"
#include "common/documents/memo/memoexport.h"
#include "common/documents/memo/memoimport.h"

#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QtTest>

class MemoImport : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;

    // One item a line, with its level; sheets show their text.
    static QStringList shown(const MemoContent &memo)
    {
        QStringList lines;
        for (const MemoBranche &branche : memo.branches)
            lines << QString::number(branche.niveau) + ' ' + branche.item.nom
                    + (branche.item.feuille ? '=' + branche.item.texte.text() : QString());
        return lines;
    }

    QString file(const QString &name, const QByteArray &bytes)
    {
        const QString path = m_folder.filePath(name);
        return writeFile(path, bytes) ? path : QString();
    }

private slots:
    void numberedText_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QStringList>("memo");

        QTest::newRow("nothing") << "\n \n" << QStringList{};
        QTest::newRow("without headings") << "  Un texte.\n\nx\n" << QStringList{ "2 essai=Un texte.\nx" };
        QTest::newRow("before the first heading")
            << "ok\n1 Un\nabc" << QStringList{ "2 essai=ok", "2 1 Un=abc" };
        QTest::newRow("text of a node becomes its first sheet")
            << "1 Introduction\ntexte\n1.1 Contexte\nsuite\n"
            << QStringList{ "2 1 Introduction", "3 1 Introduction=texte", "3 1.1 Contexte=suite" };
        QTest::newRow("numbers that begin alike")
            << "9 Neuf\na\n10 Dix\nb\n11.1 Onze\nc\n11.10 Douze\nd"
            << QStringList{ "2 9 Neuf=a", "2 10 Dix", "3 10 Dix=b", "3 11.1 Onze=c", "3 11.10 Douze=d" };
        QTest::newRow("levels left out") << "1.1.1 A\n1 B\n1.1.1 C\n1.1 D\n"
                                         << QStringList{ "2 1.1.1 A", "2 1 B", "3 1.1.1 C", "3 1.1 D" };
        QTest::newRow("equal names") << "1 A\nx\n1.1 B\n1.1 B\n1.1 B_2\n1.1 B\n1 A\ny"
                                     << QStringList{ "2 1 A", "3 1 A=x", "3 1.1 B", "3 1.1 B_2",
                                            "3 1.1 B_2_2", "3 1.1 B_3", "2 1 A_2=y" };
        QTest::newRow("forms of numbers") << "1. A\n1.2. B\nx.1.2 C\n1.2\tD\n"
                                          << QStringList{ "2 1. A", "3 1.2. B", "3 x.1.2 C", "3 1.2\tD" };
        QTest::newRow("not headings")
            << "1 A\n1.2\n0 b\n0.5 c\n-3 d\n12.03.1998 e\n32768 f\n1234567890123456789012 g\n.5 h\n... i"
            << QStringList{
                   "2 1 A=1.2\n0 b\n0.5 c\n-3 d\n12.03.1998 e\n32768 f\n1234567890123456789012 g\n.5 "
                   "h\n... i"
               };
        QTest::newRow("large, and still headings")
            << "32767 a\n1.99999999999 b\n13.13.1998 c"
            << QStringList{ "2 32767 a", "3 1.99999999999 b", "4 13.13.1998 c" };
    }
    void numberedText()
    {
        QFETCH(QString, text);
        QFETCH(QStringList, memo);
        const auto read = importMemoTXT(file("essai.txt", encodeText(text)));
        QVERIFY(read);
        QCOMPARE(shown(*read), QStringList("1 ESSAI.MMO") + memo);
    }

    void fromAWordProcessor()
    {
        const auto read = importMemoRTF(TEST_DATA "/exchange/writer.rtf");
        QVERIFY(read);
        QCOMPARE(shown(*read),
            (QStringList{ "1 WRITER.MMO", "2 writer=Avant-propos.", "2 L’été à Œuvre",
                "3 L’été à Œuvre=Un texte «\u00A0typé\u00A0» à 10\u00A0€.\n\nAprès une ligne vide.",
                "3 Liste et tableau=•\tun\n•\tdeux\na\tb\nc\td", "3 Sans texte", "2 Fin=Dernier mot." }));
    }

    void toWordAndBack()
    {
        MemoContent memo;
        const auto add = [&memo](int niveau, const QString &nom, const QString &texte = {}) {
            MemoItem item{ nom, !texte.isEmpty() };
            item.texte = texte;
            memo.branches.push_back({ niveau, item });
        };
        add(1, "NOTES.MMO");
        add(2, "Projet {a\\b}");
        add(3, "Projet {a\\b}", "C:\\temp\\notes {ici}\t«\u00A0œ\u00A0» λ 😀\n\n  retrait ' ` \" \\'e9\n");
        add(3, "Une feuille", "x");
        add(2, "Vide");
        add(2, "Fin", "Une ligne\nautre ligne");
        for (int niveau = 2; niveau < 9; ++niveau)
            add(niveau, "Niveau " + QString::number(niveau));
        add(9, "Fond", "texte");

        const QString path = m_folder.filePath("notes.rtf");
        QVERIFY(
            writeExport(exportMemo(memo, { FormatExport::Rtf, TypeRtf::Word }, {}, path), FormatExport::Rtf));
        const auto back = importMemoRTF(path);
        QVERIFY(back);
        QCOMPARE(shown(*back), shown(memo));
    }

    // The only accented letters make valid UTF-8 of the file's Windows-1252 bytes.
    void wordKeepsItsEncoding()
    {
        const QString path = m_folder.filePath("cafe.rtf");
        const MemoContent memo{ {}, { { 1, { "CAFE.MMO" } }, { 2, { "CAFÉ…" } } } };
        QVERIFY(
            writeExport(exportMemo(memo, { FormatExport::Rtf, TypeRtf::Word }, {}, path), FormatExport::Rtf));
        QVERIFY(readFile(path)->contains("CAF\xC9\x85"));
        const auto back = importMemoRTF(path);
        QVERIFY(back);
        QCOMPARE(shown(*back), shown(memo));
    }

    void unicodeText()
    {
        QStringEncoder encode(QStringEncoder::Utf16LE, QStringEncoder::Flag::WriteBom);
        const auto read = importMemoTXT(file("essai.txt", encode(QString("1 Été\r\nλ"))));
        QVERIFY(read);
        QCOMPARE(shown(*read), (QStringList{ "1 ESSAI.MMO", "2 1 Été=λ" }));
    }

    // A film picked by mistake. This one takes no space on the disk, and would not fit in memory.
    void otherFilesAreRefusedFromTheirStart()
    {
        QFile film(m_folder.filePath("film.txt"));
        QVERIFY(film.open(QIODevice::WriteOnly) && film.resize(qint64(1) << 40));
        QVERIFY(importMemoTXT(film.fileName()).reason().endsWith("Ce n'est pas un fichier texte."));
        QVERIFY(importMemoRTF(film.fileName()).reason().endsWith("n'est pas un document RTF."));
    }

    // Whatever a file holds, what comes out is a tree: no level left out, nothing below a sheet, no item
    // without a name.
    void damagedFiles()
    {
        QRandomGenerator random(11);
        const auto rtf = readFile(TEST_DATA "/exchange/writer.rtf");
        const QByteArray text = "Avant\n1 Un\ntexte\n1.2.3 Deux\n2. Trois\n12.03.1998 fin\n....1 \t\n";
        for (int i = 0; i < 600; ++i) {
            QByteArray bytes = i % 2 ? *rtf : text.repeated(3);
            for (int changes = random.bounded(1, 8); changes > 0; --changes)
                bytes[random.bounded(bytes.size())] = char(random.bounded(256));
            const MemoContent memo = memoOfOutline(
                i % 2 ? rtfOutline(bytes).entries : outlineOfNumberedText(decodeText(bytes)), "abime.txt");
            for (size_t row = 1; row < memo.branches.size(); ++row) {
                const MemoBranche &above = memo.branches[row - 1];
                const MemoBranche &branche = memo.branches[row];
                QVERIFY(branche.niveau >= 2 && branche.niveau <= above.niveau + !above.item.feuille);
                QVERIFY(!branche.item.nom.trimmed().isEmpty());
            }
        }
    }

    void hugeFile()
    {
        QString text;
        for (int depth = 1; depth < 1500; ++depth)
            text += QString("1.").repeated(depth) + " Plus bas\n";
        text += QString("9 Pareil\n").repeated(50'000) + QString(5'000'000, 'x');
        const auto memo = importMemoTXT(file("enorme.txt", text.toLatin1()));
        QVERIFY(memo);
        QCOMPARE(memo->branches.size(), size_t(1 + 1499 + 50'000));
        QCOMPARE(memo->branches.back().item.texte.text().size(), 5'000'000);
    }

    void refusedFiles_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::addColumn<QString>("message");

        QTest::newRow("missing") << QByteArray() << "Ouverture du fichier RTF <";
        QTest::newRow("no RTF") << QByteArray("Un texte") << "Erreur de traitement de l'importation : 1";
        QTest::newRow("cut short") << QByteArray("{\\rtf1\\ansi Un texte")
                                   << "Erreur de traitement de l'importation : 2";
        QTest::newRow("Macintosh") << QByteArray("{\\rtf1\\mac Un texte}")
                                   << "L'importation impossible à partir";
    }
    void refusedFiles()
    {
        QFETCH(QByteArray, bytes);
        QFETCH(QString, message);
        const QString path = bytes.isEmpty() ? m_folder.filePath("absent.rtf") : file("faux.rtf", bytes);
        const auto read = importMemoRTF(path);
        QVERIFY(!read);
        QVERIFY2(read.reason().startsWith(message), qPrintable(read.reason()));
    }
};

QTEST_GUILESS_MAIN(MemoImport)
#include "tst_memoimport.moc"
