#pragma once

#include "common/gui/application/frenchtexts.h"

#include <QApplication>
#include <functional>

// A program in French whatever the desktop speaks. A failure that nobody caught is told in one message box,
// and the program lives on.
class Application : public QApplication
{
public:
    Application(int &argc, char **argv);

    bool notify(QObject *receiver, QEvent *event) override;

    // Called when the user logs out of the desktop. It secures what is unsaved and returns whether the
    // session may end; false stops the logout. Without `mayAsk` the desktop allows no question.
    using SessionEndHandler = std::function<bool(bool mayAsk)>;
    void setSessionEndHandler(SessionEndHandler handler);
    // What the desktop is answered. Running work and an open dialog hold data that the handler cannot
    // reach: they stop the logout. Behind a dialog the handler still secures what it can, without asking.
    bool maySessionEnd(bool mayAsk);

    // Called once when the system tells the program to end (SIGTERM, SIGHUP, SIGINT: a shutdown, a closed
    // terminal) or the X session manager has gone, as soon as no work is running. It stores what it can and
    // shows nothing: nobody is there to answer. Then every open dialog ends as if cancelled, and exec()
    // returns without closing a window. It is also called when the display goes away, after which Qt ends the
    // process on the spot; work that is running then gets 20 seconds to end instead.
    void setTerminationHandler(std::function<void()> handler);

protected:
    bool event(QEvent *event) override;

private:
    static void watchMessage(QtMsgType type, const QMessageLogContext &context, const QString &text);
    void terminate();
    void runTerminationHandler();
    void report(const QString &reason, bool whilePainting);

    SessionEndHandler m_sessionEndHandler;
    std::function<void()> m_terminationHandler;
    QTranslator m_french;
    FrenchTexts m_frenchGaps;
    const QWidget *m_closing = nullptr; // the window that is handling its close event
    bool m_reporting = false;
    bool m_paintingReported = false;
};
