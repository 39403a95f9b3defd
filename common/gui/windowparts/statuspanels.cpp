#include "common/gui/windowparts/statuspanels.h"

#include "common/gui/application/guihost.h"
#include "common/gui/help/helpline.h"

#include <QApplication>
#include <QKeyEvent>
#include <QLabel>
#include <QStatusBar>
#include <optional>
#include <xcb/xcb.h>

namespace
{

// The bits of the keyboard's state, which are the same under X11 and Wayland.
constexpr quint32 capsLockBit = XCB_MOD_MASK_LOCK, numLockBit = XCB_MOD_MASK_2;

// Only X11 can be asked. Elsewhere the state comes with the first key.
std::optional<quint32> keyboardState()
{
    const auto *x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    if (!x11 || !x11->connection()) // the offscreen platform has the interface without a server
        return {};
    xcb_connection_t *server = x11->connection();
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(server)).data->root;
    const QScopedPointer<xcb_query_pointer_reply_t, QScopedPointerPodDeleter> reply(
        xcb_query_pointer_reply(server, xcb_query_pointer(server, root), nullptr));
    return reply ? std::optional<quint32>(reply->mask) : std::nullopt;
}

class KeyIndicator : public QLabel
{
public:
    // Without a bit the state is the program's own.
    KeyIndicator(const QString &name, Qt::Key key, quint32 bit, QWidget *parent)
        : QLabel(name, parent)
        , m_key(key)
        , m_bit(bit)
    {
        setObjectName(name);
        setAlignment(Qt::AlignCenter);
        setMinimumWidth(37);
        setEnabled(false);
        follow(keyboardState());
        qApp->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::KeyPress) {
            notePress(*static_cast<QKeyEvent *>(event));
        } else if (event->type() == QEvent::KeyRelease) {
            const auto *release = static_cast<QKeyEvent *>(event);
            m_down = m_down && (release->key() != m_key || release->isAutoRepeat());
        } else if (event->type() == QEvent::ApplicationActivate) {
            m_down = false;
            follow(keyboardState()); // the key may have been pressed in another program
        }
        return false;
    }

private:
    bool isOn() const { return !testAttribute(Qt::WA_ForceDisabled); }

    void follow(std::optional<quint32> state)
    {
        if (state && m_bit)
            setEnabled(*state & m_bit);
    }

    // One press passes here once for every object that it is offered to.
    void notePress(const QKeyEvent &press)
    {
        if (m_down)
            return;
        if (press.nativeScanCode() != 0)
            follow(press.nativeModifiers()); // the state before this key
        const bool pastesOrCopies = !m_bit && press.modifiers() & (Qt::ShiftModifier | Qt::ControlModifier);
        if (press.key() == m_key && !pastesOrCopies) {
            m_down = true;
            setEnabled(!isOn());
        }
    }

    Qt::Key m_key;
    quint32 m_bit;
    bool m_down = false;
};

} // namespace

void InitPanelAide(QStatusBar *bar)
{
    auto *message = new QLabel(bar);
    message->setObjectName("Msg");
    message->setTextFormat(Qt::PlainText);
    bar->addWidget(message, 1);
    GuiHost::current().setStatusPanel(message);
    showHelpLines(bar->window());

    bar->addPermanentWidget(new KeyIndicator("MAJ", Qt::Key_CapsLock, capsLockBit, bar));
    bar->addPermanentWidget(new KeyIndicator("INS", Qt::Key_Insert, 0, bar));
    bar->addPermanentWidget(new KeyIndicator("NUM", Qt::Key_NumLock, numLockBit, bar));
}
