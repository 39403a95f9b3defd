#pragma once

#include "common/gui/widgets/doubleclick.h"

#include <QDrag>
#include <QDragLeaveEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QScrollBar>
#include <QTextCursor>
#include <QTextDocument>
#include <QTimer>
#include <optional>

// Whether the key writes something into a text.
inline bool isTyped(const QKeyEvent &key)
{
    const QString text = key.text();
    return !text.isEmpty() && !(key.modifiers() & Qt::ControlModifier)
        && (text.front().isPrint() || text.front() == '\t');
}

// A text control that one uses as in a word processor. In Qt's own, Undo takes back all that was typed since
// the last Enter. A click that slips selects a letter, and a double-click beside the text the nearest word,
// which the next letter would replace. And Qt 6.4 misses the end of a drag that has left the text: its scroll
// timer goes on, and begins another one; and it cuts out what another program has taken.
template <class Text> class TextControl : public Text
{
public:
    using Text::Text;

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        if (!this->isReadOnly() && isTyped(*event) && event->text() == " " && !isBehindBlank())
            beginWord();
        else
            Text::keyPressEvent(event);
    }

    void mousePressEvent(QMouseEvent *event) override
    {
        m_pressed = event->position();
        Text::mousePressEvent(event);
    }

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
        constexpr int slip = 5; // less than most letters are wide
        if (event->buttons() && m_pressed && (event->position() - *m_pressed).manhattanLength() < slip)
            return;
        m_pressed.reset();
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
    // Several blanks in a row are one step for Undo, also while the key is held down.
    bool isBehindBlank() const
    {
        return this->document()->characterAt(this->textCursor().position() - 1) == ' ';
    }

    // By a blank that is a new step for Undo, which the word behind it joins.
    void beginWord()
    {
        QTextCursor cursor = this->textCursor();
        cursor.beginEditBlock();
        cursor.insertText(" ");
        cursor.endEditBlock();
        this->setTextCursor(cursor);
    }

    // Qt keeps some long after their drop.
    const QDrag *lastDrag() const
    {
        const QList<QDrag *> drags = this->viewport()->template findChildren<QDrag *>();
        return drags.isEmpty() ? nullptr : drags.last();
    }

    std::optional<QPointF> m_pressed; // until the mouse has moved on from there
};
