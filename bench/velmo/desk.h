#pragma once

#include "bench/measure.h"
#include "tests/support/testhost.h"
#include "velmo/windows/mainform.h"

#include <QAction>
#include <QFile>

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
        options.confirmClosing = false;
        m_session.setOptions(options);
        m_window.resize(1600, 1000);
        m_window.show();
        QApplication::processEvents();
    }

    TestHost &host() { return m_host; } // with the answers to its questions
    velmo::Session &session() { return m_session; }
    void open() { m_session.open(m_kind, m_path); }
    void close() { m_session.close(m_kind); }

    template <class Control> Control *find(const QString &name)
    {
        return m_window.findChild<Control *>(name);
    }
    void click(const QString &action) { find<QAction>(action)->trigger(); }

    // "freeze_ms" is the longest time for which the window could not paint.
    void measureSave(benchmark::State &state)
    {
        open();
        QApplication::processEvents();
        measureWithFreeze(state, [&] { click("MenuBaseSauver"); });
    }

private:
    TestHost m_host;
    velmo::Kind m_kind;
    QString m_path;
    velmo::Session m_session;
    velmo::MainForm m_window;
};
