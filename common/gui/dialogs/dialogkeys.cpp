#include "common/gui/dialogs/dialogkeys.h"

#include <QApplication>
#include <QCheckBox>
#include <QElapsedTimer>
#include <QGroupBox>
#include <QKeyEvent>
#include <QMessageBox>
#include <QPointer>
#include <QRadioButton>
#include <QWindow>

namespace
{

// A message box comes up while the user types or clicks, and nobody has read it yet. So no key that types a
// character answers it, although Qt takes a letter without Alt, and a click counts once there was time to
// look.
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
                m_focusMoved = false;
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
        case QEvent::KeyPress:
            return isBox(watched) && !answers(*static_cast<QKeyEvent *>(event));
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonDblClick:
            return isBox(watched) && m_inFront.elapsed() < 500;
        default:
            return false;
        }
    }

private:
    // The window of a box gets its input first. Once a button has it, the click has moved the focus.
    static bool isBox(const QObject *watched)
    {
        const auto *box = watched->isWindowType() ? QApplication::activeModalWidget() : nullptr;
        return qobject_cast<const QMessageBox *>(box) && box->windowHandle() == watched;
    }

    bool answers(const QKeyEvent &key)
    {
        switch (key.key()) {
        case Qt::Key_Tab:
        case Qt::Key_Backtab:
        case Qt::Key_Left:
        case Qt::Key_Right:
        case Qt::Key_Up:
        case Qt::Key_Down:
            m_focusMoved = true;
            return true;
        case Qt::Key_Space:
            return m_focusMoved;
        default:
            break;
        }
        const bool isCommand = key.modifiers() & (Qt::AltModifier | Qt::ControlModifier | Qt::MetaModifier);
        const bool typesCharacter = key.key() < Qt::Key_Escape && !isCommand;
        return !typesCharacter && !key.isAutoRepeat(); // of the key that brought the box up
    }

    QElapsedTimer m_inFront; // how long the box has been
    bool m_isPainted = false, m_focusMoved = false;
};

// On the desktops that use GTK Qt takes Enter as a press of whatever has the focus, and a group box takes it
// from the fields inside. In a dialog it belongs to the default button, as on the other desktops.
class EnterKey : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() != QEvent::KeyPress || !isEnter(*static_cast<QKeyEvent *>(event))
            || !isChoice(watched))
            return false;
        event->ignore(); // so that it goes on to the dialog
        return true;
    }

private:
    static bool isEnter(const QKeyEvent &key)
    {
        return key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
    }

    static bool isChoice(QObject *watched)
    {
        const bool isChoice = qobject_cast<QRadioButton *>(watched) || qobject_cast<QCheckBox *>(watched)
            || qobject_cast<QGroupBox *>(watched);
        return isChoice && qobject_cast<QDialog *>(static_cast<QWidget *>(watched)->window());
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
