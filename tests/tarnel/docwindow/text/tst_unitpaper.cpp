#include "tests/support/printserver.h"
#include "tests/support/tarnelprogram.h"

class TestUnitPaper : public QObject
{
    Q_OBJECT

private slots:
    void aClickMakesOneJob()
    {
        if (!PrintServer::missing().isEmpty())
            QSKIP(qPrintable("Not installed: " + PrintServer::missing()));
        PrintServer server;
        Composer program;
        program.newBase();
        program.selectNode(program.addNode("Lettre", QString("Une ligne\n").repeated(150)));

        const auto print = [&] {
            program.inDialog(PrintServer::orderPages);
            QVERIFY(program.click("MenuUniteTextuelleImprimer"));
        };
        server.checkJobs(print, program.host.errors);
    }
};

QTEST_MAIN(TestUnitPaper)
#include "tst_unitpaper.moc"
