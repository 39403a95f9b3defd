#include "common/gui/windowparts/menukeys.h"

#include <QAction>
#include <QApplication>
#include <QKeyEvent>
#include <QPointer>
#include <QWidget>
#include <algorithm>

namespace
{

// Ctrl and Alt together may be AltGr.
bool isCommandWithText(const QKeyEvent &key)
{
    const bool isKeypad = key.modifiers() & Qt::KeypadModifier;
    const Qt::KeyboardModifiers held = key.modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier);
    return (held == Qt::AltModifier || held == Qt::MetaModifier || (held == Qt::ControlModifier && isKeypad))
        && !key.text().isEmpty() && key.text().front().isPrint();
}

class MenuKeys : public QObject
{
public:
    MenuKeys(QWidget *window, const QList<QAction *> &actions)
        : QObject(window)
        , m_window(window)
        , m_actions(actions.begin(), actions.end())
    {
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const bool isPress = event->type() == QEvent::KeyPress; // no enabled action took the key
        if ((!isPress && event->type() != QEvent::ShortcutOverride) || !watched->isWidgetType())
            return false;
        const auto &key = *static_cast<QKeyEvent *>(event);
        const auto &widget = *static_cast<QWidget *>(watched);
        const bool isEditor = widget.testAttribute(Qt::WA_InputMethodEnabled);
        const bool isDropped = (isPress && isEditor && isCommandWithText(key))
            || (m_window->isAncestorOf(&widget) && isReserved(key, isPress));
        if (isDropped)
            event->ignore();
        return isDropped;
    }

private:
    bool isReserved(const QKeyEvent &key, bool isPress) const
    {
        const QKeySequence pressed(key.keyCombination());
        if (pressed.isEmpty()) // a composed letter has no key, like an action without a shortcut
            return false;
        return std::ranges::any_of(m_actions, [&](const QAction *action) {
            return action && action->isEnabled() != isPress && action->shortcut() == pressed;
        });
    }

    QWidget *m_window;
    QList<QPointer<QAction>> m_actions;
};

} // namespace

void reserveMenuKeys(QWidget *window, const QList<QAction *> &actions)
{
    qApp->installEventFilter(new MenuKeys(window, actions));
}
