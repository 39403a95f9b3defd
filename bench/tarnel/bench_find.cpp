// Finding and replacing through the real windows, and the facts of a large file.

#include "bench/measure.h"
#include "common/core/zfileinfo.h"
#include "tarnel/search/findcommands.h"
#include "tests/support/tarnelprogram.h"

#include <QTemporaryFile>

using namespace tarnel;

namespace
{

// Paragraphs of about 100 characters, each with one "chat" and two changes of format.
QByteArray formattedUnit(int paragraphs)
{
    QByteArray rtf = "{\\rtf1\\ansi{\\fonttbl{\\f0 Arial;}}\\f0\\fs20 ";
    for (int i = 0; i < paragraphs; ++i)
        rtf += "Le {\\b chat} de la voisine traverse le jardin en \\'e9t\\'e9, {\\i sans se presser}, vers "
               "le banc n\\'b0 "
            + QByteArray::number(i) + " du fond.\\par\n";
    QTextDocument unit;
    std::ignore = loadRtf(rtf + '}', unit);
    return writeRtf(unit);
}

void fill(Composer &program, int units, const QByteArray &rtf)
{
    program.newBase();
    std::vector<NewNiveau> outline;
    for (int i = 0; i < units; ++i)
        outline.push_back({ .titre = QString::number(i), .rtf = rtf, .depth = i % 100 ? 1 : 0 });
    program.selectNode(*program.document().tree().addOutline(noNode, outline));
}

void searchFindsNothing(benchmark::State &state)
{
    Composer program;
    const QByteArray rtf = formattedUnit(12);
    fill(program, int(state.range(0)), rtf);
    const SearchOrder order{ { "introuvable" }, SearchScope::Document };
    measureWithFreeze(state, [&] { bFindString(program.workspace(), order); });
    state.counters["unit_bytes"] = double(rtf.size());
}

void replaceInOneUnit(benchmark::State &state)
{
    Composer program;
    const QByteArray rtf = formattedUnit(10'000);
    fill(program, 1, rtf);
    const SearchOrder order{ { "chat" }, SearchScope::Unit, "chien" };
    measure(
        state, [&] { replaceEverywhere(program.workspace(), order); },
        [&] { program.document().LoadTextUnit(); });
    state.counters["unit_bytes"] = double(rtf.size());
}

void replaceThroughTheBase(benchmark::State &state)
{
    Composer program;
    fill(program, int(state.range(0)), formattedUnit(12));
    const SearchOrder order{ { "chat" }, SearchScope::Base, "Chat" };
    measure(state, [&] { replaceEverywhere(program.workspace(), order); });
}

void factsOfAFilm(benchmark::State &state)
{
    QTemporaryFile film;
    if (!film.open() || !film.resize(8LL << 30))
        state.SkipWithError("No space for the file");
    for (auto _ : state)
        benchmark::DoNotOptimize(zFileInfo(film.fileName()));
}

} // namespace

BENCHMARK(searchFindsNothing)
    ->Arg(1'000)
    ->Arg(10'000)
    ->Iterations(3)
    ->UseManualTime()
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(replaceInOneUnit)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(replaceThroughTheBase)
    ->Arg(10'000)
    ->Iterations(1)
    ->UseManualTime()
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(factsOfAFilm)->Unit(benchmark::kMicrosecond);

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
