#include "common/gui/windowparts/menukeys.h"

#include <QAction>
#include <QApplication>
#include <QKeyEvent>
#include <QPointer>
#include <QWidget>
#include <algorithm>

namespace
{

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
        if ((!isPress && event->type() != QEvent::ShortcutOverride) || !watched->isWidgetType()
            || !m_window->isAncestorOf(static_cast<QWidget *>(watched)))
            return false;
        const QKeySequence pressed(static_cast<QKeyEvent *>(event)->keyCombination());
        if (pressed.isEmpty()) // a composed letter has no key, like an action without a shortcut
            return false;
        const bool isReserved = std::ranges::any_of(m_actions, [&](const QAction *action) {
            return action && action->isEnabled() != isPress && action->shortcut() == pressed;
        });
        if (isReserved)
            event->ignore();
        return isReserved;
    }

private:
    QWidget *m_window;
    QList<QPointer<QAction>> m_actions;
};

} // namespace

void reserveMenuKeys(QWidget *window, const QList<QAction *> &actions)
{
    qApp->installEventFilter(new MenuKeys(window, actions));
}
