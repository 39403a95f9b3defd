#include "common/core/settings.h"
#include "common/gui/application/application.h"
#include "common/gui/application/guihost.h"
#include "common/gui/widgets/plaintextedit.h"
#include "common/gui/widgets/richtextedit.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialog>
#include <QGroupBox>
#include <QLineEdit>
#include <QMenu>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QToolButton>
#include <QVBoxLayout>
#include <cstdio>

// On a display of its own, as under Xfce: Qt knows the habits of a desktop only there.
class tst_DialogKeys : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        if (QGuiApplication::platformName() != "xcb")
            QSKIP("Xvfb is not installed");
    }
    void enterBelongsToTheDefaultButton_data();
    void enterBelongsToTheDefaultButton();
    void commandsOfOtherProgramsDeleteNoText();
    void redoesAtEitherKey();
    void aRightClickOpensAMenuAndChoosesNothing_data();
    void aRightClickOpensAMenuAndChoosesNothing();

private:
    QTemporaryDir m_folder;
    IniFile m_settings{ m_folder.filePath("test.ini") };
    GuiHost m_host{ "Programme", "1.0.0", m_settings, m_folder.path() };
};

void tst_DialogKeys::enterBelongsToTheDefaultButton_data()
{
    QTest::addColumn<QString>("focus");
    QTest::addColumn<QString>("pressed");
    for (const char *name : { "option", "box", "page", "closed list", "group", "line in the group" })
        QTest::newRow(name) << name << "default";
    QTest::newRow("button") << "button"
                            << "button";
    QTest::newRow("text") << "text"
                          << "";
}

void tst_DialogKeys::enterBelongsToTheDefaultButton()
{
    QFETCH(const QString, focus);
    QDialog dialog;
    auto *layout = new QVBoxLayout(&dialog);
    QString pressed;
    const auto add = [](QLayout *where, QWidget *widget, const QString &name) {
        widget->setObjectName(name);
        where->addWidget(widget);
    };
    for (const char *name : { "default", "button" }) {
        auto *button = new QPushButton(name);
        add(layout, button, name);
        connect(button, &QPushButton::clicked, this, [&pressed, name] { pressed += name; });
    }
    dialog.findChild<QPushButton *>("default")->setDefault(true);
    auto *group = new QGroupBox("group");
    group->setCheckable(true);
    add(layout, group, "group");
    auto *inside = new QVBoxLayout(group);
    add(inside, new QLineEdit, "line in the group");
    add(inside, new QRadioButton("option"), "option");
    add(layout, new QCheckBox("box"), "box");
    add(layout, new QPlainTextEdit, "text");
    auto *page = new QToolButton;
    page->setCheckable(true);
    page->setFocusPolicy(Qt::StrongFocus);
    add(layout, page, "page");
    auto *list = new QComboBox;
    list->addItems({ "un", "deux" });
    add(layout, list, "closed list");
    dialog.show();

    QTest::keyClick(dialog.findChild<QWidget *>(focus), Qt::Key_Return);
    QTEST(pressed, "pressed");
    QVERIFY(group->isChecked() && !dialog.findChild<QCheckBox *>()->isChecked());
    QVERIFY(!dialog.findChild<QRadioButton *>()->isChecked() && !page->isChecked());

    list->showPopup();
    QTest::keyClick(QApplication::activePopupWidget()->windowHandle(), Qt::Key_Down);
    QTest::keyClick(QApplication::activePopupWidget()->windowHandle(), Qt::Key_Return);
    QCOMPARE(list->currentText(), "deux");
    QTEST(pressed, "pressed");
}

void tst_DialogKeys::commandsOfOtherProgramsDeleteNoText()
{
    PlainTextEdit plain;
    plain.setPlainText("un deux");
    RichTextEdit rich;
    rich.setPlainText("un deux");
    for (const Qt::Key key : { Qt::Key_D, Qt::Key_K })
        QTest::keyClick(&plain, key, Qt::ControlModifier);
    QTest::keyClick(&rich, Qt::Key_D, Qt::ControlModifier);
    QCOMPARE(plain.toPlainText() + rich.toPlainText(), "un deuxun deux");
}

void tst_DialogKeys::redoesAtEitherKey()
{
    PlainTextEdit plain;
    RichTextEdit rich;
    QLineEdit line;
    QComboBox box;
    box.setEditable(true);
    const QKeyCombination redo[] = { Qt::CTRL | Qt::Key_Y, Qt::CTRL | Qt::SHIFT | Qt::Key_Z };
    for (QWidget *editor : std::initializer_list<QWidget *>{ &plain, &rich, &line, &box }) {
        QTest::keyClick(editor, 'a');
        for (const QKeyCombination key : redo) {
            QTest::keyClick(editor, Qt::Key_Z, Qt::ControlModifier);
            QTest::keyClick(editor, key.key(), key.keyboardModifiers());
        }
    }
    QCOMPARE(plain.toPlainText() + rich.toPlainText() + line.text() + box.currentText(), "aaaa");
}

void tst_DialogKeys::aRightClickOpensAMenuAndChoosesNothing_data()
{
    QTest::addColumn<int>("moved");
    QTest::addColumn<bool>("chooses");
    QTest::newRow("the hand trembles") << QApplication::startDragDistance() + 2 << false;
    QTest::newRow("dragged to the entry") << 3 * QApplication::startDragDistance() << true;
}

void tst_DialogKeys::aRightClickOpensAMenuAndChoosesNothing()
{
    QFETCH(const int, moved);
    QWidget window;
    window.setContextMenuPolicy(Qt::CustomContextMenu);
    QMenu menu;
    QSignalSpy chosen(menu.addAction("Couper un chapitre"), &QAction::triggered);
    connect(&window, &QWidget::customContextMenuRequested, &menu,
        [&](const QPoint &place) { menu.popup(window.mapToGlobal(place)); });
    window.resize(200, 200);
    window.show();
    QVERIFY(QTest::qWaitForWindowExposed(&window));
    const QPoint place(20, 20);
    QTest::mousePress(window.windowHandle(), Qt::RightButton, {}, place);
    QTRY_VERIFY(menu.isVisible());
    const QPoint later = menu.mapFromGlobal(window.mapToGlobal(place + QPoint(moved, 5)));
    QTest::mouseEvent(QTest::MouseMove, menu.windowHandle(), Qt::RightButton, {}, later);
    QTest::mouseRelease(menu.windowHandle(), Qt::RightButton, {}, later);
    if (menu.isVisible()) // and once more
        QTest::mouseClick(menu.windowHandle(), Qt::RightButton, {}, later);
    QTEST(chosen.count() == 1, "chooses");
    QTEST(!menu.isVisible(), "chooses");
    menu.hide();
}

int main(int argc, char *argv[])
{
    // The display ends with this process, however that ends.
    std::FILE *server
        = popen("exec setpriv --pdeathsig TERM Xvfb -displayfd 1 -nolisten tcp 2>/dev/null", "r");
    if (int display = 0; server && std::fscanf(server, "%d", &display) == 1) {
        qputenv("DISPLAY", ':' + QByteArray::number(display));
        qputenv("QT_QPA_PLATFORM", "xcb");
        qputenv("XDG_CURRENT_DESKTOP", "XFCE");
    }
    Application application(argc, argv);
    tst_DialogKeys test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_dialogkeys.moc"
