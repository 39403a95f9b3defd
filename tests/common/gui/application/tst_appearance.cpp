#include "common/gui/application/application.h"

#include <QLineEdit>
#include <QPalette>
#include <QTest>

class TestAppearance : public QObject
{
    Q_OBJECT

private slots:
    void onlyDarkDesktopsGiveWay()
    {
        QLineEdit field;
        field.show();
        const QColor sand(0xE8, 0xDC, 0xC0);
        QApplication::setPalette(QPalette(sand));
        QCoreApplication::processEvents();
        QCoreApplication::processEvents();
        QCOMPARE(field.palette().window().color(), sand);

        QApplication::setPalette(QPalette(QColor(0x30, 0x30, 0x30)));
        QTRY_COMPARE(field.palette().base().color(), QColor(Qt::white));
        QCOMPARE(field.palette().text().color(), QColor(Qt::black));
    }
};

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    TestAppearance test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_appearance.moc"
