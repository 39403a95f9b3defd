#include "common/gui/application/application.h"
#include "tests/support/testhost.h"

#include <QCloseEvent>
#include <QDialog>
#include <QPointer>
#include <QTest>
#include <QTimer>
#include <QWindow>

namespace
{

void closeInDialog(QDialog &dialog, QWidget &window)
{
    QTimer::singleShot(0, &dialog, [&] {
        dialog.accept();
        window.close(); // as a task bar closes all windows of a program at once
    });
    dialog.exec();
}

// The desktop's order, which reaches the handle first.
void closeByDesktop(QWidget &window)
{
    QCloseEvent order;
    QCoreApplication::sendEvent(window.windowHandle(), &order);
}

// The session manager's last order, whatever the program has answered.
void quitBySessionManager(QWidget &)
{
    QEvent order(QEvent::Quit);
    QCoreApplication::sendEvent(qApp, &order);
}

} // namespace

// Asks each time whether it may close, and is told no. The first time the order comes again: while the
// question is on show, or just after.
class AskingWindow : public QWidget
{
public:
    AskingWindow(bool whileAsking, std::function<void(QWidget &)> order)
        : m_whileAsking(whileAsking)
        , m_order(std::move(order))
    {
    }

    int asked = 0;

protected:
    void closeEvent(QCloseEvent *event) override
    {
        event->ignore();
        QDialog question;
        QTimer::singleShot(0, &question, [&, first = ++asked == 1] {
            if (first && m_whileAsking)
                m_order(*this);
            question.reject();
            if (first && !m_whileAsking)
                m_order(*this);
        });
        question.exec();
    }

private:
    const bool m_whileAsking;
    const std::function<void(QWidget &)> m_order;
};

class FailingWindow : public QWidget
{
protected:
    void closeEvent(QCloseEvent *) override { throw std::bad_alloc(); }
};

// Closing a window, or logging out, while a command is still on the stack. All runs inside an outer event
// loop, as in the programs; that ends with the last window.
class TestClosing : public QObject
{
    Q_OBJECT

    const TestHost host;

private slots:
    void theCommandOnTheStackKeepsItsWindow_data()
    {
        QTest::addColumn<std::function<void(QWidget &)>>("command");
        const auto add = [](const char *name, const std::function<void(QWidget &)> &command) {
            QTest::newRow(name) << command;
        };
        add("a dialog that has just closed", [](QWidget &window) {
            QDialog dialog;
            closeInDialog(dialog, window);
        });
        add("long work", [](QWidget &window) {
            runAside({}, [&window] {
                QMetaObject::invokeMethod(
                    &window, [&window] { window.close(); }, Qt::BlockingQueuedConnection);
            });
        });
    }
    void theCommandOnTheStackKeepsItsWindow()
    {
        QFETCH(const std::function<void(QWidget &)>, command);
        QPointer<QWidget> window = new QWidget;
        window->setAttribute(Qt::WA_DeleteOnClose);
        window->show();
        bool stayed = false;
        QTimer::singleShot(0, this, [&] {
            command(*window);
            stayed = window && window->isVisible();
        });
        qApp->exec();
        QVERIFY(stayed);
        QTRY_VERIFY(!window);
    }

    void aFurtherDialogKeepsTheWindowForGood()
    {
        QWidget window;
        window.show();
        QTimer::singleShot(0, this, [&] {
            QDialog first, second;
            closeInDialog(first, window);
            QTimer::singleShot(100, &second, &QDialog::accept);
            second.exec();
            QTimer::singleShot(100, qApp, [] { qApp->exit(); }); // quit() would close the window
        });
        qApp->exec();
        QVERIFY(window.isVisible());
    }

    void aWindowThatAsksIsNotClosedUnanswered_data()
    {
        QTest::addColumn<bool>("whileAsking");
        QTest::addColumn<int>("asked");
        QTest::addColumn<Qt::WindowModality>("modality");
        QTest::addColumn<std::function<void(QWidget &)>>("order");
        const std::function<void(QWidget &)> close = closeByDesktop, quit = quitBySessionManager;
        QTest::newRow("while the question is on show") << true << 1 << Qt::NonModal << close;
        QTest::newRow("together with the question") << false << 2 << Qt::NonModal << close;
        QTest::newRow("a dialog, together with its question") << false << 1 << Qt::ApplicationModal << close;
        QTest::newRow("the end of the session") << true << 1 << Qt::NonModal << quit;
    }
    void aWindowThatAsksIsNotClosedUnanswered()
    {
        QFETCH(bool, whileAsking);
        QFETCH(const Qt::WindowModality, modality);
        QFETCH(const std::function<void(QWidget &)>, order);
        AskingWindow window(whileAsking, order);
        window.setWindowModality(modality);
        window.show();
        bool ended = true;
        QTimer::singleShot(0, &window, [&] { closeByDesktop(window); });
        QTimer::singleShot(200, &window, [&] {
            ended = false;
            qApp->exit();
        });
        qApp->exec();
        QVERIFY(!ended && window.isVisible());
        QTEST(window.asked, "asked");
    }

    void aWindowThatCannotStoreItsTextStays()
    {
        FailingWindow window;
        window.show();
        closeByDesktop(window);
        QVERIFY(window.isVisible());
        QTRY_COMPARE(host.errors.size(), 1);
    }

    void aLogoutIsStoppedAndNothingAsked()
    {
        auto &application = *static_cast<Application *>(qApp);
        QList<bool> mayAsk;
        application.setSessionEndHandler([&](bool may) {
            mayAsk << may;
            return true;
        });
        bool mayEnd = true;
        QTimer::singleShot(0, this, [&] {
            QDialog dialog;
            QTimer::singleShot(0, &dialog, [&] {
                dialog.accept();
                mayEnd = application.maySessionEnd(true);
            });
            dialog.exec();
            qApp->exit();
        });
        qApp->exec();
        QVERIFY(!mayEnd);
        QCOMPARE(mayAsk, QList({ false }));
    }
};

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    TestClosing test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_closing.moc"
