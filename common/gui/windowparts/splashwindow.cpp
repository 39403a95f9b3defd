#include "common/gui/windowparts/splashwindow.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QGuiApplication>
#include <QScreen>
#include <QThread>
#include <QWindow>

namespace
{

constexpr int longestWaitMs = 200; // on a desktop that does not show the window at all

} // namespace

SplashWindow::SplashWindow()
    : QFrame(nullptr, Qt::SplashScreen)
{
}

void SplashWindow::appear()
{
    adjustSize();
    move(QGuiApplication::primaryScreen()->availableGeometry().center() - rect().center());
    show();
    const QDeadlineTimer limit(longestWaitMs);
    while (!windowHandle()->isExposed() && !limit.hasExpired()) {
        QThread::msleep(1);
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
}

void SplashWindow::paintNow()
{
    raise();
    repaint();
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

bool SplashWindow::event(QEvent *event)
{
    if (event->type() == QEvent::WindowBlocked)
        hide();
    return QFrame::event(event);
}
