// The memo window with sheets of a page each: half of them in one node, all nodes open.

#include "bench/velmo/desk.h"
#include "common/documents/memo/memofile.h"

#include <QAbstractButton>
#include <QAction>
#include <QLineEdit>
#include <QListWidget>
#include <QTreeView>

#define SIZES ->Arg(1000)->Arg(10000)->UseManualTime()->Unit(benchmark::kMillisecond)

namespace
{

QByteArray pages(int count)
{
    MemoContenu contenu{ {}, { { 1, { "racine" } }, { 2, { "Journal" } } } };
    const QString line = "Une ligne de notes, prise à la bibliothèque un soir d'été.\n";
    for (int i = 0; i < count; ++i) {
        if (i >= count / 2 && i % 20 == 0)
            contenu.branches.push_back({ 2, { QString("Noeud %1").arg(i) } });
        MemoItem sheet{ QString("Feuille %1").arg(i), true, { "été" }, "Anne Dupont" };
        sheet.texte = QString("Page %1\n").arg(i) + line.repeated(45);
        contenu.branches.push_back({ 3, sheet });
    }
    return writeMemo(contenu);
}

class MemoDesk : public Desk
{
public:
    explicit MemoDesk(const benchmark::State &state)
        : Desk(velmo::Kind::Memo, pages(int(state.range(0))))
        , m_count(int(state.range(0)))
    {
    }

    void press(const QString &button) { find<QAbstractButton>(button)->click(); }
    void openAll()
    {
        open();
        press("ToutDevelopper");
        QApplication::processEvents();
    }
    // Of the large node.
    void choose(int sheet)
    {
        auto *tree = find<QTreeView>("ArbreMemo");
        const QAbstractItemModel &model = *tree->model();
        const QModelIndex node = model.index(0, 0, model.index(0, 0));
        tree->setCurrentIndex(model.index(sheet % (m_count / 2), 0, node));
    }

private:
    int m_count;
};

void opening(benchmark::State &state)
{
    MemoDesk desk(state);
    measure(
        state, [&] { desk.open(); }, [&] { desk.close(); });
}
BENCHMARK(opening) SIZES;

void selecting(benchmark::State &state)
{
    MemoDesk desk(state);
    desk.openAll();
    int sheet = 0;
    measure(state, [&] { desk.choose(sheet += 397); });
}
BENCHMARK(selecting) SIZES;

void adding(benchmark::State &state)
{
    MemoDesk desk(state);
    desk.openAll();
    const auto typeName = [&] {
        desk.choose(200);
        desk.find<QLineEdit>("NomFeuille")->setText("Nouvelle");
        QApplication::processEvents();
    };
    typeName();
    measure(
        state, [&] { desk.press("Ajouter"); }, typeName);
}
BENCHMARK(adding) SIZES;

void moving(benchmark::State &state)
{
    MemoDesk desk(state);
    desk.openAll();
    desk.choose(200);
    measure(state, [&] { desk.press("DownMemo"); });
}
BENCHMARK(moving) SIZES;

void developing(benchmark::State &state)
{
    MemoDesk desk(state);
    desk.openAll();
    const auto collapse = [&] {
        auto *tree = desk.find<QTreeView>("ArbreMemo");
        const QSignalBlocker quiet(tree);
        tree->collapseAll();
        QApplication::processEvents();
    };
    collapse();
    measure(
        state, [&] { desk.press("ToutDevelopper"); }, collapse);
}
BENCHMARK(developing) SIZES;

void searching(benchmark::State &state)
{
    MemoDesk desk(state);
    desk.openAll();
    measure(state, [&] {
        desk.host().inputs = { "SOIR" }; // on every page
        desk.click("MenuMemoChercher");
    });
    if (desk.find<QListWidget>("ListeMemoTrouver")->count() != state.range(0))
        state.SkipWithError("not all pages were found");
}
BENCHMARK(searching) SIZES;

} // namespace

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
