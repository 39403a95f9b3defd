#include "tarnel/core/tree/treemodel.h"
#include "tests/support/fulldisk.h"
#include "tests/support/testbase.h"

#include <QAbstractItemModelTester>
#include <QRandomGenerator>
#include <QTest>

using namespace tarnel;

class TreeModelTest : public QObject
{
    Q_OBJECT

private slots:
    void rowsAreWrittenAsTheTableWantsThem()
    {
        TestBase base;
        TreeModel tree(base, base.document);
        const RecordId top = must(tree.add({ "A" }, Place::LastChild, noNode));
        const RecordId c = must(tree.add({ "c", NodeKind::Feuille, "{c}" }, Place::LastChild, top));
        const RecordId a = must(tree.add({ "a" }, Place::Before, c));
        must(tree.add({ QString(300, 'b'), NodeKind::Noeud }, Place::After, a));
        must(tree.storeUnit(top, "{A}"));
        must(tree.storeUnit(c, {}));
        QCOMPARE(
            base.shell("SELECT IdPere, PositionFils, TypeNiveau, length(Titre), substr(CheminNiveau, 1, 3),"
                       " length(CheminNiveau), IdentifiantStyle, Donnees FROM ListeNiveau ORDER BY 1, 2"),
            "0|1|Noeud|1|A|1|1|{A}\n"
            "1|1|Feuille vide|1|A\\a|3|1|\n"
            "1|2|Noeud vide|300|A\\b|255|1|\n"
            "1|3|Feuille vide|1|A\\c|3|1|");

        TreeModel other(base, base.addDocument("Autre"));
        QVERIFY(!other.loadUnit(top));
        QVERIFY(!other.storeUnit(top, "{x}"));
        QVERIFY(!other.rename(top, "x"));
    }

    void strayRowsDoNoHarm()
    {
        TestBase base;
        base.shell("INSERT INTO ListeNiveau (IdentifiantNiveau, IdentifiantDocument, IdPere, Titre, "
                   "TypeNiveau, Donnees)"
                   " VALUES (1, 1, 0, 'racine', 'Autre', '-1'), (2, 1, 99, 'orphelin', 'Noeud', NULL),"
                   " (3, 1, 4, 'cercle', 'Noeud', NULL), (4, 1, 3, 'cercle', 'Noeud', NULL),"
                   " (5, 2, 1, 'étranger', 'Noeud', NULL), (6, 1, 1, NULL, 'Feuille', '{\\rtf1 {coupé}')");
        TreeModel tree(base, base.document);
        must(tree.load());
        QVERIFY(tree.branch()
            == (std::vector<Niveau>{
                { 1, 0, 0, "racine", NodeKind::Noeud, false }, { 6, 1, 1, "", NodeKind::Feuille, true } }));
        QVERIFY(must(tree.loadUnit(1)).isEmpty());
        QVERIFY(!tree.loadUnit(6));
    }

    void aTreeTenThousandDeep()
    {
        TestBase base;
        std::vector<NewNiveau> chain;
        for (int depth = 0; depth < 10'000; ++depth)
            chain.push_back({ "n", NodeKind::Noeud, {}, depth });
        const auto ids = must(base.niveaux().addOutline(base.document, noNode, chain));
        TreeModel tree(base, base.document);
        must(tree.load());
        QCOMPARE(tree.node(must(tree.add({ "fond" }, Place::LastChild, ids.back()))).depth, 10'000);
        must(tree.removeBranch(ids.front()));
        QCOMPARE(must(base.statistics()).niveaux, 0);
    }

    // Whatever is done, and whether or not the disk takes it, the model shows what the base holds.
    void randomChanges()
    {
        TestBase base;
        TreeModel tree(base, base.document);
        const QAbstractItemModelTester tester(&tree);
        QRandomGenerator random(7);
        int failures = 0;
        for (int step = 0; step < 250; ++step) {
            const auto nodes = tree.branch();
            const RecordId node = nodes.empty() ? noNode : nodes[random.bounded(int(nodes.size()))].id;
            const QString title = QString::number(random.bounded(50));
            const std::vector<NewNiveau> outline
                = { { title }, { "a", NodeKind::Noeud, "{a}", 1 }, { "b", NodeKind::Noeud, {}, 5 }, { "c" } };
            const std::function<bool()> changes[] = {
                [&] { return bool(tree.addOutline(node, outline)); },
                [&] { return bool(tree.add({ title }, Place(random.bounded(3)), node)); },
                [&] { return base.niveaux().addOutline(base.document, node, outline) && tree.refresh(); },
                [&] { return base.niveaux().storeUnit(base.document, node, "{x}") && tree.refresh(); },
                [&] { return bool(tree.storeUnit(node, step % 2 ? "{y}" : "")); },
                [&] { return bool(tree.rename(node, title)); },
                [&] { return bool(tree.sortChildren(node)); },
                [&] { return bool(tree.verify()); },
                [&] { return bool(tree.removeBranch(node)); },
                [&] { return bool(tree.removeBranch(node)); },
            };
            const QPersistentModelIndex watched = tree.indexOf(nodes.empty() ? noNode : nodes.back().id);
            std::optional<FullDisk> full;
            if (step % 4 == 3)
                full.emplace(2000);
            const bool done = changes[nodes.empty() ? 0 : random.bounded(int(std::size(changes)))]();
            const bool wasFull = full.has_value();
            full.reset();
            QVERIFY(done || (wasFull && tree.branch() == nodes));
            failures += !done;
            QVERIFY(tree.branch() == must(base.niveaux().tree(base.document)));
            QVERIFY(nodes.empty() || watched == tree.indexOf(nodes.back().id));
        }
        QVERIFY(failures > 20);
    }
};

QTEST_MAIN(TreeModelTest)
#include "tst_treemodel.moc"
