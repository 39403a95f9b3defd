#include "common/gui/application/application.h"

#include "common/core/host.h"
#include "common/core/unattended.h"
#include "common/gui/application/afterevent.h"
#include "common/gui/application/appearance.h"
#include "common/gui/windowparts/windowplace.h"

#include <QEvent>
#include <QImageReader>
#include <QLibrary>
#include <QLibraryInfo>
#include <QLocale>
#include <QMessageBox>
#include <QScopedValueRollback>
#include <QSessionManager>
#include <QSocketNotifier>
#include <QThread>
#include <QTimer>
#include <QWindow>
#include <cerrno>
#include <csignal>
#include <new>
#include <sys/eventfd.h>
#include <utility>

namespace
{

// Qt's file dialog writes sizes and dates for the desktop's locale, which Qt reads from the environment at
// its first use and keeps. What the program starts later finds its environment as it was.
void speakFrench()
{
    const bool wasSet = qEnvironmentVariableIsSet("LC_ALL");
    const QByteArray before = qgetenv("LC_ALL");
    qputenv("LC_ALL", "fr_FR.UTF-8");
    QLocale::system().name();
    if (wasSet)
        qputenv("LC_ALL", before);
    else
        qunsetenv("LC_ALL");
}

// Qt takes Wayland where it can. But a Wayland compositor ends at a logout before the program has stored or
// asked anything, while X waits for it; it also lets no window choose its place or stay in front.
constexpr const char *platformVariable = "QT_QPA_PLATFORM";
bool isPlatformProposed = false; // the user may have set one

int &prepareEnvironment(int &argc)
{
    speakFrench();
    isPlatformProposed = qEnvironmentVariableIsEmpty(platformVariable);
    if (isPlatformProposed)
        qputenv(platformVariable, "xcb;wayland");
    return argc;
}

// A signal handler may do next to nothing: it only wakes the event loop, through this descriptor.
int terminationEvent = -1;

void noteTermination(int)
{
    const int cause = errno;
    eventfd_write(terminationEvent, 1);
    errno = cause;
}

void catchTerminationSignals()
{
    for (const int number : { SIGTERM, SIGHUP, SIGINT }) {
        struct sigaction action = {};
        sigaction(number, nullptr, &action);
        if (action.sa_handler == SIG_IGN) // under nohup, for instance
            continue;
        action.sa_handler = noteTermination;
        // A second Ctrl+C does not wait. The other signals often come twice without anybody insisting.
        action.sa_flags = SA_RESTART | (number == SIGINT ? SA_RESETHAND : 0);
        sigaction(number, &action, nullptr);
    }
}

// A shutdown may end the X session manager before it signals the program. The library under Qt's connection
// to it then calls exit(), unless it is given something else to do.
void outliveSessionManager()
{
    using Handler = void (*)(void *connection);
    using SetHandler = Handler (*)(Handler);
    if (const auto setHandler = SetHandler(QLibrary::resolve("ICE", 6, "IceSetIOErrorHandler")))
        setHandler([](void *) { noteTermination(0); });
}

QtMessageHandler logMessage = nullptr;

// Qt's last words before it calls exit(), and the only notice that it gives.
bool tellsOfLostDisplay(const QString &message)
{
    return message.startsWith("The X11 connection broke") || message.startsWith("The Wayland connection");
}

// Pop-ups close at once: the command that shows them expects it. The desktop closes the handle of a window,
// which hands the event on.
QWidget *windowToClose(QObject *receiver, const QEvent *event)
{
    if (event->type() != QEvent::Close)
        return nullptr;
    const auto *handle = qobject_cast<QWindow *>(receiver);
    auto *window = handle ? QWidget::find(handle->winId()) : qobject_cast<QWidget *>(receiver);
    return window && window->isWindow() && window->windowType() != Qt::Popup ? window : nullptr;
}

void closeIfShown(QWidget *window)
{
    if (window->isVisible())
        window->close();
}

} // namespace

Application::Application(int &argc, char **argv)
    : QApplication(prepareEnvironment(argc), argv)
{
    if (isPlatformProposed)
        qunsetenv(platformVariable); // what the program starts chooses for itself
    QLocale french(QLocale::French, QLocale::France);
    french.setNumberOptions(QLocale::OmitGroupSeparator);
    QLocale::setDefault(french);
    installTranslator(&m_frenchGaps); // the later one is asked first
    if (m_french.load("qtbase_fr", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        installTranslator(&m_french);
    // The desktop's own dialogs would speak the desktop's language.
    setAttribute(Qt::AA_DontUseNativeDialogs);
    QImageReader::setAllocationLimit(1024); // MB. Qt's own limit refuses a whole page scanned at 600 dpi.
    installProgramStyle();
    keepPaletteLight();
    keepWindowsOnScreen();
    connect(this, &QGuiApplication::commitDataRequest, this, [this](QSessionManager &manager) {
        if (!maySessionEnd(manager.allowsInteraction()))
            manager.cancel();
    });
}

void Application::setSessionEndHandler(SessionEndHandler handler)
{
    m_sessionEndHandler = std::move(handler);
}

bool Application::maySessionEnd(bool mayAsk)
{
    if (isWorkRunning())
        return false;
    const bool inDialog = activeModalWidget() || isCommandOnStack();
    const bool secured = !m_sessionEndHandler || m_sessionEndHandler(mayAsk && !inDialog);
    return secured && !inDialog;
}

void Application::setTerminationHandler(std::function<void()> handler)
{
    m_terminationHandler = std::move(handler);
    if (terminationEvent >= 0)
        return;
    terminationEvent = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    if (terminationEvent < 0)
        return;
    auto *notifier = new QSocketNotifier(terminationEvent, QSocketNotifier::Read, this);
    connect(notifier, &QSocketNotifier::activated, this, [this, notifier] {
        notifier->setEnabled(false);
        terminate();
    });
    catchTerminationSignals();
    outliveSessionManager();
    logMessage = qInstallMessageHandler(watchMessage);
    // What the handler would store is about to be destroyed.
    connect(this, &QCoreApplication::aboutToQuit, this, [this] { m_terminationHandler = {}; });
}

// At a logout or a shutdown the display often goes before the signal has been handled, or while a base is
// copied to its backup.
void Application::watchMessage(QtMsgType type, const QMessageLogContext &context, const QString &text)
{
    logMessage(type, context, text);
    if (!tellsOfLostDisplay(text) || !qApp || QThread::currentThread() != qApp->thread())
        return;
    if (isWorkRunning()) {
        setUnattended(true); // else the work waits for its messages to be shown
        awaitRunningWork(20'000);
    } else {
        static_cast<Application *>(qApp)->runTerminationHandler();
    }
}

void Application::terminate()
{
    if (isWorkRunning()) {
        // The work may be waiting for an answer.
        if (auto *box = qobject_cast<QMessageBox *>(activeModalWidget()))
            box->reject();
        QTimer::singleShot(50, this, &Application::terminate);
        return;
    }
    runTerminationHandler();
    exit();
}

void Application::runTerminationHandler()
{
    setUnattended(true);
    if (const auto handler = std::exchange(m_terminationHandler, {}))
        handler();
}

bool Application::notify(QObject *receiver, QEvent *event)
{
    QWidget *closing = windowToClose(receiver, event);
    // Qt takes a second close of a window that is still asking about the first one for granted.
    const bool isAsking = closing && closing == m_closing;
    // The command that shows a modal dialog expects it to close at once.
    const bool mustWait = closing && !closing->isModal() && isCommandOnStack();
    if (isAsking || mustWait) {
        event->ignore();
        if (mustWait)
            runAfterCommand(closing, [closing] { closeIfShown(closing); });
        return true;
    }
    const QScopedValueRollback answering(m_closing, closing == receiver ? closing : m_closing);
    const bool painting = event->type() == QEvent::Paint || event->type() == QEvent::UpdateRequest;
    try {
        return QApplication::notify(receiver, event);
    } catch (const std::bad_alloc &) {
        report("Mémoire insuffisante", painting);
    } catch (const std::exception &failure) {
        report(QString::fromLocal8Bit(failure.what()), painting);
    } catch (...) {
        report({}, painting);
    }
    if (event->type() == QEvent::Close)
        event->ignore(); // the window may hold what could not be stored
    return false;
}

bool Application::event(QEvent *event)
{
    // Qt counts a window that is still asking as closed. The session manager may insist while it asks.
    if (event->type() == QEvent::Quit && m_closing) {
        event->ignore();
        return true;
    }
    if (event->type() == QEvent::ApplicationPaletteChange) // the desktop may turn dark in the evening
        QTimer::singleShot(0, this, keepPaletteLight);
    return QApplication::event(event);
}

void Application::report(const QString &reason, bool whilePainting)
{
    // A window that cannot paint itself fails again each time a message box over it closes.
    if (m_reporting || (whilePainting && m_paintingReported)) {
        qWarning("Not reported again: %s", qPrintable(reason));
        return;
    }
    m_reporting = true;
    m_paintingReported |= whilePainting;
    // The message box comes up from the event loop, not from inside the event that failed.
    QTimer::singleShot(0, this, [this, reason] {
        ErrorReport("Une opération a échoué, elle n'est peut-être pas terminée.", reason);
        m_reporting = false;
    });
}
