#include "common/gui/help/helpline.h"

#include "common/gui/application/guihost.h"

#include <QBoxLayout>
#include <QEvent>
#include <QLabel>
#include <QStatusTipEvent>

namespace
{

bool helpLinesShown = true;
QList<QPointer<QLabel>> panels; // of the windows that are there

// A panel beside buttons keeps its space when it is hidden, so that they keep their places.
bool standsInRow(const QLabel *panel)
{
    for (const QHBoxLayout *row : panel->parentWidget()->findChildren<QHBoxLayout *>())
        if (row->indexOf(panel) >= 0)
            return true;
    return false;
}

// The mouse also leaves a window that is just being deleted. Its list of children has gaps then, which
// findChildren() does not bear.
const QWidget *childBelowMouse(const QWidget &widget)
{
    for (const QObject *child : widget.children())
        if (const auto *inner = qobject_cast<const QWidget *>(child);
            inner && inner->underMouse() && !inner->isHidden() && !inner->isWindow())
            return inner;
    return nullptr;
}

class HelpLine : public QObject
{
public:
    HelpLine(QWidget *window, QLabel *panel)
        : QObject(window)
        , m_window(window)
        , m_panel(panel)
    {
        window->installEventFilter(this);
        if (!panel)
            return;
        panel->setTextFormat(Qt::PlainText);
        panel->setWordWrap(true);
        QSizePolicy policy(QSizePolicy::Ignored, QSizePolicy::Fixed);
        policy.setRetainSizeWhenHidden(standsInRow(panel));
        panel->setSizePolicy(policy);
        panel->installEventFilter(this);
        panel->setVisible(helpLinesShown);
        panels.removeAll(nullptr);
        panels += panel;
    }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (watched != m_window) { // the panel
            if (event->type() == QEvent::Show || event->type() == QEvent::Resize)
                reserveHeight();
            return false;
        }
        if (event->type() != QEvent::StatusTip)
            return false;
        if (m_panel && !helpLinesShown) // what it shows then is no help line
            return true;
        QString text = static_cast<QStatusTipEvent *>(event)->tip();
        if (text.isEmpty())
            text = tipBelowMouse();
        if (!helpLinesShown)
            text.clear();
        if (m_panel)
            m_panel->setText(text);
        else
            GuiHost::current().showHelpLine(text);
        return true;
    }

private:
    // The mouse that leaves a control for the frame around it has been in that frame all the time: no event
    // brings the frame's line back.
    QString tipBelowMouse() const
    {
        QString tip;
        for (const QWidget *widget = m_window; widget; widget = childBelowMouse(*widget))
            if (!widget->statusTip().isEmpty())
                tip = widget->statusTip();
        return tip;
    }

    // The window must not jump while the mouse passes over it.
    void reserveHeight()
    {
        // A window that opens may pass through a size below its minimum. Room for the texts at that width
        // would make it as high as the screen.
        const QWidget *window = m_panel->window();
        if (m_panel->width() == m_widthSeen || window->width() < window->minimumWidth())
            return;
        m_widthSeen = m_panel->width();
        const QString shown = m_panel->text();
        m_panel->setMinimumHeight(0); // a label never asks for less than its minimum
        int height = 0;
        for (const QWidget *widget : m_window->findChildren<QWidget *>()) {
            if (widget->statusTip().isEmpty())
                continue;
            m_panel->setText(widget->statusTip());
            height = qMax(height, m_panel->heightForWidth(m_widthSeen));
        }
        m_panel->setText(shown);
        m_panel->setMinimumHeight(height);
    }

    QWidget *m_window;
    QPointer<QLabel> m_panel;
    int m_widthSeen = -1;
};

} // namespace

void showHelpLines(QWidget *window, QLabel *panel)
{
    new HelpLine(window, panel);
}

void setHelpLinesShown(bool shown)
{
    helpLinesShown = shown;
    for (QLabel *panel : panels)
        if (panel)
            panel->setVisible(shown);
}
