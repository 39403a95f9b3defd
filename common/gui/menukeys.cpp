#include "common/gui/menukeys.h"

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
        if (event->type() != QEvent::ShortcutOverride || !watched->isWidgetType()
            || !m_window->isAncestorOf(static_cast<QWidget *>(watched)))
            return false;
        const QKeySequence pressed(static_cast<QKeyEvent *>(event)->keyCombination());
        const bool isReserved = std::ranges::any_of(m_actions, [&](const QAction *action) {
            return action && action->isEnabled() && action->shortcut() == pressed;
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
