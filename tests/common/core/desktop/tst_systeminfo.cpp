#include "common/core/desktop/systeminfo.h"

#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

class TestSystemInfo : public QObject
{
    Q_OBJECT

private slots:
    void runningProgramsHaveTheirWholeNames()
    {
        QTemporaryDir folder;
        const QString program = folder.filePath("un-programme-au-nom-long");
        QVERIFY(QFile::copy("/bin/sleep", program));
        QVERIFY(!runningProcesses().contains("un-programme-au-nom-long"));
        QProcess process;
        process.start(program, { "60" });
        QVERIFY(process.waitForStarted());
        QTRY_VERIFY(runningProcesses().contains("un-programme-au-nom-long"));
        process.kill();
        process.waitForFinished();
        QVERIFY(!runningProcesses().contains("un-programme-au-nom-long"));
    }
};

QTEST_GUILESS_MAIN(TestSystemInfo)
#include "tst_systeminfo.moc"
