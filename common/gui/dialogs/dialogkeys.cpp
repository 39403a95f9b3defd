#include "common/gui/dialogs/dialogkeys.h"

#include <QApplication>
#include <QComboBox>
#include <QElapsedTimer>
#include <QGroupBox>
#include <QKeyEvent>
#include <QMessageBox>
#include <QPointer>
#include <QPushButton>
#include <QSet>
#include <QWindow>
#include <utility>

namespace
{

// A message box comes up while the user types or clicks, and nobody has read it yet. So no key that types a
// character answers it, although Qt takes a letter without Alt, and neither does a key that is held down. A
// click, or Tab and the arrows, which lead to another answer, count once there was time to look.
class AnswerGuard : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        switch (event->type()) {
        case QEvent::Show:
        case QEvent::Hide: // which leaves another box in front, maybe
            if (qobject_cast<QMessageBox *>(watched)) {
                m_focusMoved = m_focusStayed = false;
                m_inFront.start();
                m_isPainted = event->type() == QEvent::Hide;
            }
            return false;
        case QEvent::Paint:
            if (!m_isPainted && qobject_cast<QMessageBox *>(watched)) {
                m_inFront.start(); // a busy desktop shows the box later than Qt does
                m_isPainted = true;
            }
            return false;
        case QEvent::KeyRelease:
            if (watched->isWindowType()) {
                m_released = static_cast<QKeyEvent *>(event)->key();
                m_releaseTime = static_cast<QKeyEvent *>(event)->timestamp();
            }
            return false;
        case QEvent::ShortcutOverride: // comes before Alt and a letter; accepted, it is a key like any other
            if (!isInBox() || !isHeld(*static_cast<QKeyEvent *>(event)))
                return false;
            event->accept();
            return true;
        case QEvent::KeyPress:
            return isForBox(watched) && !answers(*static_cast<QKeyEvent *>(event));
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
            return isForBox(watched) && !wasSeen();
        default:
            return false;
        }
    }

private:
    static bool isInBox() { return qobject_cast<QMessageBox *>(QApplication::activeModalWidget()); }

    // The window of a box gets its input first. Once a button has it, the click has moved the focus.
    static bool isForBox(const QObject *watched)
    {
        return watched->isWindowType() && isInBox()
            && QApplication::activeModalWidget()->windowHandle() == watched;
    }

    bool wasSeen() const { return m_inFront.elapsed() >= 500; }

    // Qt does not recognise every repetition: its press comes together with the release before it.
    bool isHeld(const QKeyEvent &key) const
    {
        return key.isAutoRepeat() || (key.key() == m_released && key.timestamp() - m_releaseTime < 3);
    }

    bool answers(const QKeyEvent &key)
    {
        if (key.key() == Qt::Key_Space)
            return m_focusMoved;
        const bool isCommand = key.modifiers() & (Qt::AltModifier | Qt::ControlModifier | Qt::MetaModifier);
        if (key.key() < Qt::Key_Escape && !isCommand) { // types a character
            m_focusMoved = false;
            return false;
        }
        if (isHeld(key))
            return false;
        static const QSet<int> movingKeys{ Qt::Key_Tab, Qt::Key_Backtab, Qt::Key_Left, Qt::Key_Right,
            Qt::Key_Up, Qt::Key_Down };
        if (!movingKeys.contains(key.key()))
            return !std::exchange(m_focusStayed, false); // Enter was meant for the answer beside it
        m_focusMoved = m_focusMoved || wasSeen();
        m_focusStayed = !wasSeen();
        return wasSeen();
    }

    QElapsedTimer m_inFront; // how long the box has been
    bool m_isPainted = false, m_focusMoved = false;
    bool m_focusStayed = false; // although an arrow or Tab was pressed, too early
    int m_released = 0; // the last key
    quint64 m_releaseTime = 0;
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
    static bool isEnter(const QKeyEvent &key)
    {
        return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
    }

    // Its open list is a window of its own, which keeps the key.
    static bool isClosedList(const QComboBox *list) { return list && !list->isEditable(); }

    static bool isChoice(const QObject *watched)
    {
        const auto *button = qobject_cast<const QAbstractButton *>(watched);
        return (button && button->isCheckable()) || isClosedList(qobject_cast<const QComboBox *>(watched))
            || qobject_cast<const QGroupBox *>(watched);
    }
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
}
