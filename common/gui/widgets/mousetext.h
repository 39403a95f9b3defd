#pragma once

#include "common/gui/widgets/doubleclick.h"

#include <QDrag>
#include <QDragLeaveEvent>
#include <QMouseEvent>
#include <QScrollBar>
#include <QTextDocument>
#include <QTimer>

// A text control that one uses with the mouse as in a word processor. Qt selects the nearest word at a
// double-click beside the text, and the next letter would replace it. And Qt 6.4 misses the end of a drag
// that has left the text: its scroll timer goes on, and begins another one; and it cuts out what another
// program has taken.
template <class Text> class MouseText : public Text
{
public:
    using Text::Text;

protected:
    void mouseDoubleClickEvent(QMouseEvent *event) override
    {
        if (!isBesideText(*this, event->position().toPoint()))
            return Text::mouseDoubleClickEvent(event);
        QMouseEvent press(QEvent::MouseButtonPress, event->position(), event->scenePosition(),
            event->globalPosition(), event->button(), event->buttons(), event->modifiers(),
            event->pointingDevice());
        Text::mousePressEvent(&press);
    }

    void mouseMoveEvent(QMouseEvent *event) override
    {
        const QDrag *before = lastDrag();
        const int steps = this->document()->availableUndoSteps();
        const int top = this->verticalScrollBar()->value();
        Text::mouseMoveEvent(event); // returns after the drop
        const QDrag *drag = lastDrag();
        if (drag == before)
            return;
        // The timer may be what has sent this event. Then it starts anew afterwards.
        QTimer::singleShot(0, this, [this] {
            QDragLeaveEvent leave;
            Text::dragLeaveEvent(&leave); // stops it
        });
        if (!drag->target() && this->document()->availableUndoSteps() > steps) {
            this->undo();
            this->document()->clearUndoRedoStacks(QTextDocument::RedoStack);
            this->verticalScrollBar()->setValue(top);
        }
    }

private:
    // Qt keeps some long after their drop.
    const QDrag *lastDrag() const
    {
        const QList<QDrag *> drags = this->viewport()->template findChildren<QDrag *>();
        return drags.isEmpty() ? nullptr : drags.last();
    }
};
