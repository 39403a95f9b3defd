#pragma once

#include <QElapsedTimer>
#include <benchmark/benchmark.h>

// Runs both in turn; "ratio" is what the work costs of the plain handling of its bytes. What `prepare` does
// before each turn is not measured.
template <class Work, class Plain, class Prepare = void (*)()>
void compareWith(
    benchmark::State &state, Work work, Plain plain, Prepare prepare = [] {})
{
    qint64 worked = 0;
    qint64 plainly = 0;
    for (auto _ : state) {
        prepare();
        QElapsedTimer timer;
        timer.start();
        work();
        const qint64 time = timer.nsecsElapsed();
        state.SetIterationTime(double(time) / 1e9);
        worked += time;
        timer.start();
        plain();
        plainly += timer.nsecsElapsed();
    }
    state.counters["ratio"] = double(worked) / double(plainly);
    state.counters["us_per_record"]
        = double(worked) / 1000 / double(state.iterations()) / double(state.range(0));
}
