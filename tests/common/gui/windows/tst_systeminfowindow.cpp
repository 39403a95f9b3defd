#include "common/core/files.h"
#include "common/gui/windows/systeminfowindow.h"
#include "tests/support/testhost.h"

#include <QAbstractButton>
#include <QApplication>
#include <QDialog>
#include <QDir>
#include <QLabel>
#include <QListWidget>
#include <QTest>

class TestSystemInfoWindow : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void showsAndRefreshes();
    void opensTheMonitor();

private:
    static QList<QDialog *> windows()
    {
        QList<QDialog *> found;
        for (QWidget *widget : QApplication::topLevelWidgets())
            if (widget->objectName() == "Lib_SystemWinInfo")
                found += qobject_cast<QDialog *>(widget);
        return found;
    }

    TestHost m_host;
};

void TestSystemInfoWindow::initTestCase()
{
    qputenv("XDG_DATA_HOME", m_host.folder.path().toUtf8());
    qputenv("XDG_DATA_DIRS", "/nowhere");
}

void TestSystemInfoWindow::showsAndRefreshes()
{
    showSystemInfo();
    showSystemInfo();
    QCOMPARE(windows().size(), 1);
    QDialog *window = windows().first();
    QCOMPARE(window->findChild<QLabel *>("LabelInfo_1")->text(), m_host.folder.path());
    QVERIFY(window->findChild<QAbstractButton *>("CommandMSInfo")->isHidden()); // no monitor here

    auto *list = window->findChild<QListWidget *>("ListProcess");
    const auto holds
        = [&](const QString &name) { return !list->findItems(name, Qt::MatchExactly).isEmpty(); };
    const QString own = QFileInfo(QCoreApplication::applicationFilePath()).fileName();
    QVERIFY(holds(own));
    list->addItem("a program that has ended");
    window->findChild<QAbstractButton *>("AfficheProcess")->click();
    QVERIFY(holds(own));
    QVERIFY(!holds("a program that has ended"));

    QTest::keyClick(window, Qt::Key_Escape);
    QTRY_VERIFY(windows().isEmpty());
}

void TestSystemInfoWindow::opensTheMonitor()
{
    QVERIFY(QDir(m_host.folder.path()).mkdir("applications"));
    const QString started = m_host.folder.filePath("started");
    const QString entry
        = "[Desktop Entry]\nType=Application\nName=Moniteur\nCategories=System;Monitor;\nExec=touch "
        + started;
    QVERIFY(writeFile(m_host.folder.filePath("applications/moniteur.desktop"), entry.toUtf8()));
    showSystemInfo();
    auto *button = windows().first()->findChild<QAbstractButton *>("CommandMSInfo");
    QVERIFY(button->isVisible());
    button->click();
    QTRY_VERIFY(FileExists(started));
    QVERIFY(m_host.messages.isEmpty());
    windows().first()->close();
}

QTEST_MAIN(TestSystemInfoWindow)
#include "tst_systeminfowindow.moc"
