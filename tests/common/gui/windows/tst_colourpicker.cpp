#include "common/gui/windows/colourpicker.h"
#include "tests/support/testhost.h"

#include <QApplication>
#include <QDialog>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QSlider>
#include <QTest>
#include <QTimer>

class TestColourPicker : public QObject
{
    Q_OBJECT

private slots:
    void comesBackUnchanged_data();
    void comesBackUnchanged();
    void cancelled();
    void wrongNumberIsNoObstacleToCancelling();
    void typing();

private:
    // What comes out of the window opened on `text` while `user` works in it.
    template <class User> std::optional<QString> pick(const QString &text, User user)
    {
        QTimer::singleShot(0, this, [user] {
            auto *window = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            QVERIFY(window);
            user(window);
            if (window->isVisible())
                window->reject();
        });
        return sGetDialogRGBbyString(text);
    }

    TestHost m_host;
};

void TestColourPicker::comesBackUnchanged_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("result");
    QTest::newRow("black is a colour") << "#000000"
                                       << "000000";
    QTest::newRow("no component is touched") << "#00ff01"
                                             << "00FF01";
    QTest::newRow("nothing is white") << ""
                                      << "FFFFFF";
    QTest::newRow("the first zero left out") << "ABCDE"
                                             << "0ABCDE";
    QTest::newRow("no colour") << "rouge"
                               << "000000";
    QTest::newRow("too long") << "#FFFFFFF"
                              << "000000";
}

void TestColourPicker::comesBackUnchanged()
{
    QFETCH(QString, text);
    QFETCH(QString, result);
    QCOMPARE(
        pick(text, [](QDialog *window) { window->findChild<QPushButton *>("Valider")->click(); }), result);
}

void TestColourPicker::cancelled()
{
    QVERIFY(!pick("#123456", [](QDialog *window) { window->findChild<QPushButton *>("Annuler")->click(); }));
    QVERIFY(!pick("#123456",
        [](QDialog *window) { QTest::keyClick(window->findChild<QLineEdit *>("R_Value"), Qt::Key_Escape); }));
}

void TestColourPicker::wrongNumberIsNoObstacleToCancelling()
{
    for (const bool byMouse : { false, true }) {
        QVERIFY(!pick("#123456", [=](QDialog *window) {
            QVERIFY(QTest::qWaitForWindowActive(window));
            auto *field = window->findChild<QLineEdit *>("R_Value");
            field->setFocus();
            field->selectAll();
            QTest::keyClicks(field, "700");
            if (byMouse)
                QTest::mouseClick(window->findChild<QPushButton *>("Annuler"), Qt::LeftButton);
            else
                QTest::keyClick(field, Qt::Key_Escape);
        }));
        QCOMPARE(m_host.errors, QStringList());
    }
}

void TestColourPicker::typing()
{
    const auto result = pick("#102030", [this](QDialog *window) {
        QVERIFY(QTest::qWaitForWindowActive(window));
        auto *field = window->findChild<QLineEdit *>("G_Value");
        const auto *slider = window->findChild<QSlider *>("HScroll_G");
        const auto type = [&](const QString &text) {
            field->setFocus();
            field->selectAll();
            QTest::keyClicks(field, text);
        };
        type("12x4");
        QCOMPARE(field->text(), "124");
        QCOMPARE(slider->value(), 0x20);
        QTest::keyClick(field, Qt::Key_Return); // takes the value and leaves the window open
        QCOMPARE(slider->value(), 124);
        QCOMPARE(window->findChild<QLabel *>("LabelRGB")->text(), "107C30");

        type("256");
        QTest::keyClick(field, Qt::Key_Return);
        QCOMPARE(m_host.errors,
            QStringList("La valeur RGB doit être supérieure ou égale à 0 et inférieure ou égale à 255"));
        QCOMPARE(slider->value(), 124);

        type("77");
        QTest::keyClick(field, Qt::Key_Tab);
        QCOMPARE(slider->value(), 77);

        type("0"); // not confirmed by Enter
        window->findChild<QPushButton *>("Valider")->click();
    });
    QCOMPARE(result, "100030");
}

QTEST_MAIN(TestColourPicker)
#include "tst_colourpicker.moc"
