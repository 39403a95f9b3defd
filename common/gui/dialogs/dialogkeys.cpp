#include "common/gui/dialogs/dialogkeys.h"

#include <QApplication>
#include <QComboBox>
#include <QElapsedTimer>
#include <QGroupBox>
#include <QKeyEvent>
#include <QMenu>
#include <QMessageBox>
#include <QPointer>
#include <QPushButton>
#include <QSet>
#include <QWindow>
#include <algorithm>
#include <optional>

namespace
{

bool isEnter(const QKeyEvent &key)
{
    return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
}

// A message box comes up while the user types or clicks, and nobody has read it yet. What was meant for
// something else answers nothing: a key that writes, one that is held down, and each that follows such a key
// within half a second. Tab, the arrows and clicks count once there was time to look.
class AnswerGuard : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        switch (event->type()) {
        case QEvent::Show:
            if (qobject_cast<QMessageBox *>(watched)) {
                // The second question in a row meets the same writer.
                m_isWriting = m_isWriting && m_inFront.isValid() && !wasSeen();
                m_inFront.invalidate();
                m_opener = m_pressed;
            }
            return false;
        case QEvent::Paint: // a busy desktop shows the box later than Qt does
            if (!m_inFront.isValid() && qobject_cast<QMessageBox *>(watched))
                m_inFront.start();
            return false;
        case QEvent::Hide: // which leaves another box in front, maybe
            if (qobject_cast<QMessageBox *>(watched)) {
                m_strayTime.reset();
                m_strayKey = 0;
                m_hasFocusStayed = false;
                m_inFront.start();
            }
            return false;
        case QEvent::KeyRelease:
            if (watched->isWindowType()) {
                m_released = static_cast<QKeyEvent *>(event)->key();
                m_releaseTime = static_cast<QKeyEvent *>(event)->timestamp();
            }
            return false;
        case QEvent::ShortcutOverride: // comes before Alt and a letter; accepted, it is a key like any other
            m_pressed = static_cast<QKeyEvent *>(event)->key();
            if (!frontBox() || !isStray(*static_cast<QKeyEvent *>(event)))
                return false;
            event->accept();
            return true;
        case QEvent::KeyPress:
            return isForBox(watched) && drops(*static_cast<QKeyEvent *>(event));
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
            return watched->isWindowType()
                && drops(*static_cast<QMouseEvent *>(event), *static_cast<QWindow *>(watched));
        default:
            return false;
        }
    }

private:
    static constexpr int timeToLook = 500; // ms

    static QMessageBox *frontBox() { return qobject_cast<QMessageBox *>(QApplication::activeModalWidget()); }

    // The window of a box gets its input first. Once a button has it, the click has moved the focus.
    static bool isForBox(const QObject *watched)
    {
        return watched->isWindowType() && frontBox() && frontBox()->windowHandle() == watched;
    }

    bool wasSeen() const { return m_inFront.isValid() && m_inFront.elapsed() >= timeToLook; }

    // Qt does not recognise every repetition: its press comes together with the release before it.
    bool isHeld(const QKeyEvent &key) const
    {
        return key.isAutoRepeat() || (key.key() == m_released && key.timestamp() - m_releaseTime < 3);
    }

    // Or changes a text in another way.
    static bool writes(const QKeyEvent &key)
    {
        if (key.matches(QKeySequence::Paste) || key.key() == Qt::Key_Backspace || key.key() == Qt::Key_Delete)
            return true;
        if (key.key() >= Qt::Key_Escape) // an accent for the next letter
            return key.key() >= Qt::Key_Dead_Grave && key.key() <= Qt::Key_Dead_Longsolidusoverlay;
        const bool isCommand = key.modifiers() & (Qt::AltModifier | Qt::ControlModifier | Qt::MetaModifier);
        return key.key() != Qt::Key_Space && !isCommand;
    }

    // "o" for "Oui", from someone who reads the question.
    static bool namesAnswer(const QKeyEvent &key)
    {
        const QKeySequence shortcut(Qt::ALT | Qt::Key(key.key()));
        return std::ranges::any_of(frontBox()->buttons(),
            [&](const QAbstractButton *button) { return button->shortcut() == shortcut; });
    }

    static bool movesFocus(const QKeyEvent &key)
    {
        static const QSet<int> keys{ Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Left, Qt::Key_Right, Qt::Key_Up,
            Qt::Key_Down };
        return keys.contains(key.key());
    }

    // What comes next was not meant for the box either.
    bool belongsElsewhere(const QKeyEvent &key) const
    {
        return isHeld(key) || writes(key) || (movesFocus(key) && !wasSeen());
    }

    bool isStray(const QKeyEvent &key) const
    {
        if (belongsElsewhere(key) || (m_strayTime && key.timestamp() - *m_strayTime < timeToLook))
            return true;
        if (key.key() == Qt::Key_Space) { // presses only an answer that was chosen with Tab
            const QPushButton *proposed = frontBox()->defaultButton();
            return !proposed || proposed->hasFocus();
        }
        return (movesFocus(key) && m_isWriting) || (isEnter(key) && m_hasFocusStayed);
    }

    bool drops(const QKeyEvent &key)
    {
        if (!isStray(key))
            return false;
        // The same key once or again is no text yet; "on" is a word.
        const bool isHarmless
            = (m_strayKey == 0 || m_strayKey == key.key()) && (key.key() == m_opener || namesAnswer(key));
        if (belongsElsewhere(key)) {
            m_strayTime = key.timestamp();
            const bool isText = !isHeld(key) && key.key() < Qt::Key_Escape;
            if (key.key() != m_opener || isText) // the "K" of Ctrl+K may begin a name
                m_strayKey = key.key();
        }
        if (!isHeld(key))
            m_hasFocusStayed = movesFocus(key);
        if (!writes(key))
            return true;
        m_isWriting = m_isWriting || !isHarmless;
        if (QPushButton *proposed = frontBox()->defaultButton()) // a box of Qt's own may have none
            proposed->setFocus();
        return true;
    }

    // The first click of a double-click may have closed its window: the second one was meant for that.
    bool drops(const QMouseEvent &click, const QWindow &window)
    {
        m_pressed = 0;
        m_isWriting = false;
        const bool isSecond
            = click.type() == QEvent::MouseButtonDblClick || click.flags() & Qt::MouseEventCreatedDoubleClick;
        if (!isSecond)
            m_clicked = isInside(window, click) ? &window : nullptr;
        if (isForBox(&window))
            return !wasSeen();
        return isSecond && m_clicked && m_clicked != &window && window.type() != Qt::Popup;
    }

    // Else it only closes a list, a menu or a tip.
    static bool isInside(const QWindow &window, const QMouseEvent &click)
    {
        return window.type() != Qt::ToolTip && QRect({}, window.size()).contains(click.position().toPoint());
    }

    QElapsedTimer m_inFront; // how long the box has been
    std::optional<quint64> m_strayTime; // of the last key in this box that belonged elsewhere
    int m_strayKey = 0; // which key that was; a mere repetition of the opener does not count
    int m_pressed = 0; // the key that went down last; none after a click
    int m_opener = 0; // the key that brought this box up
    bool m_isWriting = false; // in front of this box: then Tab leads to the next field, not to an answer
    bool m_hasFocusStayed = false; // although Tab or an arrow was pressed: Enter was meant for another answer
    int m_released = 0; // the key that went up last
    quint64 m_releaseTime = 0;
    const void *m_clicked = nullptr; // the window that got the first click, which may be gone
};

// What Enter does in a dialog depends on the desktop. On those that use GTK Qt takes it as a press of
// whatever has the focus, and a group box takes it from the fields inside; on the others it passes over some
// buttons that have the focus. Here it presses such a button on all of them, else the default button.
class EnterKey : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const auto *widget = event->type() == QEvent::KeyPress ? qobject_cast<QWidget *>(watched) : nullptr;
        if (!widget || !isEnter(*static_cast<QKeyEvent *>(event))
            || !qobject_cast<QDialog *>(widget->window()))
            return false;
        if (isChoice(watched)) {
            event->ignore(); // so that it goes on to the dialog
            return true;
        }
        auto *button = qobject_cast<QPushButton *>(watched);
        if (button)
            button->click();
        return button;
    }

private:
    static bool isChoice(const QObject *watched)
    {
        const auto *button = qobject_cast<const QAbstractButton *>(watched);
        const auto *list
            = qobject_cast<const QComboBox *>(watched); // open, it has a window that keeps the key
        return (button && button->isCheckable()) || (list && !list->isEditable())
            || qobject_cast<const QGroupBox *>(watched);
    }
};

// Qt knows Ctrl+Y for redoing on other systems only, and users know it from there.
class RedoKey : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() != QEvent::KeyPress || !watched->isWidgetType()
            || static_cast<QKeyEvent *>(event)->keyCombination() != (Qt::CTRL | Qt::Key_Y))
            return false;
        QKeyEvent redo(QEvent::KeyPress, Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier);
        QApplication::sendEvent(watched, &redo);
        return true;
    }
};

// The right button opens a menu when it goes down. As soon as the pointer has moved a little, Qt takes its
// release for a choice, and the next click of a trembling hand, too. Near the place of the press they are
// none.
class MenuGuard : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        switch (event->type()) {
        case QEvent::MouseButtonPress:
            if (!qobject_cast<QMenu *>(QApplication::activePopupWidget()))
                m_pressed = placeOf(event);
            return false;
        case QEvent::MouseButtonRelease:
            return qobject_cast<QMenu *>(watched)
                && static_cast<QMouseEvent *>(event)->button() == Qt::RightButton
                && (placeOf(event) - m_pressed).manhattanLength() < 2 * QApplication::startDragDistance();
        default:
            return false;
        }
    }

private:
    static QPoint placeOf(const QEvent *event)
    {
        return static_cast<const QMouseEvent *>(event)->globalPosition().toPoint();
    }

    QPoint m_pressed; // where a button went down last while no menu was open
};

} // namespace

void installDialogKeys()
{
    static QPointer<QObject> filters;
    if (filters)
        return;
    filters = new QObject(qApp);
    qApp->installEventFilter(new AnswerGuard(filters));
    qApp->installEventFilter(new EnterKey(filters));
    qApp->installEventFilter(new RedoKey(filters));
    qApp->installEventFilter(new MenuGuard(filters));
}
