#include "common/core/settings.h"
#include "common/gui/application/application.h"
#include "common/gui/application/guihost.h"

#include <QAbstractButton>
#include <QBuffer>
#include <QLabel>
#include <QMainWindow>
#include <QMessageBox>
#include <QMouseEvent>
#include <QPushButton>
#include <QScreen>
#include <QSemaphore>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QThread>
#include <QTimer>
#include <stdexcept>

namespace
{

// Answers the next message box as a user would, and remembers how it looked.
struct BoxSeen {
    QString title, text;
    QStringList buttons;
    bool busyPointer = false;

    QTimer poll;

    explicit BoxSeen(std::function<void(QMessageBox &)> answer)
    {
        poll.start(5);
        QObject::connect(&poll, &QTimer::timeout, &poll, [this, answer] {
            auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
            if (!box)
                return;
            poll.stop();
            title = box->windowTitle();
            text = box->text();
            for (QAbstractButton *button : box->buttons())
                buttons << button->text().remove('&');
            buttons.sort(); // their order is the desktop's
            busyPointer = QGuiApplication::overrideCursor();
            answer(*box);
        });
    }
};

auto press(QMessageBox::StandardButton button)
{
    return [=](QMessageBox &box) { box.button(button)->click(); };
}

auto escape()
{
    return [](QMessageBox &box) { QTest::keyClick(&box, Qt::Key_Escape); };
}

// In a row of keys: long enough for the question to be read, and half of that.
const QKeyCombination aPause = Qt::Key_unknown, aMoment = Qt::Key_Sleep;

class FaultyWidget : public QWidget
{
public:
    int paintings = 0;

protected:
    void mousePressEvent(QMouseEvent *) override { throw std::runtime_error("panne"); }
    void paintEvent(QPaintEvent *) override
    {
        ++paintings;
        throw std::runtime_error("peinture");
    }
};

} // namespace

class tst_GuiHost : public QObject
{
    Q_OBJECT

private slots:
    void boxesSpeakFrench();
    void longTextsFitTheScreen();
    void questionAnswers();
    void onlyKeysForTheQuestionAnswer_data();
    void onlyKeysForTheQuestionAnswer();
    void theNextQuestionMeetsTheSameWriter();
    void aHeldKeyAnswersNoSecondBox();
    void enterPressesTheButtonThatHasTheFocus();
    void clickCountsOnceTheBoxWasSeen();
    void theSecondClickOnAClosedWindowGoesToNobody();
    void dialogsInARowShareTheirWindow();
    void statusAndHelpLine();
    void programLivesWhileItWaits();
    void workAsideMayAskAndFail();
    void uncaughtFailureIsToldOnce();
    void aPageScannedAt600DpiCanBeRead();

private:
    QTemporaryDir m_folder;
    IniFile m_settings{ m_folder.filePath("test.ini") };
    GuiHost m_host{ "Programme", "1.0.0", m_settings, m_folder.path() };
};

void tst_GuiHost::boxesSpeakFrench()
{
    const BusyScope busy;
    QVERIFY(QGuiApplication::overrideCursor());

    BoxSeen question(press(QMessageBox::Yes));
    QCOMPARE(AskQuestion("Effacer <b>tout</b> ?"), Answer::Yes);
    QCOMPARE(question.title, "Répondez à la question");
    QCOMPARE(question.text, "Effacer <b>tout</b> ?");
    QCOMPARE(question.buttons, QStringList({ "Annuler", "Non", "Oui" }));
    QVERIFY(!question.busyPointer);

    BoxSeen message(press(QMessageBox::Ok));
    InfoMessage("Terminé.");
    QCOMPARE(message.title, "Un message d'information");

    BoxSeen report(press(QMessageBox::Ok));
    ErrorReport("Écriture impossible", "Disque plein");
    QCOMPARE(report.title, "Error message");
    QCOMPARE(report.text, "Écriture impossible\n\nDisque plein");
    QVERIFY(QGuiApplication::overrideCursor()); // the work goes on

    BoxSeen refusal(press(QMessageBox::Ok));
    m_host.refuseValue("La marge est trop grande.", "Marges");
    QCOMPARE(refusal.title + " : " + refusal.text, "Marges : La marge est trop grande.");
}

void tst_GuiHost::longTextsFitTheScreen()
{
    for (const QString &text : { QString("nom").repeated(300), QString("refusé\n").repeated(300) }) {
        QRect place;
        QString details;
        BoxSeen message([&](QMessageBox &box) {
            place = box.frameGeometry();
            details = box.detailedText();
            box.accept();
        });
        InfoMessage(text);
        QVERIFY(QGuiApplication::primaryScreen()->availableGeometry().contains(place));
        QVERIFY(details == text || message.text.remove(QChar(0x200B)) == text);
    }
}

void tst_GuiHost::onlyKeysForTheQuestionAnswer_data()
{
    QTest::addColumn<QList<QKeyCombination>>("keys");
    QTest::addColumn<std::optional<Answer>>("expected");
    QTest::addColumn<Qt::Key>("opener"); // the key that brings the question up
    using Keys = QList<QKeyCombination>;
    const auto row = [](const char *name, const Keys &keys, std::optional<Answer> expected,
                         Qt::Key opener = Qt::Key_F2) { QTest::newRow(name) << keys << expected << opener; };
    row("letter", { Qt::Key_N }, {});
    row("capital", { Qt::SHIFT | Qt::Key_O }, {});
    row("blank", { Qt::Key_Space }, {});
    row("Enter", { Qt::Key_Return }, Answer::Yes);
    row("Enter of the keypad", { Qt::KeypadModifier | Qt::Key_Enter }, Answer::Yes);
    row("Enter held down from before", {}, {});
    row("Esc", { Qt::Key_Escape }, Answer::Cancel);
    row("Alt and a letter", { Qt::ALT | Qt::Key_N }, Answer::No);
    row("blank behind Tab", { aPause, Qt::Key_Tab, Qt::Key_Space }, Answer::No);
    row("blank behind an arrow", { aPause, Qt::Key_Right, Qt::Key_Space }, Answer::No);
    row("Enter behind Tab", { aPause, Qt::Key_Tab, Qt::Key_Return }, Answer::No);
    row("Enter behind an early Tab", { Qt::Key_Tab, Qt::Key_Return }, {});
    row("late Enter behind an early arrow", { Qt::Key_Right, aPause, Qt::Key_Return }, {});
    row("Enter once more", { Qt::Key_Right, aPause, Qt::Key_Return, aMoment, Qt::Key_Return }, Answer::Yes);
    row("blank in a text behind Tab", { aPause, Qt::Key_Tab, Qt::Key_L, Qt::Key_Space }, {});
    row("the next fields", { aPause, Qt::Key_L, Qt::Key_Tab, Qt::Key_L, Qt::Key_Return }, {});
    row("the next field after a pause",
        { aPause, Qt::Key_L, aPause, Qt::Key_Tab, Qt::Key_Return, aPause, Qt::Key_Tab, Qt::Key_Space }, {});
    row("a letter that names an answer, then an arrow",
        { aPause, Qt::Key_N, aPause, Qt::Key_Right, Qt::Key_Return }, Answer::No);
    row("a word of such letters, then an arrow",
        { aPause, Qt::Key_N, Qt::Key_O, Qt::Key_N, aPause, Qt::Key_Right, Qt::Key_Return }, {});
    row("such a letter twice, then an arrow",
        { aPause, Qt::Key_N, Qt::Key_N, aPause, Qt::Key_Right, Qt::Key_Return }, Answer::No);
    const Keys deletion{ Qt::Key_Delete, aPause, Qt::Key_Right, Qt::Key_Return };
    row("Delete, then an arrow", deletion, {});
    row("Delete a second time, then an arrow", deletion, Answer::No, Qt::Key_Delete);
    row("the letter of the command, then an arrow", { Qt::Key_Q, aPause, Qt::Key_Right, Qt::Key_Return },
        Answer::No, Qt::Key_Q);
    row("a word that begins with it, then an arrow",
        { Qt::Key_Q, Qt::Key_O, aPause, Qt::Key_Right, Qt::Key_Return }, {}, Qt::Key_Q);
    row("a word that ends with it, then an arrow",
        { aPause, Qt::Key_O, Qt::Key_K, aPause, Qt::Key_Right, Qt::Key_Return }, {}, Qt::Key_K);
    row("Tab and a blank in haste",
        { Qt::Key_Tab, Qt::Key_Space, aMoment, Qt::Key_Tab, Qt::Key_Space, aMoment, Qt::Key_Tab,
            Qt::Key_Space, aMoment, Qt::Key_Tab, Qt::Key_Space },
        Answer::No);
    row("a letter, then Esc twice", { Qt::Key_N, aMoment, Qt::Key_Escape, aMoment, Qt::Key_Escape },
        Answer::Cancel);
    row("a correction and Esc", { Qt::Key_Backspace, Qt::Key_Escape }, {});
    row("pasting, Tab and Enter", { aPause, Qt::CTRL | Qt::Key_V, Qt::Key_Tab, Qt::Key_Return }, {});
    row("a letter, then one with Alt", { Qt::Key_L, Qt::ALT | Qt::Key_N }, {});
    row("copying and Enter", { Qt::CTRL | Qt::Key_C, Qt::Key_Return }, Answer::Yes);
    row("Enter once the text has ended", { aPause, Qt::Key_Tab, Qt::Key_L, aPause, Qt::Key_Return },
        Answer::Yes);
}

void tst_GuiHost::onlyKeysForTheQuestionAnswer()
{
    QFETCH(const QList<QKeyCombination>, keys);
    QFETCH(const std::optional<Answer>, expected);
    QFETCH(const Qt::Key, opener);
    QWindow elsewhere;
    elsewhere.resize(9, 9);
    QTest::mouseClick(&elsewhere, Qt::LeftButton); // or the question would belong to the one before
    QTest::keyClick(&elsewhere, opener);
    bool isAnswered = true;
    BoxSeen question([&](QMessageBox &box) {
        QVERIFY(QTest::qWaitForWindowActive(&box)); // for the keys with Alt
        for (const QKeyCombination key : keys) {
            if (key == aPause || key == aMoment)
                QTest::qWait(key == aPause ? 520 : 260);
            else
                QTest::keyClick(box.windowHandle(), key.key(), key.keyboardModifiers());
        }
        QKeyEvent repeated(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier, "\r", true);
        if (keys.isEmpty())
            QApplication::sendEvent(box.windowHandle(), &repeated);
        QTimer::singleShot(200, &box, [&] { // a button that a key presses takes a moment
            isAnswered = false;
            box.reject();
        });
    });
    const Answer answer = AskQuestion("?");
    QCOMPARE(isAnswered, expected.has_value());
    QCOMPARE(answer, expected.value_or(Answer::Cancel));
}

void tst_GuiHost::theNextQuestionMeetsTheSameWriter()
{
    BoxSeen first([](QMessageBox &box) {
        QTest::keyClick(box.windowHandle(), Qt::Key_L);
        box.accept();
    });
    AskQuestion("Fermer ?");
    BoxSeen second([](QMessageBox &box) {
        QTest::qWait(520);
        QTest::keyClick(box.windowHandle(), Qt::Key_Right);
        QTest::keyClick(box.windowHandle(), Qt::Key_Return);
        QTimer::singleShot(200, &box, &QDialog::reject);
    });
    QCOMPARE(AskQuestion("Sauvegarder ?"), Answer::Cancel);
}

// Alt and a letter that stay down have answered the question before.
void tst_GuiHost::aHeldKeyAnswersNoSecondBox()
{
    BoxSeen question([](QMessageBox &box) {
        QVERIFY(QTest::qWaitForWindowActive(&box));
        QTest::simulateEvent(&box, true, Qt::Key_N, Qt::AltModifier, "n", true);
        QTimer::singleShot(200, &box, &QDialog::reject);
    });
    QCOMPARE(AskQuestion("?"), Answer::Cancel);
}

// Without a desktop, and on KDE, Qt would press the default button.
void tst_GuiHost::enterPressesTheButtonThatHasTheFocus()
{
    QDialog dialog;
    QPushButton byDefault(&dialog), chosen(&dialog);
    byDefault.setDefault(true);
    chosen.setAutoDefault(false);
    QSignalSpy defaultClicked(&byDefault, &QPushButton::clicked),
        chosenClicked(&chosen, &QPushButton::clicked);
    dialog.show();
    QTest::keyClick(&chosen, Qt::Key_Return);
    QCOMPARE(chosenClicked.size(), 1);
    QCOMPARE(defaultClicked.size(), 0);
}

// A double-click on "Non" would answer the next question, too.
void tst_GuiHost::clickCountsOnceTheBoxWasSeen()
{
    bool isEarly = false;
    BoxSeen question([&](QMessageBox &box) {
        const QAbstractButton *no = box.button(QMessageBox::No);
        const QPoint place = no->mapTo(&box, no->rect().center());
        QTest::mousePress(box.windowHandle(), Qt::LeftButton, {}, place);
        QTest::qWait(520);
        QTest::mouseRelease(box.windowHandle(), Qt::LeftButton, {}, place);
        isEarly = no->hasFocus() || !box.isVisible();
        QTest::mouseClick(box.windowHandle(), Qt::LeftButton, {}, place);
    });
    QCOMPARE(AskQuestion("?"), Answer::No);
    QVERIFY(!isEarly);
}

// It would choose the record that lies below the window.
void tst_GuiHost::theSecondClickOnAClosedWindowGoesToNobody()
{
    struct Record : QWidget {
        int clicks = 0;
        void mousePressEvent(QMouseEvent *) override { ++clicks; }
        void mouseReleaseEvent(QMouseEvent *) override { ++clicks; }
    } below;
    below.show();
    QVERIFY(QTest::qWaitForWindowExposed(&below));
    const auto click = [](QWidget &window, std::initializer_list<QEvent::Type> events, QPointF place) {
        for (const QEvent::Type type : events) {
            QMouseEvent event(type, place, window.mapToGlobal(place), Qt::LeftButton,
                type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, {});
            QApplication::sendEvent(window.windowHandle(), &event);
        }
    };
    const auto clickBelow = [&](QEvent::Type press) {
        below.clicks = 0;
        click(below, { press, QEvent::MouseButtonRelease }, { 5, 5 });
        return below.clicks;
    };

    BoxSeen question([&](QMessageBox &box) {
        QTest::qWait(520);
        const QAbstractButton *no = box.button(QMessageBox::No);
        QTest::mouseClick(box.windowHandle(), Qt::LeftButton, {}, no->mapTo(&box, no->rect().center()));
    });
    QCOMPARE(AskQuestion("?"), Answer::No);
    QCOMPARE(clickBelow(QEvent::MouseButtonDblClick), 0);
    QCOMPARE(clickBelow(QEvent::MouseButtonPress), 2);

    for (const bool isInside : { true, false }) { // outside, a click only closes the list
        QWidget list(nullptr, Qt::Popup);
        list.resize(50, 50);
        list.show();
        click(list, { QEvent::MouseButtonPress, QEvent::MouseButtonRelease },
            isInside ? QPointF(5, 5) : QPointF(-5, 5));
        list.hide();
        QCOMPARE(clickBelow(QEvent::MouseButtonDblClick) == 0, isInside);
    }
}

void tst_GuiHost::questionAnswers()
{
    BoxSeen no(press(QMessageBox::No));
    QCOMPARE(AskQuestion("?"), Answer::No);
    BoxSeen cancelled(escape());
    QCOMPARE(AskQuestion("?"), Answer::Cancel);
    BoxSeen closed([](QMessageBox &box) { box.close(); });
    QCOMPARE(AskQuestion("?"), Answer::Cancel);
    BoxSeen byDefault([](QMessageBox &box) { QTest::keyClick(&box, Qt::Key_Return); });
    QCOMPARE(AskQuestion("Supprimer ?", Answer::No), Answer::No);
}

// Or the main window would come to the front after the last one, and bury the search that asked them.
void tst_GuiHost::dialogsInARowShareTheirWindow()
{
    QMainWindow main;
    main.show();
    QDialog search(&main);
    search.show();
    search.activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(&search));

    QDialog options(dialogParent());
    options.open();
    QVERIFY(QTest::qWaitForWindowActive(&options));
    options.accept();
    QApplication::setActiveWindow(nullptr); // as under a window manager, for a moment
    QCOMPARE(dialogParent(), &search);
    search.hide();
    QCOMPARE(dialogParent(), &main);
}

void tst_GuiHost::statusAndHelpLine()
{
    QLabel panel;
    m_host.setStatusPanel(&panel);
    {
        BusyScope outer("Lecture");
        m_host.showHelpLine("Aide du bouton");
        QCOMPARE(panel.text(), "Aide du bouton");
        {
            BusyScope inner("Tri");
            QCOMPARE(panel.text(), "Tri");
        }
        QCOMPARE(panel.text(), "Lecture");
    }
    QCOMPARE(panel.text(), "");
}

void tst_GuiHost::programLivesWhileItWaits()
{
    QWidget behind;
    behind.show();
    QVERIFY(QTest::qWaitForWindowActive(&behind));
    int beats = 0;
    bool windowSeen = false;
    QSemaphore seenEnough;
    QTimer heart;
    connect(&heart, &QTimer::timeout, this, [&] {
        ++beats;
        for (QWidget *window : QApplication::topLevelWidgets())
            windowSeen |= window->objectName() == "Lib_AttenteDlg" && window->isVisible()
                && window->findChild<QLabel *>("Label")->text() == "Lecture, patientez";
        if (beats > 10 && windowSeen)
            seenEnough.release();
    });
    heart.start(10);

    const int result = whileWaiting("Lecture, patientez", [&] {
        seenEnough.tryAcquire(1, 20000);
        return 42;
    });
    QCOMPARE(result, 42);
    QVERIFY(beats > 10);
    QVERIFY(windowSeen);
    QTRY_VERIFY(behind.isActiveWindow());
    for (QWidget *window : QApplication::topLevelWidgets())
        QVERIFY(window->objectName() != "Lib_AttenteDlg");
    QVERIFY(!QGuiApplication::overrideCursor());
}

void tst_GuiHost::workAsideMayAskAndFail()
{
    bool covered = false;
    BoxSeen question([&](QMessageBox &box) {
        QTest::qWait(300); // the time after which the wait window comes up
        for (const QWidget *window : QApplication::topLevelWidgets())
            covered |= window->objectName() == "Lib_AttenteDlg" && window->isVisible();
        box.button(QMessageBox::No)->click();
    });
    QCOMPARE(whileWaiting("Import", [] { return AskQuestion("Remplacer ?"); }), Answer::No);
    QVERIFY(!covered);
    QVERIFY_EXCEPTION_THROWN(
        whileWaiting("Import", []() -> int { throw std::runtime_error("panne"); }), std::runtime_error);
    QVERIFY(!QGuiApplication::overrideCursor());
}

void tst_GuiHost::uncaughtFailureIsToldOnce()
{
    FaultyWidget widget;
    widget.setAttribute(Qt::WA_OpaquePaintEvent);
    BoxSeen report(press(QMessageBox::Ok));
    QTest::mouseClick(&widget, Qt::LeftButton);
    QTRY_VERIFY(report.text.endsWith("\n\npanne"));
    QVERIFY(!QApplication::activeModalWidget());

    QTest::ignoreMessage(QtWarningMsg, "Not reported again: peinture");
    BoxSeen painting([&](QMessageBox &box) {
        widget.repaint();
        box.accept();
    });
    widget.show();
    QTRY_VERIFY(widget.paintings > 1);
    QTest::qWait(50);
    QVERIFY(!QApplication::activeModalWidget());
}

void tst_GuiHost::aPageScannedAt600DpiCanBeRead()
{
    QImage page(4960, 7016, QImage::Format_RGB32);
    page.fill(Qt::white);
    QBuffer file;
    QVERIFY(page.save(&file, "PNG"));
    QCOMPARE(QImage::fromData(file.data()).size(), page.size());
}

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    tst_GuiHost test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_guihost.moc"
