// The memo window with sheets of a page each: half of them in one node, all nodes open.

#include "bench/velmo/desk.h"
#include "common/documents/memo/memofile.h"

#include <QAbstractButton>
#include <QAction>
#include <QLineEdit>
#include <QListView>
#include <QTreeView>

#define SIZES ->Arg(1000)->Arg(10000)->UseManualTime()->Unit(benchmark::kMillisecond)

namespace
{

QByteArray pages(int count)
{
    MemoContent content{ {}, { { 1, { "racine" } }, { 2, { "Journal" } } } };
    const QString line = "Une ligne de notes, prise à la bibliothèque un soir d'été.\n";
    for (int i = 0; i < count; ++i) {
        if (i >= count / 2 && i % 20 == 0)
            content.branches.push_back({ 2, { QString("Noeud %1").arg(i) } });
        MemoItem sheet{ QString("Feuille %1").arg(i), true, { "été" }, "Anne Dupont" };
        sheet.texte = QString("Page %1\n").arg(i) + line.repeated(45);
        content.branches.push_back({ 3, sheet });
    }
    return writeMemo(content);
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
    if (desk.find<QListView>("ListeMemoTrouver")->model()->rowCount() != state.range(0))
        state.SkipWithError("not all pages were found");
}
BENCHMARK(searching) SIZES;

// Arguments: the hits, and the closed nodes that they lie under.
void searchingClosedNodes(benchmark::State &state)
{
    const int hits = int(state.range(0));
    MemoContent content{ {}, { { 1, { "racine" } } } };
    for (int i = 0; i < hits; ++i) {
        if (i % (hits / state.range(1)) == 0)
            content.branches.push_back({ 2, { QString("Noeud %1").arg(i) } });
        content.branches.push_back(
            { 3, { .nom = QString("Feuille %1").arg(i), .feuille = true, .texte = "Un soir d'été." } });
    }
    Desk desk(velmo::Kind::Memo, writeMemo(content));
    const auto reopen = [&] {
        desk.close();
        desk.open();
        desk.host().inputs = { "SOIR" };
        QApplication::processEvents();
    };
    reopen();
    desk.click("MenuMemoChercher");
    if (desk.find<QListView>("ListeMemoTrouver")->model()->rowCount() != hits)
        return state.SkipWithError("not all sheets were found");
    reopen();
    measure(
        state, [&] { desk.click("MenuMemoChercher"); }, reopen);
}
BENCHMARK(searchingClosedNodes)
    ->Args({ 10000, 10000 })
    ->Args({ 74000, 7400 })
    ->Iterations(3)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// Arguments: the references of the open bibliography, and its themes.
void openingTheSheetEditor(benchmark::State &state)
{
    Desk desk(velmo::Kind::Memo, pages(2));
    desk.session().create(velmo::Kind::Biblio, desk.host().folder.filePath("mesure.BIB"));
    std::vector<ReferenceBiblio> references;
    for (int i = 0; i < state.range(0); ++i)
        references.push_back({ .theme = QString("Thème %1").arg(i % state.range(1)),
            .reference = QString("[Auteur%1 98]").arg(i * 7919 % 100003),
            .titre = "Un titre" });
    desk.session().biblio()->replaceAll(std::move(references));
    desk.open();
    desk.find<QAbstractButton>("OptionFeuille")->click();
    QApplication::processEvents();
    for (auto _ : state) {
        QElapsedTimer timer;
        timer.start();
        QTimer::singleShot(0, [&] {
            QApplication::processEvents(); // paints it
            state.SetIterationTime(double(timer.nsecsElapsed()) / 1e9);
            QApplication::activeModalWidget()->close();
        });
        desk.find<QAbstractButton>("TexteFeuille")->click();
    }
}
BENCHMARK(openingTheSheetEditor)
    ->Args({ 20000, 1 })
    ->Args({ 100000, 10 })
    ->Args({ 100000, 1 })
    ->Iterations(3)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

void saving(benchmark::State &state)
{
    MemoDesk desk(state);
    desk.measureSave(state);
}
BENCHMARK(saving)->Arg(100000)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
