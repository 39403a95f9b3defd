#include "common/core/host.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QThread>
#include <QTimer>
#include <exception>
#include <memory>

namespace
{

constexpr int PatienceMs = 200; // shorter work needs no window that says so

Host *installed = nullptr;
int busyDepth = 0;
QString statusShown;
QString waitShown;

bool inOwnThread()
{
    return !qApp || QThread::currentThread() == qApp->thread();
}

// Windows live in the program's own thread; work that runs aside speaks to the user through it.
template <class Call> void withUser(Call call)
{
    if (inOwnThread())
        call();
    else
        QMetaObject::invokeMethod(qApp, call, Qt::BlockingQueuedConnection);
}

void enterBusy()
{
    if (busyDepth++ == 0)
        Host::current().showBusy(true);
}

void leaveBusy()
{
    if (--busyDepth == 0)
        Host::current().showBusy(false);
}

void showWaiting(const QString &text)
{
    if (text == waitShown)
        return;
    waitShown = text;
    Host::current().showWaiting(text);
}

} // namespace

Host &Host::current()
{
    Q_ASSERT_X(installed, "Host", "the program installs its host before anything else");
    return *installed;
}

void Host::install(Host *host)
{
    installed = host;
    busyDepth = 0;
    statusShown.clear();
    waitShown.clear();
}

void InfoMessage(const QString &text, const QString &title)
{
    withUser([&] { Host::current().inform(text, title.isEmpty() ? "Un message d'information" : title); });
}

void ErrorReport(const QString &context, const QString &reason)
{
    const QString text = reason.isEmpty() ? context : context + "\n\n" + reason;
    withUser([&] { Host::current().reportError(text); });
}

Answer AskQuestion(const QString &text, Answer byDefault, const QString &title)
{
    Answer answer = Answer::Cancel;
    withUser([&] {
        answer = Host::current().ask(text, title.isEmpty() ? "Répondez à la question" : title, byDefault);
    });
    return answer;
}

void MainMsg(const QString &text)
{
    withUser([&] {
        if (text == statusShown)
            return;
        statusShown = text;
        Host::current().showStatus(text);
    });
}

BusyScope::BusyScope(const QString &text)
{
    withUser([&] {
        m_before = statusShown;
        enterBusy();
    });
    MainMsg(text);
}

BusyScope::~BusyScope()
{
    MainMsg(m_before);
    withUser(leaveBusy);
}

void runAside(const QString &text, const std::function<void()> &work)
{
    if (!installed || !qApp || !inOwnThread())
        return work();

    std::exception_ptr failure;
    const std::unique_ptr<QThread> thread(QThread::create([&] {
        try {
            work();
        } catch (...) {
            failure = std::current_exception();
        }
    }));
    const BusyScope busy(text.isEmpty() ? statusShown : text);
    const QString waitedFor = waitShown;
    QEventLoop loop;
    QObject::connect(thread.get(), &QThread::finished, &loop, &QEventLoop::quit);
    QTimer::singleShot(PatienceMs, &loop, [] { showWaiting(statusShown); });
    thread->start();
    loop.exec(QEventLoop::ExcludeUserInputEvents);
    thread->wait();
    showWaiting(waitedFor);
    if (failure)
        std::rethrow_exception(failure);
}
