#include "common/gui/devices/printing.h"
#include "tests/support/printserver.h"
#include "tests/support/programdriver.h"

#include <QDoubleSpinBox>

// Of a printer that takes only paper of its own sizes.
class TestMargins : public QObject
{
    Q_OBJECT

private slots:
    void stayWithTheJob()
    {
        if (!PrintServer::missing().isEmpty())
            QSKIP(qPrintable("Not installed: " + PrintServer::missing()));
        PrintServer server;
        ProgramDriver driver;
        const auto marginOf = [&](const std::function<void(QDialog &)> &answer) {
            driver.inDialog(answer);
            return printText("texte", "Notes", nullptr) ? server.leftMargin() : -1;
        };
        const auto setMargin = [&](QDialog &dialog) {
            driver.inDialog([](QDialog &properties) {
                properties.findChild<QDoubleSpinBox *>("leftMargin")->setValue(30);
                properties.accept();
            });
            QVERIFY(driver.click("properties"));
            dialog.accept();
        };
        QCOMPARE(marginOf(&QDialog::accept), 20);
        QCOMPARE(marginOf(setMargin), 30);
        QCOMPARE(marginOf(&QDialog::accept), 20);

        server.addPrinter("Etiquettes", "102 252", "14 14 88 238");
        const auto chooseLabels = [](QDialog &dialog) {
            dialog.findChild<QComboBox *>("printers")->setCurrentText("Etiquettes");
            dialog.accept();
        };
        QCOMPARE(marginOf(chooseLabels), 5);
    }
};

QTEST_MAIN(TestMargins)
#include "tst_margins.moc"
