#include "common/gui/application/application.h"
#include "common/gui/windowparts/windowplace.h"
#include "tests/support/testhost.h"

#include <QDialog>
#include <QMainWindow>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QScreen>
#include <QTest>
#include <QWindow>

class tst_WindowPlace : public QObject
{
    Q_OBJECT

private slots:
    void restartsKeepThePlace();
    void maximisedKeepsNormalPlace();
    void comesBackFromLostScreen();
    void aStoredPlaceKeepsItsTitleOnTheScreen();
    void whatTheProgramShowsFitsTheScreen();
    void documentWindow();
    void documentInWindowYetToGrow();

private:
    TestHost m_host;
};

void tst_WindowPlace::restartsKeepThePlace()
{
    const QRect place(60, 70, 400, 300);
    for (int start = 0; start < 5; ++start) {
        QMainWindow window;
        WindowPlace memory(&window, "Options");
        if (start == 0)
            window.setGeometry(place);
        else
            memory.restore();
        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        QCOMPARE(window.geometry(), place);
        memory.save();
    }
    QCOMPARE(m_host.settings().iGetIniInt("Options", "left", 0), 900);
    QCOMPARE(m_host.settings().iGetIniInt("Options", "width", 0), 6000);
}

void tst_WindowPlace::maximisedKeepsNormalPlace()
{
    const QRect place(60, 70, 400, 300);
    for (int start = 0; start < 3; ++start) {
        QMainWindow window;
        WindowPlace memory(&window, "Maxi");
        if (start == 0) {
            window.setGeometry(place);
            window.show();
            window.showMaximized();
        } else {
            memory.restore();
            window.show();
        }
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        QVERIFY(window.isMaximized());
        memory.save();
        window.showNormal();
        QTRY_COMPARE(window.geometry(), place);
    }
}

void tst_WindowPlace::comesBackFromLostScreen()
{
    m_host.settings().PutIniInt("Loin", "left", 5000 * 15);
    m_host.settings().PutIniInt("Loin", "top", -900 * 15);
    m_host.settings().PutIniInt("Loin", "width", 90000 * 15);
    m_host.settings().PutIniInt("Loin", "height", 200 * 15);
    QMainWindow window;
    WindowPlace(&window, "Loin").restore();
    const QRect screen = window.screen()->availableGeometry();
    QVERIFY(screen.contains(window.geometry()));
    QCOMPARE(window.height(), 200);
}

// With larger texts the same window has become higher than the screen.
void tst_WindowPlace::aStoredPlaceKeepsItsTitleOnTheScreen()
{
    m_host.settings().PutIniInt("Titre", "top", 30 * 15);
    m_host.settings().PutIniInt("Titre", "height", 300 * 15);
    QMainWindow window;
    const QRect screen = window.screen()->availableGeometry();
    auto *content = new QWidget;
    content->setMinimumHeight(screen.height() - 10);
    window.setCentralWidget(content);
    WindowPlace(&window, "Titre").restore();
    QVERIFY(window.y() >= 30);
}

void tst_WindowPlace::whatTheProgramShowsFitsTheScreen()
{
    QDialog dialog;
    const QRect screen = dialog.screen()->availableGeometry();
    dialog.resize(300, screen.height() + 100);
    dialog.show();
    QVERIFY(QTest::qWaitForWindowExposed(&dialog));
    QVERIFY(dialog.height() > screen.height() / 2);
    QVERIFY(screen.contains(dialog.frameGeometry()));

    dialog.resize(300, 200);
    dialog.move(100, screen.bottom() - 250);
    dialog.resize(300, 400); // more choices have come up
    QVERIFY(screen.contains(dialog.frameGeometry()));
    QCOMPARE(dialog.height(), 400);
    QCOMPARE(dialog.x(), 100);

    const QSize chosen(300, screen.height() + 100);
    dialog.windowHandle()->resize(chosen); // as the desktop does when the user pulls at the frame
    QTRY_COMPARE(dialog.size(), chosen);
}

void tst_WindowPlace::documentWindow()
{
    const QRect place(30, 40, 300, 200);
    for (int start = 0; start < 4; ++start) {
        QMainWindow main;
        auto *area = new QMdiArea;
        main.setCentralWidget(area);
        main.resize(700, 500);
        const bool early = start == 3; // restored before the main window shows
        if (!early)
            main.show();
        QMdiSubWindow *window = area->addSubWindow(new QWidget);
        WindowPlace memory(window, "MemoOption");
        if (start == 0)
            window->setGeometry(place);
        else
            memory.restore();
        window->show();
        main.show();
        QVERIFY(QTest::qWaitForWindowExposed(&main));
        if (start == 1)
            window->showMaximized();
        QCOMPARE(window->isMaximized(), start > 0);
        memory.save();
        window->showNormal();
        QCOMPARE(window->geometry(), place);
    }
}

// The desktop maximises a main window only some time after it shows, when documents may already be open.
void tst_WindowPlace::documentInWindowYetToGrow()
{
    const QRect place(10, 20, 400, 450);
    QMainWindow main;
    auto *area = new QMdiArea;
    main.setCentralWidget(area);
    main.resize(500, 300);
    main.show();
    main.setWindowState(Qt::WindowMaximized);
    QMdiSubWindow *window = area->addSubWindow(new QWidget);
    for (const auto &[key, value] : { std::pair("left", place.left()), { "top", place.top() },
             { "width", place.width() }, { "height", place.height() } })
        m_host.settings().PutIniInt("GlossOption", key, value * 15);
    WindowPlace(window, "GlossOption").restore();
    QCOMPARE(window->geometry(), place);
}

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    tst_WindowPlace test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_windowplace.moc"
