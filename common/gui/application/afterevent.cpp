#include "common/gui/application/afterevent.h"

#include "common/core/host.h"

#include <QApplication>

void runAfterEvent(QObject *context, const std::function<void()> &command)
{
    const auto run = [command, dialog = QApplication::activeModalWidget()] {
        if (!isWorkRunning() && QApplication::activeModalWidget() == dialog)
            command();
    };
    QMetaObject::invokeMethod(context, run, Qt::QueuedConnection);
}
