#pragma once

#include "tests/support/programdriver.h"
#include "velmo/core/session.h"
#include "velmo/windows/documentwindow.h"
#include "velmo/windows/mainform.h"

// The whole notebook, with its real main window.
class Program : public ProgramDriver
{
public:
    Program() { start(); }

    velmo::Session &session() { return *m_session; }
    velmo::MainForm &window() { return *m_window; }

    // Ends the program, which may ask, and starts it again with the settings that it left. False when it
    // stayed as it was.
    bool restart()
    {
        if (!m_session->quit())
            return false;
        start();
        m_session->openAtStart({});
        QApplication::processEvents();
        return true;
    }

private:
    void start()
    {
        m_window.reset();
        m_session = std::make_unique<velmo::Session>(host.settings());
        m_window = std::make_unique<velmo::MainForm>(*m_session);
        showMainWindow(*m_window);
    }

    std::unique_ptr<velmo::Session> m_session;
    std::unique_ptr<velmo::MainForm> m_window;
};
