// What opening, saving and changing memos of 1,000 to 100,000 items cost. Opening and saving are told as
// ratios to the bare handling of the same bytes; one change should cost the same at every size.

#include "bench/ratio.h"
#include "common/core/files.h"
#include "common/core/textencoding.h"
#include "common/documents/memo/memo.h"
#include "common/documents/memo/memofile.h"

#include <QTemporaryDir>
#include <chrono>
#include <random>

#define SIZES ->Arg(1000)->Arg(10000)->Arg(100000)->UseManualTime()

namespace
{

// Nodes of twenty sheets; an item takes some 300 characters in its file.
MemoContent someMemo(int count)
{
    MemoContent content{ {}, { { 1, { "racine" } } } };
    for (int i = 1; i < count; ++i) {
        const QString number = QString::number(i);
        if (i % 21 == 1) {
            content.branches.push_back({ 2, { "Noeud " + number, false, { "mot", "clé" } } });
            continue;
        }
        MemoItem item{ "Feuille " + number, true, { "été" }, "Anne Dupont", "[Dupont 98]" };
        item.texte = "La " + number
            + "e note, prise à la bibliothèque.\nElle tient sur deux lignes, "
              "guère plus, et finit ici.";
        content.branches.push_back({ 3, item });
    }
    return content;
}

QString memoFile(int count)
{
    static const QTemporaryDir folder;
    const QString path = folder.filePath(QString::number(count) + ".MMO");
    if (!FileExists(path) && !writeFile(path, writeMemo(someMemo(count))))
        qFatal("no space for the files to measure with");
    return path;
}

void load(MemoDocument &memo, const QString &path)
{
    if (!memo.load(path))
        qFatal("unreadable");
}

void reading(benchmark::State &state)
{
    const QString path = memoFile(int(state.range(0)));
    MemoContent content;
    compareWith(
        state, [&] { content = *readMemo(*readFile(path)); },
        [&] { benchmark::DoNotOptimize(decodeText(*readFile(path))); }, [&] { content = {}; });
}
BENCHMARK(reading) SIZES->Unit(benchmark::kMillisecond);

void opening(benchmark::State &state)
{
    const QString path = memoFile(int(state.range(0)));
    std::unique_ptr<MemoDocument> memo;
    compareWith(
        state, [&] { load(*memo, path); }, [&] { benchmark::DoNotOptimize(decodeText(*readFile(path))); },
        [&] { memo = std::make_unique<MemoDocument>(); });
}
BENCHMARK(opening) SIZES->Unit(benchmark::kMillisecond);

void saving(benchmark::State &state)
{
    const QString path = memoFile(int(state.range(0)));
    const QString text = decodeText(*readFile(path));
    MemoDocument memo;
    load(memo, path);
    compareWith(
        state, [&] { benchmark::DoNotOptimize(bool(memo.save())); },
        [&] { benchmark::DoNotOptimize(bool(writeFile(path, encodeText(text, TextKind::Keywords)))); });
}
BENCHMARK(saving) SIZES->Unit(benchmark::kMillisecond);

// One change among that many siblings, the hardest case. `prepare` gives the items of a round and `restore`
// takes the changes back, both while the clock stands.
template <class Prepare, class Change, class Restore>
void measureChanges(benchmark::State &state, Prepare prepare, Change change, Restore restore)
{
    MemoDocument memo;
    memo.create("M.MMO");
    for (int i = 0; i < state.range(0); ++i)
        memo.add(nullptr, { QString::number(i), true });
    std::mt19937 random(1);
    std::vector<MemoNode *> nodes(100);
    while (state.KeepRunningBatch(benchmark::IterationCount(nodes.size()))) {
        for (MemoNode *&node : nodes)
            node = prepare(memo, memo.root()->child(int(random() % unsigned(state.range(0) - 1))));
        const auto start = std::chrono::steady_clock::now();
        for (MemoNode *&node : nodes)
            node = change(memo, node);
        const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
        state.SetIterationTime(taken.count());
        for (MemoNode *node : nodes)
            restore(memo, node);
    }
}

MemoNode *addOne(MemoDocument &memo, MemoNode *node)
{
    static int number = 0;
    return memo.add(node, { "new " + QString::number(++number), true });
}
MemoNode *removeOne(MemoDocument &memo, MemoNode *node)
{
    memo.remove(node);
    return nullptr;
}
MemoNode *leave(MemoDocument &, MemoNode *node)
{
    return node;
}

void adding(benchmark::State &state)
{
    measureChanges(state, leave, addOne, removeOne);
}
BENCHMARK(adding) SIZES;

void moving(benchmark::State &state)
{
    measureChanges(
        state, leave, [](MemoDocument &memo, MemoNode *node) { return memo.moveDown(node); }, leave);
}
BENCHMARK(moving) SIZES;

void removing(benchmark::State &state)
{
    measureChanges(state, addOne, removeOne, leave);
}
BENCHMARK(removing) SIZES;

} // namespace

BENCHMARK_MAIN();
