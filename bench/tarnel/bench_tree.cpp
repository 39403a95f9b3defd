// A large tree through the real windows, from the click to the painted window: 100 children to a parent,
// units of 2 kB, every branch open.

#include "bench/measure.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

using namespace tarnel;

namespace
{

class LargeTree : public Composer
{
public:
    // Each root holds 10,000 nodes, itself included.
    explicit LargeTree(int nodes)
    {
        newBase();
        const QByteArray rtf
            = writeRtf(QTextDocument(QString("Une phrase de trente lettres. ").repeated(62)));
        std::vector<NewNiveau> outline;
        for (int i = 0; i < nodes; ++i) {
            const int depth = i % 10'000 == 0 ? 0 : i % 100 == 1 ? 1 : 2;
            outline.push_back({ "Node " + QString::number(i),
                depth == 2 ? NodeKind::Feuille : NodeKind::Noeud, rtf, depth });
        }
        top = must(document().tree().addOutline(noNode, outline));
        leaf = top + nodes / 2 + 50;
        selectNode(leaf);
    }

    void press(Qt::Key key) { QTest::keyClick(&window().treeView(), key, Qt::ControlModifier); }
    void paste()
    {
        host.choices = { 2 };
        press(Qt::Key_V);
    }
    void confirm(const QString &entry)
    {
        host.answers = { Answer::Yes };
        click(entry);
    }

    RecordId top = noNode, leaf = noNode;
};

void openDocument(benchmark::State &state)
{
    LargeTree program(int(state.range(0)));
    const auto close = [&] { program.click("MenuDocumentFermer"); };
    close();
    measure(
        state, [&] { program.workspace().OuvreFenetreDocument(1); }, close);
}

void storeAndChooseNode(benchmark::State &state)
{
    LargeTree program(int(state.range(0)));
    int turn = 0;
    measure(state, [&] {
        program.window().editor().insertPlainText("x");
        program.selectNode(++turn % 2 ? program.top : program.leaf);
    });
}

void addNode(benchmark::State &state)
{
    LargeTree program(int(state.range(0)));
    measure(state, [&] {
        program.host.inputs = { "Nouveau" };
        program.click("MenuArborescenceFeuilleInsert");
    });
}

void renameNode(benchmark::State &state)
{
    LargeTree program(int(state.range(0)));
    TreeModel &tree = program.document().tree();
    int turn = 0;
    measure(state, [&] { tree.setData(tree.indexOf(program.leaf), QString::number(++turn), Qt::EditRole); });
}

void deleteNode(benchmark::State &state)
{
    LargeTree program(int(state.range(0)));
    measure(state, [&] { program.confirm("MenuArborescenceSupprimer"); });
}

void cutNode(benchmark::State &state)
{
    LargeTree program(int(state.range(0)));
    measure(
        state, [&] { program.press(Qt::Key_X); }, [&] { program.press(Qt::Key_Z); });
}

void pasteNode(benchmark::State &state)
{
    LargeTree program(int(state.range(0)));
    program.press(Qt::Key_C);
    measure(state, [&] { program.paste(); });
}

void pasteBranch(benchmark::State &state)
{
    LargeTree program(int(state.range(0)));
    program.selectNode(program.top);
    program.click("MenuArborescenceCopierArbre");
    measure(
        state, [&] { program.click("MenuArborescenceCollerArbre"); },
        [&] { program.confirm("MenuArborescenceSupprimerArbre"); });
}

void deleteBranch(benchmark::State &state)
{
    LargeTree program(int(state.range(0)));
    program.selectNode(program.top);
    measure(state, [&] { program.confirm("MenuArborescenceSupprimerArbre"); });
}

void sizes(benchmark::internal::Benchmark *measurement)
{
    measurement->Arg(10'000)->Arg(100'000)->UseManualTime()->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK(openDocument)->Apply(sizes)->Iterations(3);
BENCHMARK(storeAndChooseNode)->Apply(sizes)->Iterations(10);
BENCHMARK(addNode)->Apply(sizes)->Iterations(10);
BENCHMARK(renameNode)->Apply(sizes)->Iterations(10);
BENCHMARK(deleteNode)->Apply(sizes)->Iterations(10);
BENCHMARK(cutNode)->Apply(sizes)->Iterations(10);
BENCHMARK(pasteNode)->Apply(sizes)->Iterations(10);
BENCHMARK(pasteBranch)->Apply(sizes)->Iterations(2);
BENCHMARK(deleteBranch)->Apply(sizes)->Iterations(1);

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
