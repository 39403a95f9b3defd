#include "common/gui/application/application.h"

#include <QLineEdit>
#include <QMainWindow>
#include <QMenuBar>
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

    void altAloneLeavesTheKeyboardWithTheText()
    {
        QMainWindow window;
        QMenu *menu = window.menuBar()->addMenu("&Edition");
        menu->addAction("Tout sélectionner");
        auto *field = new QLineEdit;
        window.setCentralWidget(field);
        window.show();
        window.activateWindow();
        field->setFocus();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QTest::keyClick(window.windowHandle(), Qt::Key_Alt);
        QTest::keyClick(window.windowHandle(), 'e');
        QCOMPARE(field->text(), "e");
        QTest::keyClick(window.windowHandle(), Qt::Key_E, Qt::AltModifier);
        QVERIFY(menu->isVisible());
        QTest::keyClick(menu->windowHandle(), Qt::Key_Alt);
        QVERIFY(!menu->isVisible());
    }
};

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    TestAppearance test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_appearance.moc"
