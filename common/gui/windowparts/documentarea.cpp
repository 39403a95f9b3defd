#include "common/gui/windowparts/documentarea.h"

#include <QMdiArea>
#include <QMenu>
#include <QMouseEvent>
#include <QScrollBar>

DocumentFrame::DocumentFrame(const QList<QKeySequence> &closingKeys)
{
    for (QAction *action : systemMenu()->actions())
        if (action->shortcuts() == QKeySequence::keyBindings(QKeySequence::Close))
            action->setShortcuts(closingKeys);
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
