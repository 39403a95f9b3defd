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
        program.selectNode(program.addNode("Lettre", QString("Une ligne\n").repeated(200)));

        const auto print = [&] {
            program.inDialog(PrintServer::orderPages);
            QVERIFY(program.click("MenuUniteTextuelleImprimer"));
        };
        print();
        QCOMPARE(server.pages(), QStringList({ "2 / 3", "1 / 3", "2 / 3", "1 / 3" }));
        QCOMPARE(server.jobs(), 1);
        QVERIFY(program.host.errors.isEmpty());

        server.refuseJobs();
        print();
        QVERIFY(program.host.errors.join('|').endsWith("L'imprimante n'a pas pris le document"));
        QCOMPARE(server.jobs(), 1);
    }
};

QTEST_MAIN(TestUnitPaper)
#include "tst_unitpaper.moc"
