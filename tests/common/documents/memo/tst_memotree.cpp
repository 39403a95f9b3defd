#include "common/documents/memo/memo.h"

#include <QtTest>
#include <random>

// Trees are written as outlines: "A[a1 a2] B[] c" is a node with two sheets, an empty node and a sheet below
// the root. A star stands before the item that is selected.
class Outline
{
public:
    static MemoNode *read(MemoDocument &memo, const QString &outline)
    {
        MemoContent content{ {}, { { 1, { "racine" } } } };
        int niveau = 2;
        size_t selected = 0;
        QString nom;
        for (const QChar c : outline + ' ') {
            if (c == '*') {
                selected = content.branches.size();
            } else if (c == '[' || c == ']' || c == ' ') {
                if (!nom.isEmpty())
                    content.branches.push_back({ niveau, { nom, c != '[' } });
                nom.clear();
                niveau += c == '[' ? 1 : c == ']' ? -1 : 0;
            } else {
                nom += c;
            }
        }
        memo.replaceAll(std::move(content));
        memo.setModified(false);
        MemoNode *node = memo.root();
        while (selected-- > 0)
            node = MemoDocument::next(node);
        return node;
    }

    static QString write(const MemoNode *parent, const MemoNode *selected)
    {
        QStringList items;
        for (const MemoNode *node = parent->child(0); node; node = node->siblingAfter())
            items << (node == selected ? "*" : "") + node->item().nom
                    + (node->item().feuille ? QString() : '[' + write(node, selected) + ']');
        return items.join(' ');
    }
};

// Follows a memo by its signals alone, as a tree view does.
class Follower
{
public:
    explicit Follower(MemoDocument &memo)
    {
        QObject::connect(&memo, &MemoDocument::aboutToInsert, [this](MemoNode *parent, int row) {
            m_parent = parent;
            m_row = row;
        });
        QObject::connect(&memo, &MemoDocument::inserted, [this](MemoNode *node) {
            m_children[m_parent].insert(m_row, node);
            m_children.remove(node); // a removed one may have stood at the same address
        });
        QObject::connect(&memo, &MemoDocument::aboutToRemove,
            [this](MemoNode *node) { m_children[node->parent()].removeOne(node); });
        QObject::connect(
            &memo, &MemoDocument::aboutToMove, [this](MemoNode *node, MemoNode *newParent, int newRow) {
                auto &from = m_children[node->parent()];
                const auto row = from.indexOf(node);
                const bool sameParent = node->parent() == newParent;
                // A view refuses a move that leaves the item where it is.
                QVERIFY(!sameParent || (newRow != row && newRow != row + 1));
                from.removeAt(row);
                m_children[newParent].insert(newRow - (sameParent && row < newRow), node);
            });
    }

    QList<const MemoNode *> childrenOf(const MemoNode *node) const { return m_children.value(node); }

private:
    QHash<const MemoNode *, QList<const MemoNode *>> m_children;
    const MemoNode *m_parent = nullptr;
    int m_row = 0;
};

class TestMemoTree : public QObject
{
    Q_OBJECT

private:
    // Everything that the document says of its items fits together.
    static void verify(const MemoDocument &memo)
    {
        QSet<QString> paths;
        int count = 0;
        const MemoNode *before = nullptr;
        for (const MemoNode *node = memo.root(); node; before = node, node = MemoDocument::next(node)) {
            ++count;
            QCOMPARE(MemoDocument::previous(node), before);
            paths << node->fullPath();
            QVERIFY(!node->item().feuille || node->childCount() == 0);
            QVERIFY(node->isRoot() || node->parent()->child(node->row()) == node);
        }
        QCOMPARE(count, memo.count());
        QCOMPARE(paths.size(), count); // the format names items by their path
    }

private slots:
    void moves_data()
    {
        QTest::addColumn<QString>("command");
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("after"); // nothing when the command does not apply
        const struct {
            const char *command, *before, *after;
        } rows[] = {
            { "up", "a *b", "b *a" }, // the selection stays at its place
            { "up", "A[] *b", "*b A[]" }, // and follows past a node
            { "up", "A[*a1 a2]", "*a1 A[a2]" },
            { "up", "A[a1] *B", "A[B] *a1" },
            { "up", "A[a1[]] *B", "A[*B] a1[]" },
            { "up", "*a b", "" },
            { "up", "a *B[b1]", "" },
            { "up", "X[b _b] A[a1] *b", "X[b _b] A[__b] *a1" },
            { "down", "*a b", "*b a" },
            { "down", "*a B[]", "*B[] a" },
            { "down", "*a B[b1]", "*B[a b1]" },
            { "down", "A[*a1] b", "A[*b] a1" },
            { "down", "A[*a1] B[]", "A[*B[] a1]" },
            { "down", "*x B[x]", "*B[_x x]" },
            { "down", "A[a *x] B[x]", "A[a] *B[_x x]" },
            { "down", "a *b", "" },
            { "down", "*A[a1] b", "" },
            { "raise", "A[a1 *a2] b", "A[a1] *a2 b" },
            { "raise", "A[*b] b", "A[] *_b b" },
            { "raise", "A[*a1 a2]", "" },
            { "raise", "A[] *b", "" },
            { "raise", "A[*B[b1]]", "" },
            { "lower", "A[] *b c", "A[*b] c" },
            { "lower", "A[] *B[b1[x] b2] c", "A[*B[b1[x] b2]] c" },
            { "lower", "A[] *B[B]", "A[*B[B]]" },
            { "lower", "A[] *b C[b]", "A[*_b] C[b]" },
            { "lower", "A[] *b", "" }, // the last of all
            { "lower", "a *b c", "" },
            { "lower", "A[a1] *b c", "" },
        };
        for (const auto &row : rows)
            QTest::addRow("%s %s", row.command, row.before) << row.command << row.before << row.after;
    }
    void moves()
    {
        QFETCH(QString, command);
        QFETCH(QString, before);
        QFETCH(QString, after);
        struct Command {
            bool (MemoDocument::*applies)(const MemoNode *) const;
            MemoNode *(MemoDocument::*run)(MemoNode *);
        };
        const QHash<QString, Command> commands{ { "up", { &MemoDocument::canMoveUp, &MemoDocument::moveUp } },
            { "down", { &MemoDocument::canMoveDown, &MemoDocument::moveDown } },
            { "raise", { &MemoDocument::canRaise, &MemoDocument::raise } },
            { "lower", { &MemoDocument::canLower, &MemoDocument::lower } } };
        const auto [applies, run] = commands[command];
        MemoDocument memo;
        MemoNode *const node = Outline::read(memo, before);
        QCOMPARE(Outline::write(memo.root(), node), before);
        QCOMPARE((memo.*applies)(node), !after.isEmpty());
        const MemoNode *const selected = (memo.*run)(node);
        QCOMPARE(Outline::write(memo.root(), selected), after.isEmpty() ? before : after);
        QCOMPARE(memo.isModified(), !after.isEmpty());
        verify(memo);
    }

    void additions_data()
    {
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("after");
        QTest::newRow("below the root") << "a"
                                        << "*n a";
        QTest::newRow("first below a node") << "*A[a1]"
                                            << "A[*n a1]";
        QTest::newRow("after a sheet") << "A[*a1 a2]"
                                       << "A[a1 *n a2]";
        QTest::newRow("a sheet stays in its node") << "A[*a1] b"
                                                   << "A[a1 *n] b";
        QTest::newRow("a node takes the level of what follows") << "A[*a1] b"
                                                                << "A[a1] *n[] b";
        QTest::newRow("after the last sheet") << "A[*a1]"
                                              << "A[a1 *n]";
        QTest::newRow("name taken at the depth") << "*A[] B[n n_]"
                                                 << "A[*n__] B[n n_]";
        QTest::newRow("name taken at another depth") << "*A[] n"
                                                     << "A[*n] n";
    }
    void additions()
    {
        QFETCH(QString, before);
        QFETCH(QString, after);
        MemoDocument memo;
        MemoNode *const node = Outline::read(memo, before);
        QVERIFY(!memo.add(node, { "  " }));
        QVERIFY(!memo.isModified());
        const MemoNode *const added = memo.add(node, { " n ", !after.contains("*n[") });
        QCOMPARE(Outline::write(memo.root(), added), after);
        QVERIFY(memo.isModified());
        verify(memo);
    }

    void aCutSheetIsSavedInItsPlace_data()
    {
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("meanwhile"); // what happens to the node that it stood in
        QTest::addColumn<QString>("saved");
        QTest::newRow("nothing") << "A[a1 *a2 a3]"
                                 << ""
                                 << "A[a1 a2 a3]";
        QTest::newRow("a deleted node") << "a B[C[*a]] c"
                                        << "remove"
                                        << "a a_ c";
        QTest::newRow("a sheet now") << "A[*a] b"
                                     << "convert"
                                     << "A a b";
        QTest::newRow("its name taken") << "A[*n] b"
                                        << "add"
                                        << "A[n_ n] b";
        QTest::newRow("an item more above it") << "A[a1 *a2 a3]"
                                               << "add"
                                               << "A[n a1 a2 a3]";
        QTest::newRow("an item less above it") << "A[a1 *a2 a3]"
                                               << "remove first"
                                               << "A[a2 a3]";
    }
    void aCutSheetIsSavedInItsPlace()
    {
        QFETCH(const QString, before);
        QFETCH(const QString, meanwhile);
        QFETCH(const QString, saved);
        MemoDocument memo;
        MemoNode *const sheet = Outline::read(memo, before);
        MemoNode *const parent = sheet->parent();
        memo.cut(sheet);
        if (meanwhile == "remove")
            memo.remove(parent->parent());
        else if (meanwhile == "convert")
            memo.convert(parent);
        else if (meanwhile == "remove first")
            memo.remove(parent->child(0));
        else if (meanwhile == "add")
            memo.add(parent, { "n", true });
        const QString shown = Outline::write(memo.root(), nullptr);

        const QTemporaryDir folder;
        QVERIFY(memo.saveAs(folder.filePath("A.MMO")));
        MemoDocument file;
        QVERIFY(file.load(memo.path()));
        QCOMPARE(Outline::write(file.root(), nullptr), saved);
        QCOMPARE(Outline::write(memo.root(), nullptr), shown);
        verify(memo);
    }

    void itemsKeepTheirData()
    {
        MemoDocument memo;
        MemoNode *const a = Outline::read(memo, "*A[x\\y z] b");
        MemoNode *const sheet = a->child(0);
        MemoItem item = sheet->item();
        item.auteur = " Anne ";
        item.texte = "  typed \n";
        item.motsCles = QStringList{ "un|deux", " " };
        QVERIFY(memo.replace(sheet, item));
        QCOMPARE(sheet->item().motsCles, QStringList({ "un", "deux" }));
        QVERIFY(memo.replace(a, { "A\\x" }));
        QVERIFY(!memo.replace(a, { " " }));
        QCOMPARE(a->item().nom, QString("A\\x"));
        item.nom = "z"; // its sibling's name
        QVERIFY(memo.replace(sheet, item));
        QCOMPARE(sheet->item().nom, QString("z_"));
        memo.convert(sheet);
        QVERIFY(memo.replace(sheet, { "node now" }));
        memo.convert(sheet);
        QVERIFY(sheet->item().feuille);
        QCOMPARE(sheet->item().auteur, QString("Anne"));
        QCOMPARE(sheet->item().texte.text(), QString("  typed \n"));
        QVERIFY(memo.replace(memo.root(), { "no", false, { "mot" } }));
        QCOMPARE(memo.root()->item().nom, QString("racine"));
        QCOMPARE(memo.root()->item().motsCles, QStringList("mot"));
        QVERIFY(!memo.canConvert(a));

        memo.remove(a);
        QCOMPARE(Outline::write(memo.root(), nullptr), QString("b"));
        // Nothing of a removed branch is left for a new item of the same name and place.
        const MemoNode *const node = memo.add(nullptr, { "A\\x" });
        const MemoNode *const again = memo.add(memo.root()->child(0), { "z", true });
        QCOMPARE(again->fullPath(), QString("racine\\A\\x\\z"));
        QVERIFY(again->item().texte.isEmpty() && node->childCount() == 1);
        memo.remove(memo.root());
        QCOMPARE(memo.count(), 4);
    }

    void staysSoundUnderManyChanges()
    {
        MemoDocument memo;
        memo.create("M.MMO");
        const Follower view(memo);
        std::mt19937 random(5);
        for (int round = 0; round < 20000; ++round) {
            MemoNode *node = memo.root();
            for (int steps = int(random() % 60); steps > 0 && MemoDocument::next(node); --steps)
                node = MemoDocument::next(node);
            const QString nom = QString::number(random() % 40);
            switch (random() % 9) {
            case 0:
                if (memo.count() > 50)
                    memo.remove(node);
                break;
            case 1:
                memo.moveUp(node);
                break;
            case 2:
                memo.moveDown(node);
                break;
            case 3:
                memo.raise(node);
                break;
            case 4:
                memo.lower(node);
                break;
            case 5:
                memo.convert(node);
                break;
            case 6:
                memo.replace(node, { nom });
                break;
            default:
                memo.add(node, { nom, random() % 2 == 0 });
            }
            if (round % 50 == 0) {
                verify(memo);
                for (const MemoNode *node = memo.root(); node; node = MemoDocument::next(node)) {
                    QList<const MemoNode *> children;
                    for (int row = 0; row < node->childCount(); ++row)
                        children << node->child(row);
                    QCOMPARE(view.childrenOf(node), children);
                }
            }
            if (QTest::currentTestFailed())
                return;
        }
    }
};

QTEST_GUILESS_MAIN(TestMemoTree)
#include "tst_memotree.moc"
