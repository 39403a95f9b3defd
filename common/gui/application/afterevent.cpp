#include "common/gui/application/afterevent.h"

#include "common/core/host.h"

#include <QApplication>
#include <QThread>
#include <QTimer>

void runAfterEvent(QObject *context, const std::function<void()> &command)
{
    const auto run = [context, command, dialog = QApplication::activeModalWidget()] {
        if (!isWorkRunning() && QApplication::activeModalWidget() == dialog)
            runAfterCommand(context, command);
    };
    QMetaObject::invokeMethod(context, run, Qt::QueuedConnection);
}

bool isCommandOnStack()
{
    return QThread::currentThread()->loopLevel() > 1 && !QApplication::activeModalWidget();
}

void runAfterCommand(QObject *context, const std::function<void()> &next)
{
    using namespace std::chrono_literals;
    if (!isCommandOnStack())
        return next();
    QTimer::singleShot(20ms, context, [context, next] {
        if (!QApplication::activeModalWidget())
            runAfterCommand(context, next);
    });
}
