#include "tests/support/corehost.h"

#include <QElapsedTimer>
#include <QRegularExpression>
#include <QTest>
#include <QThread>
#include <atomic>

class StatusHost : public CoreHost
{
public:
    void showStatus(const QString &text) override
    {
        statuses += text;
        ++count;
    }

    QStringList statuses;
    std::atomic<int> count = 0;
};

class TestCoreHost : public QObject
{
    Q_OBJECT

private slots:
    void progressOfLongWork()
    {
        StatusHost host;
        QElapsedTimer clock;
        clock.start();
        const int records = whileWaiting("Exportation", [&] {
            int record = 0;
            while (host.count < 4)
                showProgress(u"Terme : ", QString::number(++record));
            showProgress("Tri");
            QThread::msleep(250); // nothing of the step before comes back
            while (host.count < 7)
                showProgress(u"Page : ", QString::number(++record));
            return record;
        });
        QVERIFY(clock.elapsed() >= 500); // a tenth of a second for each of them
        QVERIFY(records > 1000);
        QTest::qWait(250); // nor anything once the work has ended

        for (QString &text : host.statuses)
            text.remove(QRegularExpression("[0-9]+"));
        QCOMPARE(host.statuses,
            QStringList(
                { "Exportation", "Terme : ", "Terme : ", "Terme : ", "Tri", "Page : ", "Page : ", "" }));
    }
};

QTEST_GUILESS_MAIN(TestCoreHost)
#include "tst_host.moc"
