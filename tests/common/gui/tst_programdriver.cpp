#include "tests/support/programdriver.h"

class TestProgramDriver : public QObject
{
    Q_OBJECT

private slots:
    void anExpectedDialogMustCome()
    {
        QEXPECT_FAIL("", "Nothing opens this dialog", Continue);
        ProgramDriver driver;
        driver.inDialog([](QDialog &) {});
    }
};

QTEST_MAIN(TestProgramDriver)
#include "tst_programdriver.moc"
