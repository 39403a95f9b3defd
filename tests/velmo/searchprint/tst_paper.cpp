#include "tests/support/printserver.h"
#include "tests/support/velmoprogram.h"

using namespace velmo;

class TestPaper : public QObject
{
    Q_OBJECT

private slots:
    void aClickMakesOneJob()
    {
        if (!PrintServer::missing().isEmpty())
            QSKIP(qPrintable("Not installed: " + PrintServer::missing()));
        PrintServer server;
        Program program;
        QVERIFY(program.session().create(Kind::Memo, program.path("A.MMO")));
        program.session().memo()->add(
            nullptr, { .nom = "Lettre", .feuille = true, .texte = QString("Une ligne\n").repeated(120) });
        QTest::keyClick(program.find("ArbreMemo"), Qt::Key_Down);

        const auto print = [&] {
            program.inDialog([&](QDialog &) {
                program.inDialog(PrintServer::orderPages);
                QVERIFY(program.click("Imprimer"));
            });
            QVERIFY(program.click("MenuBaseImprimer"));
        };
        server.checkJobs(print, program.host.errors);
    }
};

QTEST_MAIN(TestPaper)
#include "tst_paper.moc"
