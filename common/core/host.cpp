#include "common/core/host.h"

#include "common/core/unattended.h"

#include <QCoreApplication>
#include <QEventLoop>
#include <QMutex>
#include <QScopedValueRollback>
#include <QThread>
#include <QTimer>
#include <atomic>
#include <exception>
#include <memory>
#include <utility>

namespace
{

constexpr int patienceMs = 200; // shorter work needs no window that says so
constexpr int progressMs = 100;

Host *installed = nullptr;
int busyDepth = 0;
QThread *runningWork = nullptr;
QString statusShown;
QString waitShown;
int singleReportDepth = 0;
bool hasReported = false;

// Between the running work, which writes a text when one is wanted, and the main thread, which shows it.
std::atomic<bool> isProgressWanted = false;
QMutex progressLock;
QString progress;

bool onMainThread()
{
    return !qApp || QThread::currentThread() == qApp->thread();
}

// Widgets live on the main thread; a worker thread waits for the call to end there.
template <class Call> void callOnMainThread(Call call)
{
    if (isUnattended())
        return;
    if (onMainThread())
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

QString takeProgress()
{
    const QMutexLocker lock(&progressLock);
    return std::exchange(progress, {});
}

void refreshProgress()
{
    if (const QString text = takeProgress(); !text.isEmpty())
        MainMsg(text);
    isProgressWanted = true;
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
    callOnMainThread(
        [&] { Host::current().inform(text, title.isEmpty() ? "Un message d'information" : title); });
}

void ErrorReport(const QString &context, const QString &reason)
{
    const QString text = reason.isEmpty() ? context : context + "\n\n" + reason;
    if (isUnattended())
        qWarning("%s", qPrintable(text));
    callOnMainThread([&] {
        if (!std::exchange(hasReported, true) || singleReportDepth == 0)
            Host::current().reportError(text);
    });
}

SingleReportScope::SingleReportScope()
{
    if (singleReportDepth++ == 0)
        hasReported = false;
}

SingleReportScope::~SingleReportScope()
{
    --singleReportDepth;
}

Answer AskQuestion(const QString &text, Answer byDefault, const QString &title)
{
    Answer answer = Answer::Cancel;
    callOnMainThread([&] {
        answer = Host::current().ask(text, title.isEmpty() ? "Répondez à la question" : title, byDefault);
    });
    return answer;
}

void MainMsg(const QString &text)
{
    callOnMainThread([&] {
        takeProgress(); // of the step before
        if (text == statusShown)
            return;
        statusShown = text;
        Host::current().showStatus(text);
    });
}

BusyScope::BusyScope(const QString &text)
{
    callOnMainThread([&] {
        if (busyDepth > 0) // a message of an earlier command does not come back
            m_before = statusShown;
        enterBusy();
    });
    MainMsg(text);
}

BusyScope::~BusyScope()
{
    MainMsg(m_before);
    callOnMainThread(leaveBusy);
}

void showProgress(const QString &step)
{
    const QMutexLocker lock(&progressLock);
    progress = step;
}

void showProgress(QStringView step, QStringView record)
{
    if (isProgressDue()) {
        isProgressWanted = false;
        showProgress(step.toString().append(record));
    }
}

bool isProgressDue()
{
    return isProgressWanted.load(std::memory_order_relaxed);
}

bool isWorkRunning()
{
    return runningWork;
}

void awaitRunningWork(int milliseconds)
{
    if (runningWork)
        runningWork->wait(QDeadlineTimer(milliseconds));
}

void runAside(const QString &text, const std::function<void()> &work)
{
    if (!installed || !qApp || !onMainThread() || isUnattended())
        return work();

    std::exception_ptr failure;
    const std::unique_ptr<QThread> thread(QThread::create([&] {
        try {
            work();
        } catch (...) {
            failure = std::current_exception();
        }
    }));
    const QScopedValueRollback running(runningWork, thread.get());
    const BusyScope busy(text.isEmpty() ? statusShown : text);
    const QString waitedFor = waitShown;
    QEventLoop loop;
    QObject::connect(thread.get(), &QThread::finished, &loop, &QEventLoop::quit);
    QTimer::singleShot(patienceMs, &loop, [text = statusShown] { showWaiting(text); });
    QTimer progressTimer;
    QObject::connect(&progressTimer, &QTimer::timeout, refreshProgress);
    progressTimer.start(progressMs);
    thread->start();
    loop.exec(QEventLoop::ExcludeUserInputEvents);
    thread->wait();
    isProgressWanted = false;
    showWaiting(waitedFor);
    if (failure)
        std::rethrow_exception(failure);
}
