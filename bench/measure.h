#pragma once

#include "common/gui/application/application.h"

#include <QAbstractEventDispatcher>
#include <QElapsedTimer>
#include <QThread>
#include <QTimer>
#include <benchmark/benchmark.h>
#include <functional>

// The time from `act` to the painted window. `putBack` undoes it between two turns and is not measured.
template <class Act>
void measure(
    benchmark::State &state, Act act, const std::function<void()> &putBack = [] {})
{
    for (auto _ : state) {
        QElapsedTimer timer;
        timer.start();
        act();
        while (QThread::currentThread()->eventDispatcher()->processEvents(QEventLoop::AllEvents)) { }
        state.SetIterationTime(double(timer.nsecsElapsed()) / 1e9);
        putBack();
    }
}

// The longest time, in milliseconds, for which `act` keeps the event loop from running.
template <class Act> double longestFreeze(Act act)
{
    QElapsedTimer sinceTick;
    qint64 longest = 0;
    const auto tick = [&] { longest = std::max(longest, sinceTick.restart()); };
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, &timer, tick);
    timer.start(1);
    sinceTick.start();
    act();
    tick();
    return double(longest);
}

// As `measure`, and tells the longest time for which the window did not paint.
template <class Act>
void measureWithFreeze(
    benchmark::State &state, Act act, const std::function<void()> &putBack = [] {})
{
    double freeze = 0;
    measure(
        state, [&] { freeze = std::max(freeze, longestFreeze(act)); }, putBack);
    state.counters["freeze_ms"] = freeze;
}

// The main() of a measurement with windows.
inline int runWithWindows(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    Application application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    return 0;
}
