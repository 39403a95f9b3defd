#pragma once

#include "common/gui/application.h"
#include "tests/support/testhost.h"
#include "velmo/windows/mainform.h"

#include <QAbstractEventDispatcher>
#include <QElapsedTimer>
#include <QThread>
#include <benchmark/benchmark.h>

// For measurements of what users feel, from the click to the painted window: the real program, large like
// on most desks, with one file to open.
class Desk
{
public:
    Desk(velmo::Kind kind, const QByteArray &content)
        : m_kind(kind)
        , m_path(m_host.folder.filePath("mesure" + velmo::textsOf(kind).extension))
        , m_session(m_host.settings())
        , m_window(m_session)
    {
        QFile file(m_path);
        if (file.open(QIODevice::WriteOnly))
            file.write(content);
        file.close();
        velmo::Options options = m_session.options();
        options.confirmerFermeture = false;
        m_session.setOptions(options);
        m_window.resize(1600, 1000);
        m_window.show();
        QApplication::processEvents();
    }

    TestHost &host() { return m_host; } // with the answers to its questions
    void open() { m_session.open(m_kind, m_path); }
    void close() { m_session.close(m_kind); }

    template <class Control> Control *find(const QString &name)
    {
        return m_window.findChild<Control *>(name);
    }
    void click(const QString &action) { find<QAction>(action)->trigger(); }

private:
    TestHost m_host;
    velmo::Kind m_kind;
    QString m_path;
    velmo::Session m_session;
    velmo::MainForm m_window;
};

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

inline int runWithWindows(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    Application application(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    return 0;
}
