#pragma once

#include "common/core/files.h"
#include "common/core/textencoding.h"
#include "tests/support/testhost.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAction>
#include <QApplication>
#include <QComboBox>
#include <QContextMenuEvent>
#include <QDialog>
#include <QPointer>
#include <QTest>
#include <QTimer>
#include <deque>
#include <functional>

// Drives a program through its real main window, as a user does. `host` holds the answers to its questions
// and choosers, and what it said. Its files and settings go with it. A dialog that no inDialog() expects
// fails the test, and so does one that was expected and has not come by the driver's end, which is that of
// the test or its cleanup().
class ProgramDriver
{
public:
    ProgramDriver()
    {
        QObject::connect(&m_poll, &QTimer::timeout, &m_poll, [this] { meetDialog(); });
        m_poll.start(10);
    }
    ~ProgramDriver()
    {
        if (!allDialogsMet() && !QTest::currentTestFailed())
            QFAIL("An expected dialog did not come");
    }

    TestHost host;

    QString path(const QString &file) const { return host.folder.filePath(file); }
    QString fileText(const QString &file)
    {
        const Result<QByteArray> bytes = readFile(path(file));
        return bytes ? decodeText(*bytes) : "<missing>";
    }

    // A control or action by its name, in the dialog in front, the main window or another that is open.
    // "MemoForm/Ajouter" is the one inside of MemoForm.
    template <class Control = QWidget> Control *find(const QString &name)
    {
        QWidgetList windows = QApplication::topLevelWidgets();
        if (m_mainWindow)
            windows.prepend(m_mainWindow);
        if (QWidget *modal = QApplication::activeModalWidget())
            windows.prepend(modal);
        const QString outer = name.section('/', 0, -2);
        const QString inner = name.section('/', -1);
        for (QWidget *window : windows) {
            QWidget *place = outer.isEmpty() || window->objectName() == outer
                ? window
                : window->findChild<QWidget *>(outer);
            if (Control *found = place ? place->findChild<Control *>(inner) : nullptr)
                return found;
        }
        return nullptr;
    }

    // A button that can be pressed, or a menu entry that can be chosen. False when it is missing, hidden or
    // disabled.
    bool click(const QString &name)
    {
        if (auto *action = find<QAction>(name)) {
            const bool offered = action->isVisible() && action->isEnabled();
            if (offered)
                action->trigger();
            return offered;
        }
        auto *button = find<QAbstractButton>(name);
        if (!button || !button->isVisible() || !button->isEnabled())
            return false;
        button->click();
        QApplication::processEvents();
        return true;
    }

    // Types over what a field holds, any letter included. False when nobody could.
    bool fill(const QString &name, const QString &text)
    {
        QWidget *field = find(name);
        if (!field || !field->isVisible() || !field->isEnabled())
            return false;
        field->setFocus();
        QTest::keyClick(field, Qt::Key_A, Qt::ControlModifier);
        QTest::keyClick(field, Qt::Key_Delete);
        for (const QChar letter : text) {
            QKeyEvent press(QEvent::KeyPress, letter == '\n' ? Qt::Key_Return : 0, Qt::NoModifier, letter);
            QApplication::sendEvent(field, &press);
        }
        return true;
    }

    // Of a list or a drop-down list.
    QStringList rows(const QString &name)
    {
        const auto *box = find<QComboBox>(name);
        const QAbstractItemModel *model = box ? box->model() : find<QAbstractItemView>(name)->model();
        QStringList texts;
        for (int row = 0; row < model->rowCount(); ++row)
            texts << model->index(row, 0).data().toString();
        return texts;
    }
    void clickRow(const QString &name, int row)
    {
        auto *view = find<QAbstractItemView>(name);
        QTest::mouseClick(
            view->viewport(), Qt::LeftButton, {}, view->visualRect(view->model()->index(row, 0)).center());
    }
    static void rightClick(QWidget &target, const QPoint &place)
    {
        QContextMenuEvent event(QContextMenuEvent::Mouse, place, target.mapToGlobal(place));
        QApplication::sendEvent(&target, &event);
    }

    // What the user does in the next dialog that comes up; several are met in turn. The dialog closes
    // by it, or else after it.
    void inDialog(std::function<void(QDialog &)> act) { m_acts.push_back(std::move(act)); }
    bool allDialogsMet() const { return m_acts.empty(); }

    // What happens on the main thread while a worker thread has the documents or the base.
    static void duringWork(const std::function<void()> &act)
    {
        runAside({}, [&] { QMetaObject::invokeMethod(qApp, act, Qt::BlockingQueuedConnection); });
    }

protected:
    // Each time that the program has made its main window.
    void showMainWindow(QWidget &window)
    {
        m_mainWindow = &window;
        window.show();
        window.activateWindow();
        QApplication::processEvents();
    }

private:
    void meetDialog()
    {
        auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        if (!dialog || !dialog->isVisible() || dialog->property("met").toBool())
            return;
        dialog->setProperty("met", true);
        std::function<void(QDialog &)> act = [](QDialog &unexpected) {
            QFAIL(qPrintable("Nobody expected the dialog " + unexpected.objectName()));
        };
        if (!m_acts.empty()) {
            act = m_acts.front();
            m_acts.pop_front();
        }
        // Not from this timer itself: it stands still while the act opens a further dialog.
        QTimer::singleShot(0, dialog, [act, dialog = QPointer<QDialog>(dialog)] {
            act(*dialog);
            if (dialog && dialog->isVisible()) // a check failed half-way
                dialog->reject();
            if (dialog && dialog->isVisible()) // it asks before it closes, and nobody answers any more
                dialog->done(QDialog::Rejected);
        });
    }

    QPointer<QWidget> m_mainWindow;
    std::deque<std::function<void(QDialog &)>> m_acts;
    QTimer m_poll;
};
