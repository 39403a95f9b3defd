#include "common/gui/windowparts/editcommands.h"
#include "common/gui/windowparts/menukeys.h"
#include "common/gui/windowparts/recentfilesmenu.h"
#include "common/gui/windowparts/statuspanels.h"
#include "tests/support/testhost.h"

#include <QAction>
#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QDialog>
#include <QLabel>
#include <QLineEdit>
#include <QMainWindow>
#include <QTest>
#include <QTextEdit>

class TestMainWindowParts : public QObject
{
    Q_OBJECT

    TestHost m_host;

    static bool showFocused(QWidget &widget)
    {
        widget.window()->show();
        widget.activateWindow();
        widget.setFocus();
        return QTest::qWaitForWindowActive(widget.window());
    }

private slots:
    void indicatorsFollowTheirKeys()
    {
        QMainWindow window;
        auto *field = new QLineEdit;
        window.setCentralWidget(field);
        InitPanelAide(window.statusBar());
        QVERIFY(showFocused(*field));
        const auto lit = [&] {
            QStringList names;
            for (const char *name : { "MAJ", "INS", "NUM" })
                if (window.findChild<QLabel *>(name)->isEnabled())
                    names << name;
            return names.join(' ');
        };

        QTest::keyClick(window.windowHandle(), Qt::Key_CapsLock);
        QTest::keyClick(window.windowHandle(), Qt::Key_Insert);
        QTest::keyClick(window.windowHandle(), Qt::Key_Insert, Qt::ShiftModifier);
        QCOMPARE(lit(), "MAJ INS");

        // A real key tells the state of the locks, whatever happened to them in another program.
        QKeyEvent withNumLock(QEvent::KeyPress, Qt::Key_A, {}, 38, 'a', 0x10, "a");
        QApplication::sendEvent(field, &withNumLock);
        QCOMPARE(lit(), "INS NUM");
        QTest::keyClick(field, Qt::Key_NumLock);
        QCOMPARE(lit(), "INS");
    }

    void editCommandsServeEveryEditor()
    {
        QTextEdit rich("un");
        QVERIFY(showFocused(rich));
        SendSelectAll();
        SendCut();
        QCOMPARE(rich.toPlainText(), "");
        SendUndo();
        QCOMPARE(rich.toPlainText(), "un");

        QComboBox box;
        box.setEditable(true);
        QVERIFY(showFocused(box));
        SendPaste();
        SendPaste();
        QCOMPARE(box.currentText(), "unun");

        box.lineEdit()->setReadOnly(true);
        SendSelectAll();
        for (const auto command : { SendCut, SendPaste, SendUndo, SendCopy })
            command();
        QCOMPARE(box.currentText(), "unun");
        QCOMPARE(QApplication::clipboard()->text(), "unun");
    }

    void menuKeysNeverReachAnEditor()
    {
        QMainWindow window;
        auto *field = new QLineEdit("un deux");
        window.setCentralWidget(field);
        int runs = 0;
        QAction *entry = window.addAction("Commande", QKeySequence::SelectAll, this, [&] { ++runs; });
        reserveMenuKeys(&window, { entry });
        QVERIFY(showFocused(*field));
        field->deselect();
        for (const bool enabled : { true, false }) {
            entry->setEnabled(enabled);
            QTest::keyClick(field, Qt::Key_A, Qt::ControlModifier);
            QVERIFY(!field->hasSelectedText());
            QCOMPARE(runs, 1);
        }
    }

    void aCommandThatThereIsNotWritesNoLetter()
    {
        QMainWindow window;
        reserveMenuKeys(&window, {});
        QDialog dialog(&window);
        for (QWidget *place : std::initializer_list<QWidget *>{ &window, &dialog }) {
            auto *field = new QLineEdit("un deux", place);
            QVERIFY(showFocused(*place));
            field->selectAll();
            QTest::keyClick(field, Qt::Key_F, Qt::AltModifier);
            QTest::keyClick(field, Qt::Key_F, Qt::AltModifier | Qt::ShiftModifier);
            QTest::keyClick(field, Qt::Key_5, Qt::ControlModifier | Qt::KeypadModifier);
            QCOMPARE(field->text(), "un deux");
            QTest::keyClick(field, Qt::Key_E, Qt::AltModifier | Qt::ControlModifier); // AltGr
            QCOMPARE(field->text().size(), 1);
        }
    }

    void recentFilesShowTheirAmpersand()
    {
        QAction first, second, separator;
        MajMenuFichierOuvert({ &first, &second }, &separator, { "/R&D/a.tvq" });
        QCOMPARE(first.text(), "&1 /R&&D/a.tvq");
        QCOMPARE(first.data(), "/R&D/a.tvq");
        QVERIFY(first.isVisible() && !second.isVisible() && separator.isVisible());
        MajMenuFichierOuvert({ &first, &second }, &separator, {});
        QVERIFY(!first.isVisible() && !separator.isVisible());
    }
};

QTEST_MAIN(TestMainWindowParts)
#include "tst_mainwindowparts.moc"
