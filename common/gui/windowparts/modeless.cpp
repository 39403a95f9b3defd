#include "common/gui/windowparts/modeless.h"

#include <QApplication>
#include <QWidget>
#include <QWindow>

void showModeless(QWidget *window)
{
    window->setAttribute(Qt::WA_QuitOnClose, false);
    window->winId(); // creates the native window, so that it can get a transient parent
    const QWidget *modal = QApplication::activeModalWidget();
    window->windowHandle()->setTransientParent(modal ? modal->windowHandle() : nullptr);
    window->show();
    window->raise();
    window->activateWindow();
}
