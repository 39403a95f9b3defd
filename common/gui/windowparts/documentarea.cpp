#include "common/gui/windowparts/documentarea.h"

#include <QApplication>
#include <QInputMethod>
#include <QMdiArea>
#include <QMenu>
#include <QMouseEvent>
#include <QScrollBar>

namespace
{

class FocusFollower : public QObject
{
public:
    explicit FocusFollower(QMdiArea &area)
        : QObject(&area)
        , m_area(area)
    {
        qApp->installEventFilter(this);
        // Queued: an editor moves its caret first, then its text.
        connect(qApp, &QApplication::focusChanged, this, &FocusFollower::showFocus, Qt::QueuedConnection);
        connect(QGuiApplication::inputMethod(), &QInputMethod::cursorRectangleChanged, this,
            &FocusFollower::showFocus, Qt::QueuedConnection);
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::MouseButtonPress) {
            const QPoint place = static_cast<QMouseEvent *>(event)->globalPosition().toPoint();
            m_isPointing = m_area.isAncestorOf(QApplication::widgetAt(place));
        } else if (event->type() == QEvent::KeyPress || event->type() == QEvent::InputMethod) {
            m_isPointing = false;
        } else if (event->type() == QEvent::ApplicationDeactivate) {
            m_isPointing = true; // a click that leads back brings the focus before it arrives
        }
        return false;
    }

private:
    void showFocus() const
    {
        const QWidget *field = QApplication::focusWidget();
        if (!field || !m_area.isAncestorOf(field) || m_isPointing)
            return;
        const QRect place = field->inputMethodQuery(Qt::ImCursorRectangle).toRect();
        if (!place.intersects(field->rect())) // the wheel has scrolled the text away from the caret
            return;
        const int height
            = std::min(place.height(), 2 * field->fontMetrics().height()); // an empty list gives its own
        const int top = field->mapTo(&m_area, place.topLeft()).y() - m_area.viewport()->y();
        const int below = top + height - m_area.viewport()->height();
        QScrollBar *bar = m_area.verticalScrollBar();
        if (top < 0 || below > 0)
            bar->setValue(bar->value() + (top < 0 ? top : below));
    }

    QMdiArea &m_area;
    bool m_isPointing = false; // to something in the area, which must not move away
};

} // namespace

DocumentFrame::DocumentFrame(const QList<QKeySequence> &closingKeys)
{
    setFocusPolicy(Qt::ClickFocus); // at each activation Qt would repeat a Tab that once came here
    for (QAction *action : systemMenu()->actions())
        if (action->shortcuts() == QKeySequence::keyBindings(QKeySequence::Close))
            action->setShortcuts(closingKeys);
    connect(this, &QMdiSubWindow::windowStateChanged, this, &DocumentFrame::settleFocus);
}

// Qt's own part of the frame goes after this one, and still reports that it is no longer active.
DocumentFrame::~DocumentFrame()
{
    disconnect(this, &QMdiSubWindow::windowStateChanged, this, nullptr);
}

// Qt gives the keyboard back to the control in which a window was minimised, before anybody is told.
void DocumentFrame::changeEvent(QEvent *event)
{
    if (event->type() == QEvent::WindowStateChange && !isMinimized()
        && static_cast<QWindowStateChangeEvent *>(event)->oldState().testFlag(Qt::WindowMinimized))
        m_control = widget()->focusWidget();
    QMdiSubWindow::changeEvent(event);
}

void DocumentFrame::focusInEvent(QFocusEvent *event)
{
    if (!windowState().testFlag(Qt::WindowActive))
        m_control = widget()->focusWidget();
    QMdiSubWindow::focusInEvent(event);
}

// Qt keeps the control that a window was left in until the frame has had the focus. A click on the frame, or
// on a tab, would lead back there long after the user has gone on elsewhere. To the frame of a window that
// was minimised Qt leaves the focus.
void DocumentFrame::settleFocus()
{
    const QPointer<QWidget> kept = std::exchange(m_control, nullptr);
    const QWidget *focus = QApplication::focusWidget();
    // Nothing has it while a command activates this window, or while the main window comes back. But that one
    // still knows its control, which is about to get it.
    const bool isFocusHere = focus ? isAncestorOf(focus) : !window()->focusWidget();
    if (!windowState().testFlag(Qt::WindowActive) || !isFocusHere)
        return;
    if (QWidget *control = kept ? kept.data() : widget()->focusWidget(); control && control->isVisible()) {
        setFocus();
        control->setFocus();
    }
}

// Qt presses the title bar's button that the pointer last moved over. A frame that came up under a resting
// pointer has seen no move, and would ignore the click.
void DocumentFrame::mousePressEvent(QMouseEvent *event)
{
    QMouseEvent arrival(QEvent::MouseMove, event->position(), event->globalPosition(), Qt::NoButton,
        Qt::NoButton, event->modifiers());
    mouseMoveEvent(&arrival);
    QMdiSubWindow::mousePressEvent(event);
}

void scrollToStart(QMdiArea &area)
{
    for (QScrollBar *bar : { area.horizontalScrollBar(), area.verticalScrollBar() })
        bar->setValue(0);
}

void followFocus(QMdiArea &area)
{
    new FocusFollower(area);
}

void cascadeWindows(QMdiArea &area)
{
    scrollToStart(area);
    area.cascadeSubWindows();
    // Qt gives each window the size that it likes best, even beyond the area.
    for (QMdiSubWindow *frame : area.subWindowList()) {
        if (frame->isMinimized())
            continue;
        const QPoint corner = frame->pos();
        const QSize room = area.maximumViewportSize() - QSize(corner.x(), corner.y());
        frame->resize(frame->size().boundedTo(room).expandedTo(frame->minimumSizeHint()));
    }
}

void arrangeWindowIcons(QMdiArea &area)
{
    int left = 0;
    int bottom = area.viewport()->height();
    for (QMdiSubWindow *frame : area.subWindowList()) {
        if (!frame->isMinimized())
            continue;
        if (left > 0 && left + frame->width() > area.viewport()->width()) {
            left = 0;
            bottom -= frame->height();
        }
        frame->move(left, bottom - frame->height());
        left += frame->width();
    }
}
