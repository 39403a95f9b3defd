#include "common/core/unattended.h"
#include "common/gui/application/application.h"
#include "tests/support/testhost.h"

#include <QDialog>
#include <QLibrary>
#include <QSessionManager>
#include <QTest>
#include <QThread>
#include <QTimer>
#include <csignal>

namespace
{

// What the library under Qt's connection to the X session manager does when that has gone. By itself it calls
// exit().
void loseSessionManager()
{
    using Handler = void (*)(void *connection);
    using SetHandler = Handler (*)(Handler);
    const auto setHandler = SetHandler(QLibrary::resolve("ICE", 6, "IceSetIOErrorHandler"));
    QVERIFY(setHandler);
    const Handler handler = setHandler(nullptr);
    setHandler(handler);
    handler(nullptr);
}

} // namespace

class TestSessionEnd : public QObject
{
    Q_OBJECT

    Application &application() { return *static_cast<Application *>(qApp); }

private slots:
    void cleanup()
    {
        application().setSessionEndHandler({});
        setUnattended(false);
    }

    void theDesktopsRequestReachesTheProgram()
    {
        int calls = 0;
        application().setSessionEndHandler([&](bool) { return ++calls > 0; });
        auto *manager = qApp->findChild<QSessionManager *>();
        QVERIFY(manager);
        emit qApp->commitDataRequest(*manager);
        QCOMPARE(calls, 1);
    }

    void runningWorkAndOpenDialogsStopTheLogout()
    {
        const TestHost host;
        QList<bool> calls;
        application().setSessionEndHandler([&](bool mayAsk) {
            calls << mayAsk;
            return true;
        });
        QVERIFY(application().maySessionEnd(true));

        bool mayEnd = true;
        runAside({}, [&] {
            QMetaObject::invokeMethod(
                qApp, [&] { mayEnd = application().maySessionEnd(true); }, Qt::BlockingQueuedConnection);
        });
        QVERIFY(!mayEnd);

        QDialog editor;
        editor.open();
        QVERIFY(!application().maySessionEnd(true));
        QCOMPARE(calls, QList({ true, false }));
    }

    void aSignalWaitsForTheWorkThenEndsTheProgram()
    {
        const TestHost host;
        QStringList steps;
        application().setTerminationHandler([&] { steps << "stored"; });
        QTimer::singleShot(0, this, [&] {
            runAside({}, [] {
                loseSessionManager();
                for (const int number : { SIGTERM, SIGHUP, SIGTERM })
                    std::raise(number);
                QThread::msleep(100);
            });
            steps << "worked";
            QDialog editor;
            steps << (editor.exec() == QDialog::Rejected ? "cancelled" : "accepted");
        });
        QCOMPARE(application().exec(), 0);
        QCOMPARE(steps, QStringList({ "worked", "stored", "cancelled" }));
    }

    // A base is being copied to its backup, maybe.
    void aLostDisplayLetsRunningWorkEnd()
    {
        const TestHost host;
        std::atomic<bool> hasEnded = false;
        bool isStored = false, hadEnded = false;
        application().setTerminationHandler([&] { isStored = true; });
        QTimer::singleShot(0, this, [&] {
            qWarning("The X11 connection broke (error 1). Did the X11 server die?");
            hadEnded = hasEnded;
        });
        runAside({}, [&] {
            QThread::msleep(100);
            InfoMessage("Terminé"); // nobody is there to read it
            hasEnded = true;
        });
        QVERIFY(hadEnded && !isStored);
        QCOMPARE(host.messages, QStringList());
    }

    // Qt ends the process at the next event that it handles.
    void aLostDisplayStoresOnceAndHandlesNoEvent()
    {
        const TestHost host;
        QObject receiver;
        QStringList steps;
        application().setTerminationHandler([&] {
            QMetaObject::invokeMethod(
                &receiver, [&] { steps << "event"; }, Qt::QueuedConnection);
            steps << whileWaiting("Sauvegarde", [] { return "stored"; });
            InfoMessage("Terminé");
        });
        qWarning("Some other trouble");
        QCOMPARE(steps, QStringList());
        qWarning("The X11 connection broke (error 1). Did the X11 server die?");
        qWarning("The X11 connection broke: I/O error (code 1)");
        QCOMPARE(steps, QStringList("stored"));
        QCOMPARE(host.messages + host.statuses, QStringList());
    }
};

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    TestSessionEnd test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_sessionend.moc"
