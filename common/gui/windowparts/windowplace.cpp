#include "common/gui/windowparts/windowplace.h"

#include "common/core/host.h"
#include "common/core/settings.h"

#include <QEvent>
#include <QGuiApplication>
#include <QScreen>
#include <QWidget>

namespace
{

constexpr int twipsPerScreenPixel = 15;
constexpr QMargins frameRoom(8, 40, 8, 8); // the real frame is known only once the window shows
enum StoredState { Normal, Minimised, Maximised };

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
    return moveInside(place, (screen ? screen : QGuiApplication::primaryScreen())->availableGeometry());
}

} // namespace

QRect moveInside(QRect place, const QRect &area)
{
    place.setSize(place.size().boundedTo(area.size()));
    place.moveLeft(qBound(area.left(), place.left(), area.right() + 1 - place.width()));
    place.moveTop(qBound(area.top(), place.top(), area.bottom() + 1 - place.height()));
    return place;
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
    const QSize room = m_window->screen()->availableSize().shrunkBy(frameRoom);
    m_window->resize(m_window->size().boundedTo(room));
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
