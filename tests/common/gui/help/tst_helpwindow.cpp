#include "common/gui/application/application.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "tests/support/testhost.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QDialog>
#include <QFile>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QStatusTipEvent>
#include <QTest>
#include <QTextBrowser>
#include <QVBoxLayout>
#include <QWindow>

class tst_HelpWindow : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void cleanup();
    void pagesAndLinks();
    void missingPages();
    void anotherFolder();
    void slashHelpsWhereNobodyTypes();
    void topicOfACommand();
    void readableBesideModalDialog();
    void helpLines();
    void theLineOfAFrameComesBack();

private:
    QWidget *window() const
    {
        for (QWidget *widget : QApplication::topLevelWidgets())
            if (widget->objectName() == "HelpWindow" && widget->isVisible())
                return widget;
        return nullptr;
    }
    QString shownPage() const
    {
        return window() ? window()->findChild<QTextBrowser *>()->source().fileName() : QString();
    }

    TestHost m_host;
};

void tst_HelpWindow::initTestCase()
{
    const auto page = [&](const QString &name, const QByteArray &body) {
        QFile file(m_host.folder.filePath(name + ".html"));
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write("<html><head><meta charset='utf-8'><title>" + name.toUtf8() + "</title></head>" + body);
    };
    page("Sommaire", "<a href='Zozi.html'>Zozi</a> <a href='Absent.html'>Absent</a>");
    page("Zozi", "Les feuilles");
    page("Recherche", "Chercher");
}

void tst_HelpWindow::cleanup()
{
    if (window())
        window()->close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    QVERIFY(!window());
    m_host.messages.clear();
}

void tst_HelpWindow::pagesAndLinks()
{
    AfficheAide();
    QCOMPARE(shownPage(), "Sommaire.html");
    auto *browser = window()->findChild<QTextBrowser *>();
    emit browser->anchorClicked(QUrl("Zozi.html"));
    QCOMPARE(shownPage(), "Zozi.html");
    QCOMPARE(window()->windowTitle(), "Aide de Programme - Zozi");
    emit browser->anchorClicked(QUrl("Absent.html"));
    QCOMPARE(shownPage(), "Zozi.html");
    QCOMPARE(m_host.messages, { "Affichage de l'aide impossible, le fichier d'aide : Absent.html" });

    AfficheAide("Recherche"); // the same window
    window()->findChild<QAbstractButton *>("Precedent")->click();
    window()->findChild<QAbstractButton *>("Precedent")->click();
    QCOMPARE(shownPage(), "Sommaire.html");
    window()->findChild<QAbstractButton *>("Suivant")->click();
    QCOMPARE(shownPage(), "Zozi.html");
    QTest::keyClick(browser, Qt::Key_Escape);
    QVERIFY(!window());
}

void tst_HelpWindow::missingPages()
{
    AfficheAide("Inconnu");
    QVERIFY(!window());
    QCOMPARE(m_host.messages,
        { "Affichage de l'aide impossible, le fichier d'aide : " + m_host.folder.filePath("Inconnu.html") });
}

void tst_HelpWindow::anotherFolder()
{
    const QTemporaryDir other;
    QVERIFY(QFile::copy(m_host.folder.filePath("Zozi.html"), other.filePath("Sommaire.html")));
    AfficheAide();
    AfficheAide({}, other.path());
    QCOMPARE(window()->windowTitle(), "Aide de Programme - Zozi");
    window()->findChild<QAbstractButton *>("Sommaire")->click();
    QCOMPARE(window()->windowTitle(), "Aide de Programme - Zozi");
    AfficheAide();
    QCOMPARE(window()->windowTitle(), "Aide de Programme - Sommaire");
    window()->close();

    AfficheAide({}, "");
    QVERIFY(!window());
    QCOMPARE(
        m_host.messages, { "Affichage de l'aide impossible, le fichier d'aide (HELP) est inaccessible." });
}

void tst_HelpWindow::slashHelpsWhereNobodyTypes()
{
    QDialog dialog;
    QVBoxLayout layout(&dialog);
    QLineEdit line;
    QPlainTextEdit text;
    QComboBox typed, chosen;
    typed.setEditable(true);
    chosen.addItems({ "a", "b" });
    QListWidget list;
    list.addItems({ "a", "b" });
    for (QWidget *widget : std::initializer_list<QWidget *>{ &line, &text, &typed, &chosen, &list })
        layout.addWidget(widget);
    setHelpTopic(&dialog, "Recherche");
    dialog.show();
    QVERIFY(QTest::qWaitForWindowActive(&dialog));

    for (QWidget *widget : std::initializer_list<QWidget *>{ &line, &text, &typed }) {
        QTest::keyClick(widget, '/');
        QVERIFY(!window());
        QTest::keyClick(widget, Qt::Key_F1);
        QCOMPARE(shownPage(), "Recherche.html");
        window()->close();
    }
    QCOMPARE(line.text() + text.toPlainText() + typed.currentText(), "///");
    for (QWidget *widget : std::initializer_list<QWidget *>{ &chosen, &list, &dialog }) {
        QTest::keyClick(widget, '/');
        QCOMPARE(shownPage(), "Recherche.html");
        window()->close();
    }

    setHelpTopic(&dialog, "Recherche", "Zozi");
    QTest::keyClick(&list, '/');
    QCOMPARE(shownPage(), "Zozi.html");
    QTest::keyClick(&list, Qt::Key_F1);
    QCOMPARE(shownPage(), "Recherche.html");
}

void tst_HelpWindow::topicOfACommand()
{
    QDialog chooser;
    {
        const HelpTopicScope help("Zozi");
        QTest::keyClick(&chooser, Qt::Key_F1);
        QCOMPARE(shownPage(), "Zozi.html");
    }
    QTest::keyClick(&chooser, Qt::Key_F1);
    QCOMPARE(shownPage(), "Sommaire.html");
}

void tst_HelpWindow::readableBesideModalDialog()
{
    AfficheAide();
    QPointer<QDialog> dialog = new QDialog;
    setHelpTopic(dialog, "Zozi");
    dialog->setModal(true);
    dialog->show();
    QTest::keyClick(dialog, Qt::Key_F1);
    QCOMPARE(shownPage(), "Zozi.html");
    auto *back = window()->findChild<QAbstractButton *>("Precedent");
    // Through the window system, which drops what a modal dialog locks out.
    const QPoint at = back->mapTo(window(), back->rect().center());
    QTest::mouseClick(window()->windowHandle(), Qt::LeftButton, {}, at);
    QCOMPARE(shownPage(), "Sommaire.html");
    delete dialog;
    QCoreApplication::processEvents();
    QCOMPARE(shownPage(), "Sommaire.html"); // the help stays when the dialog goes
}

void tst_HelpWindow::helpLines()
{
    QDialog dialog;
    QVBoxLayout layout(&dialog);
    QLineEdit field;
    field.setStatusTip("Une aide assez longue pour prendre deux lignes dans une petite fenêtre.");
    QLabel panel;
    layout.addWidget(&field);
    layout.addWidget(&panel);
    showHelpLines(&dialog, &panel);
    dialog.resize(200, 100);
    dialog.show();
    const int height = panel.height();
    QVERIFY(height >= 2 * panel.fontMetrics().height());

    const auto hover = [&] {
        QEnterEvent enter({}, {}, {});
        QCoreApplication::sendEvent(&field, &enter);
        const QString shown = panel.text();
        QCoreApplication::processEvents();
        QEvent leave(QEvent::Leave);
        QCoreApplication::sendEvent(&field, &leave);
        return shown;
    };
    QCOMPARE(hover(), field.statusTip());
    QCOMPARE(panel.height(), height);
    QCOMPARE(panel.text(), "");
    setHelpLinesShown(false);
    QCOMPARE(hover(), "");
    QVERIFY(!panel.isVisible());
    setHelpLinesShown(true);
    QVERIFY(panel.isVisible());

    dialog.resize(900, dialog.height()); // wide enough for one line
    QTRY_VERIFY(panel.height() < height);

    const int oneLine = panel.minimumHeight();
    dialog.setMinimumWidth(800);
    dialog.windowHandle()->resize(100, 30); // as a window manager may report it for a moment
    QCoreApplication::processEvents();
    QCOMPARE(panel.minimumHeight(), oneLine);
}

void tst_HelpWindow::theLineOfAFrameComesBack()
{
    QDialog dialog;
    QLabel panel(&dialog);
    QWidget frame(&dialog), button(&frame);
    auto *going = new QWidget(&dialog);
    frame.setStatusTip("Zone de saisie");
    button.setStatusTip("Affiche l'image");
    showHelpLines(&dialog, &panel);
    const auto lineAfter = [&](QEvent &&event, QWidget &widget) {
        QCoreApplication::sendEvent(&widget, &event);
        return panel.text();
    };
    QCOMPARE(lineAfter(QEnterEvent({}, {}, {}), frame), frame.statusTip());
    QCOMPARE(lineAfter(QEnterEvent({}, {}, {}), button), button.statusTip());
    QCOMPARE(lineAfter(QEvent(QEvent::Leave), button), frame.statusTip());
    QCOMPARE(lineAfter(QEvent(QEvent::Leave), frame), "");

    // A window that closes below the mouse.
    const auto *inner = new QWidget(going);
    connect(inner, &QObject::destroyed, &dialog, [&] { lineAfter(QStatusTipEvent({}), frame); });
    delete going;
}

int main(int argc, char *argv[])
{
    Application application(argc, argv);
    tst_HelpWindow test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_helpwindow.moc"
