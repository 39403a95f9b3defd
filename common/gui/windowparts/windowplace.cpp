#include "common/gui/windowparts/windowplace.h"

#include "common/core/host.h"
#include "common/core/settings.h"

#include <QApplication>
#include <QDialog>
#include <QResizeEvent>
#include <QScreen>
#include <QWidget>

namespace
{

constexpr int twipsPerScreenPixel = 15;
constexpr QMargins frameRoom(8, 40, 8, 8); // the real frame is known only once the window shows
enum StoredState { Normal, Minimised, Maximised };

void fitSize(QWidget &window)
{
    const QSize size = window.size().boundedTo(window.screen()->availableSize().shrunkBy(frameRoom));
    if (size != window.size())
        window.resize(size);
}

// Not before it shows, nor while the desktop has yet to maximise the main window around it.
bool knowsItsSize(const QWidget &area)
{
    const QWidget *main = area.window();
    return area.isVisible() && !(main->isMaximized() && main->size() == main->normalGeometry().size());
}

QRect reachable(const QWidget &window, const QRect &place)
{
    if (!window.isWindow()) {
        const QWidget *area = window.parentWidget();
        return knowsItsSize(*area) ? moveInside(place, area->rect())
                                   : place.translated(-qMin(place.left(), 0), -qMin(place.top(), 0));
    }
    const QScreen *screen = QGuiApplication::screenAt(place.center());
    const QRect room = (screen ? screen : QGuiApplication::primaryScreen())->availableGeometry();
    // A frame that is smaller than it might be lets a window stand where it stood. At the very top there is
    // no room for any title.
    return place.top() > room.top() && room.contains(place)
        ? place
        : moveInside(place, room.marginsRemoved(frameRoom));
}

// The user may still make a window as large as they like, and move it anywhere.
class ScreenGuard : public QObject
{
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const bool shows = event->type() == QEvent::Show;
        if ((!shows && event->type() != QEvent::Resize) || event->spontaneous() || !watched->isWidgetType())
            return false;
        auto &window = *static_cast<QWidget *>(watched);
        if (!hasAPlaceOfItsOwn(window))
            return false;
        if (shows) {
            fitSize(window);
            if (qobject_cast<QDialog *>(watched) && !window.testAttribute(Qt::WA_Moved))
                placeHighDialog(window);
        } else if (grows(*static_cast<QResizeEvent *>(event))) {
            moveOntoScreen(window);
        }
        return false;
    }

private:
    static bool hasAPlaceOfItsOwn(const QWidget &window)
    {
        return (window.windowType() == Qt::Window || window.windowType() == Qt::Dialog) && window.isVisible()
            && !(window.windowState() & (Qt::WindowMaximized | Qt::WindowFullScreen | Qt::WindowMinimized));
    }
    static bool grows(const QResizeEvent &change)
    {
        return change.size().expandedTo(change.oldSize()) != change.oldSize();
    }
    // Qt centres dialogs. It does not know the frame yet: the title of a high one would be above the screen.
    static void placeHighDialog(QWidget &dialog)
    {
        const QRect screen = dialog.screen()->availableGeometry();
        QRect place = dialog.rect();
        place.moveCenter(screen.marginsRemoved(frameRoom).center());
        if (place.height() > screen.height() - 2 * frameRoom.top())
            dialog.move(place.topLeft());
    }
    static void moveOntoScreen(QWidget &window)
    {
        const QPoint place
            = moveInside(window.frameGeometry(), window.screen()->availableGeometry()).topLeft();
        if (place != window.pos())
            window.move(place);
    }
};

} // namespace

QRect moveInside(QRect place, const QRect &area)
{
    place.setSize(place.size().boundedTo(area.size()));
    place.moveLeft(qBound(area.left(), place.left(), area.right() + 1 - place.width()));
    place.moveTop(qBound(area.top(), place.top(), area.bottom() + 1 - place.height()));
    return place;
}

void keepWindowsOnScreen()
{
    qApp->installEventFilter(new ScreenGuard(qApp));
}

WindowPlace::WindowPlace(QWidget *window, const QString &section)
    : QObject(window)
    , m_window(window)
    , m_section(section)
{
    window->installEventFilter(this);
}

void WindowPlace::fitScreen()
{
    fitSize(*m_window);
}

void WindowPlace::restore()
{
    const IniFile &settings = Host::current().settings();
    const QRect now = normalPlace();
    const auto stored = [&](const char *key, int pixels) {
        return settings.iGetIniInt(m_section, key, pixels * twipsPerScreenPixel) / twipsPerScreenPixel;
    };
    QRect place(stored("left", now.left()), stored("top", now.top()), stored("width", now.width()),
        stored("height", now.height()));
    if (place.isValid())
        place.setSize(place.size().expandedTo(m_window->minimumSizeHint()));
    if (place != now && place.isValid())
        m_window->setGeometry(reachable(*m_window, place));
    m_normal = m_window->geometry();
    if (!m_window->isWindow() || storedState() != Minimised)
        restoreState();
}

void WindowPlace::restoreState()
{
    const int state = storedState();
    if (state == Maximised)
        m_window->setWindowState(Qt::WindowMaximized);
    else if (state == Minimised)
        m_window->setWindowState(Qt::WindowMinimized);
}

int WindowPlace::storedState() const
{
    return Host::current().settings().iGetIniInt(m_section, "windowstate", Normal);
}

void WindowPlace::save() const
{
    IniFile &settings = Host::current().settings();
    const QRect place = normalPlace();
    settings.PutIniInt(m_section, "top", place.top() * twipsPerScreenPixel);
    settings.PutIniInt(m_section, "left", place.left() * twipsPerScreenPixel);
    settings.PutIniInt(m_section, "width", place.width() * twipsPerScreenPixel);
    settings.PutIniInt(m_section, "height", place.height() * twipsPerScreenPixel);
    settings.PutIniInt(m_section, "windowstate",
        m_window->isMinimized()       ? Minimised // also one that is maximised when it comes back
            : m_window->isMaximized() ? Maximised
                                      : Normal);
}

bool WindowPlace::eventFilter(QObject *, QEvent *event)
{
    const bool moved = event->type() == QEvent::Move || event->type() == QEvent::Resize;
    if (moved && !(m_window->windowState() & (Qt::WindowMaximized | Qt::WindowMinimized)))
        m_normal = m_window->geometry();
    return false;
}

// Qt knows the normal place of a top-level window; that of a document window is ours to remember.
QRect WindowPlace::normalPlace() const
{
    const QRect known = m_window->isWindow() ? m_window->normalGeometry() : m_normal;
    return known.isValid() ? known : m_window->geometry();
}
