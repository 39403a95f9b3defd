#include "common/core/files.h"
#include "common/documents/memo/memo.h"
#include "common/documents/memo/memofile.h"

#include <QDir>
#include <QTemporaryDir>
#include <QtTest>
#include <random>

class TestMemoFile : public QObject
{
    Q_OBJECT

private:
    static QByteArray fixture(const QString &name) { return *readFile(QString(TEST_DATA "/memo/") + name); }

private slots:
    void rewritesFilesAsExpected_data()
    {
        QTest::addColumn<QString>("name");
        for (const QString &name : QDir(TEST_DATA "/memo/avant").entryList(QDir::Files))
            QTest::newRow(qPrintable(name)) << name;
    }
    void rewritesFilesAsExpected()
    {
        QFETCH(QString, name);
        MemoDocument memo;
        QVERIFY(memo.load(TEST_DATA "/memo/avant/" + name));
        QVERIFY(!memo.isModified());
        QTemporaryDir folder;
        const QString copy = folder.filePath(name);
        QVERIFY(memo.saveAs(copy));
        const QByteArray expected = fixture("apres/" + name);
        QCOMPARE(*readFile(copy), expected);
        // What was written reads as the same again.
        QVERIFY(memo.load(copy));
        QVERIFY(memo.save());
        QCOMPARE(*readFile(copy), expected);
    }

    void readsTextsOfSeveralLines()
    {
        const auto content = readMemo(fixture("avant/ANCIEN.MMO"));
        QVERIFY(content);
        QCOMPARE(content->links.glossaire, QString());
        QVERIFY(content->links.closeLinkedFiles);
        QCOMPARE(content->branches[1].item.motsCles, QStringList({ "poste", "lettres" }));
        const MemoItem &lettre = content->branches[2].item;
        QCOMPARE(lettre.reference, QString("[Dupont 98]\n  page 12\n[Durand 75]"));
        QCOMPARE(lettre.texte.text(),
            QString("\n  Cher ami,\nnom_branche Paris\nbranche\n\tbranche morte\nla_description de la "
                    "ville  \n"));
        QCOMPARE(content->branches[3].item.reference, QString("\n[Seul 01]"));
        QCOMPARE(content->branches[3].item.texte.text(), QString("-1"));
    }

    // Whatever can be typed comes back as it was, also what looks like the file's own lines.
    void keepsEveryText_data()
    {
        QTest::addColumn<QString>("texte");
        const QStringList texts{ "a", "\n", " \t ", "\n\na\n\n", "branche\ntype_branche 2\nl_index 0",
            "\t branche", "\t \t branche 2\n\tla_reference\n  nom_branche", "-1", "-50", "fin\u00A0!\tœ",
            "\u0081 → 😀", "dos\\barre" };
        for (int i = 0; i < texts.size(); ++i)
            QTest::addRow("%d", i) << texts[i];
    }
    void keepsEveryText()
    {
        QFETCH(QString, texte);
        const MemoContent before{ {},
            { { 1, { "racine" } }, { 2, { "f", true, {}, {}, {}, {}, {}, {}, texte } },
                { 2, { "g", true } } } };
        const auto after = readMemo(writeMemo(before));
        QVERIFY(after);
        QCOMPARE(after->branches.size(), size_t(3));
        QCOMPARE(after->branches[1].item.texte.text(), texte);
        QVERIFY(after->branches[2].item.texte.isEmpty());
    }

    void refusesWhatIsNoMemoAndKeepsTheOpenOne_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::newRow("empty") << QByteArray();
        QTest::newRow("another kind") << QByteArray("une_ref_bibliographie\r\nle_sujet x\r\n");
        QTest::newRow("items missing") << QByteArray("branche\r\ntype_branche 0\r\nl_index 0\r\nnom_branche "
                                                     "a\r\nbranche\r\ntype_branche 0\r\nl_index 7\r\n");
    }
    void refusesWhatIsNoMemoAndKeepsTheOpenOne()
    {
        QFETCH(QByteArray, bytes);
        QTemporaryDir folder;
        const QString path = folder.filePath("X.MMO");
        QVERIFY(writeFile(path, bytes));
        MemoDocument memo;
        QVERIFY(memo.load(TEST_DATA "/memo/avant/SIMPLE.MMO"));
        const MemoNode *root = memo.root();
        const Outcome outcome = memo.load(path);
        QVERIFY(!outcome && !outcome.reason().isEmpty());
        QCOMPARE(memo.root(), root);
        QCOMPARE(memo.count(), 4);
        QCOMPARE(memo.path(), QString(TEST_DATA "/memo/avant/SIMPLE.MMO"));
    }

    // A line that is damaged or missing costs no text.
    void aSheetIsKnownByWhatItBrings_data()
    {
        QTest::addColumn<QByteArray>("typeLine");
        QTest::newRow("missing") << QByteArray();
        QTest::newRow("unreadable") << QByteArray("type_branche ?\n");
        QTest::newRow("damaged") << QByteArray("t\xffpe_branche 2\n");
        QTest::newRow("of a node") << QByteArray("type_branche 0\n");
        QTest::newRow("repeated without its value") << QByteArray("type_branche 2\ntype_branche \n");
    }
    void aSheetIsKnownByWhatItBrings()
    {
        QFETCH(QByteArray, typeLine);
        const auto item = [](int index, int niveau, const QByteArray &type) {
            return "branche\n" + type + "l_index " + QByteArray::number(index) + "\nnom_branche n"
                + QByteArray::number(index) + "\nniveau_branche " + QByteArray::number(niveau)
                + "\nmots_cles \n";
        };
        const QByteArray text = "la_description\nTexte\n";
        const auto memo = readMemo(item(0, 1, "type_branche 0\n") + item(1, 2, "type_branche 0\n")
            + item(2, 3, typeLine) + text + item(3, 3, typeLine) + "l_auteur Dupont\nl_auteur \n"
            + item(4, 2, "type_branche 0\n"));
        QVERIFY(memo);
        QList<bool> sheets;
        for (const MemoBranche &branche : memo->branches)
            sheets << branche.item.feuille;
        QCOMPARE(sheets, QList<bool>({ false, false, true, true, false }));
        QCOMPARE(memo->branches[2].item.texte.text(), "Texte");
        QCOMPARE(memo->branches[3].item.auteur, "Dupont");
    }

    void aWrongNumberIsToldWithItsLine()
    {
        const auto memo = readMemo("branche\r\nl_index 0\r\n\r\nbranche\r\nl_index 7\r\nnom_branche b\r\n");
        QCOMPARE(memo.reason(),
            "Il manque des branches dans ce fichier : à la ligne 5, l_index vaut 7 au lieu de 1");
    }

    void refusesAFileThatIsNoTextFromItsStart()
    {
        QTemporaryDir folder;
        const QString path = folder.filePath("X.MMO");
        QVERIFY(writeFile(path, QByteArray(1 << 20, '\0') + "\nbranche\nnom_branche a\n"));
        QCOMPARE(readMemoFile(path).reason(), "Ce fichier n'est pas un fichier texte");

        const MemoItem pasted{ .nom = "f", .feuille = true, .texte = QString(QChar(0)) };
        QVERIFY(writeFile(path, writeMemo({ {}, { { 1, { "racine" } }, { 2, pasted } } })));
        QVERIFY(readMemoFile(path));
    }

    void savingUnderAnotherNameRenamesTheRoot()
    {
        QTemporaryDir folder;
        MemoDocument memo;
        memo.create(folder.filePath("NOUVEAU.MMO"));
        memo.add(nullptr, { "a", true });
        QVERIFY(!memo.saveAs(folder.filePath("absent/B.MMO")));
        QCOMPARE(memo.root()->item().nom, QString("NOUVEAU.MMO"));
        QVERIFY(memo.isModified());
        QVERIFY(memo.saveAs(folder.filePath("B.MMO")));
        QCOMPARE(memo.root()->child(0)->fullPath(), QString("B.MMO\\a"));
        QVERIFY(!memo.isModified());
        // A private document stays private.
        QVERIFY(QFile::setPermissions(memo.path(), QFile::ReadOwner | QFile::WriteOwner));
        QVERIFY(memo.saveAs(folder.filePath("C.MMO")));
        QVERIFY(!(QFile::permissions(memo.path()) & (QFile::ReadGroup | QFile::ReadOther)));
    }

    void textsMoveWhileTheMemoIsOpen()
    {
        QTemporaryDir folder;
        const QString copy = folder.filePath("ANCIEN.MMO");
        MemoDocument memo;
        QVERIFY(memo.load(TEST_DATA "/memo/avant/ANCIEN.MMO"));
        for (const auto mode : { TextStore::Mode::Memory, TextStore::Mode::File }) {
            TextStore::instance().setMode(mode);
            QVERIFY(memo.saveAs(copy));
            QCOMPARE(*readFile(copy), fixture("apres/ANCIEN.MMO"));
        }

        // Should the temporary file ever be lost, no save puts empty texts over the user's own.
        QVERIFY(memo.load(copy));
        int emptied = 0;
        for (const QFileInfo &open : QDir("/proc/self/fd").entryInfoList(QDir::Files | QDir::System))
            if (open.symLinkTarget().endsWith("(deleted)") && QFile::resize(open.filePath(), 0))
                ++emptied;
        QCOMPARE(emptied, 1);
        const Outcome outcome = memo.save();
        QCOMPARE(outcome.reason(), QString("Le fichier temporaire des textes est illisible"));
        QCOMPARE(*readFile(copy), fixture("apres/ANCIEN.MMO"));
    }

    // Damaged files give an error or a memo that can be saved and read again without any change.
    void survivesDamage_data()
    {
        QTest::addColumn<QString>("name");
        QTest::newRow("old, Windows-1252") << "avant/ANCIEN.MMO";
        QTest::newRow("UTF-8") << "avant/GREC.MMO";
    }
    void survivesDamage()
    {
        QFETCH(QString, name);
        const QByteArray whole = fixture(name);
        const auto check = [](const QByteArray &bytes) {
            auto content = readMemo(bytes);
            if (!content)
                return true;
            MemoDocument memo;
            memo.replaceAll(std::move(*content));
            const QByteArray written = writeMemo(memo.content());
            const auto again = readMemo(written);
            return again && writeMemo(*again) == written;
        };
        for (qsizetype length = 0; length <= whole.size(); ++length)
            QVERIFY2(check(whole.first(length)), qPrintable(QString("cut at %1").arg(length)));
        std::mt19937 random(3);
        for (int round = 0; round < 3000; ++round) {
            QByteArray bytes = whole;
            for (int changes = 1 + int(random() % 4); changes > 0; --changes)
                bytes[qsizetype(random() % size_t(bytes.size()))] = char(random());
            QVERIFY2(check(bytes), bytes.toPercentEncoding("\r\n ").constData());
        }
    }

    void readsAndDropsVeryDeepTrees()
    {
        QByteArray bytes;
        for (int i = 0; i < 20000; ++i)
            bytes += "branche\ntype_branche 0\nl_index " + QByteArray::number(i)
                + "\nnom_branche n\nniveau_branche " + QByteArray::number(i + 1) + "\n";
        MemoDocument memo;
        memo.replaceAll(*readMemo(bytes));
        QCOMPARE(memo.count(), 20000);
        memo.remove(memo.root()->child(0));
        QCOMPARE(memo.count(), 1);
    }
};

QTEST_GUILESS_MAIN(TestMemoFile)
#include "tst_memofile.moc"
