#include "common/gui/application/waitwindow.h"

#include "ui_waitwindow.h"

#include <QApplication>
#include <QDeadlineTimer>
#include <QEventLoop>
#include <QScreen>
#include <QWindow>

WaitWindow::WaitWindow(QWidget *parent)
    : QWidget(parent ? parent->window() : nullptr,
        Qt::Tool | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowDoesNotAcceptFocus)
    , m_ui(std::make_unique<Ui::Lib_AttenteDlg>())
{
    m_ui->setupUi(this);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setAttribute(Qt::WA_QuitOnClose, false);
}

WaitWindow::~WaitWindow()
{
    // Some systems give it the focus all the same.
    const bool tookFocus = QApplication::activeWindow() == this;
    hide();
    if (tookFocus && parentWidget())
        parentWidget()->activateWindow();
}

void WaitWindow::say(const QString &text)
{
    m_ui->Label->setText(text);
    if (!isVisible()) {
        adjustSize();
        const QWidget *behind = parentWidget();
        const QRect area = behind ? behind->frameGeometry() : screen()->availableGeometry();
        move(area.center() - rect().center());
        show();
    }
    // A desktop maps a new window only after a moment: without this the work would start over an empty
    // frame. What the user types or clicks stays queued until the work is done.
    const QDeadlineTimer patience(50);
    do
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents, 10);
    while (!windowHandle()->isExposed() && !patience.hasExpired());
    repaint();
}
