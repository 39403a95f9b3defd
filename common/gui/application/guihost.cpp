#include "common/gui/application/guihost.h"

#include "common/gui/application/waitwindow.h"
#include "common/gui/dialogs/dialogkeys.h"
#include "common/gui/help/helpwindow.h"

#include <QApplication>
#include <QLabel>
#include <QMainWindow>
#include <QMessageBox>

namespace
{

constexpr QChar breakHere(0x200B); // a blank without width

GuiHost *theHost = nullptr;
QPointer<WaitWindow> waitWindow;
QString waitText;
int dialogs = 0; // that ask something in the middle of the work

void refreshWaitWindow()
{
    if (waitText.isEmpty()) {
        delete waitWindow;
    } else if (dialogs == 0) {
        if (!waitWindow)
            waitWindow = new WaitWindow(dialogParent());
        waitWindow->say(waitText);
    } else if (waitWindow) {
        waitWindow->hide();
    }
}

QMessageBox::StandardButton buttonOf(Answer answer)
{
    switch (answer) {
    case Answer::Yes:
        return QMessageBox::Yes;
    case Answer::No:
        return QMessageBox::No;
    case Answer::Cancel:
        break;
    }
    return QMessageBox::Cancel;
}

int showBox(QMessageBox::Icon icon, const QString &title, const QString &text,
    QMessageBox::StandardButtons buttons, QMessageBox::StandardButton byDefault)
{
    const DialogPause pause;
    QApplication::beep();
    const QString shown = shownText(text);
    QMessageBox box(icon, title, shown, buttons, dialogParent());
    box.setTextFormat(Qt::PlainText);
    if (QString(shown).remove(breakHere) != text)
        box.setDetailedText(text);
    box.setDefaultButton(byDefault);
    return box.exec();
}

} // namespace

GuiHost::GuiHost(const QString &title, const QString &version, IniFile &settings, const QString &helpFolder)
    : m_title(title)
    , m_version(version)
    , m_helpFolder(helpFolder)
    , m_settings(settings)
{
    theHost = this;
    install(this);
    installHelpKeys();
    installDialogKeys();
}

GuiHost::~GuiHost()
{
    delete waitWindow;
    theHost = nullptr;
    install(nullptr);
}

GuiHost &GuiHost::current()
{
    Q_ASSERT_X(theHost, "GuiHost", "the program makes its host before its windows");
    return *theHost;
}

void GuiHost::setStatusPanel(QLabel *panel)
{
    m_statusPanel = panel;
    panel->setSizePolicy(QSizePolicy::Ignored, panel->sizePolicy().verticalPolicy());
    panel->setTextFormat(Qt::PlainText);
    refreshStatusPanel();
}

void GuiHost::showHelpLine(const QString &text)
{
    m_helpLine = text;
    refreshStatusPanel();
}

void GuiHost::showStatus(const QString &text)
{
    m_status = text;
    m_helpLine.clear(); // what the program does now matters more than what the mouse passed over
    refreshStatusPanel();
    if (m_statusPanel)
        m_statusPanel->repaint(); // the work that it tells of begins at once
}

void GuiHost::refreshStatusPanel()
{
    if (m_statusPanel)
        m_statusPanel->setText(m_helpLine.isEmpty() ? m_status : m_helpLine);
}

void GuiHost::inform(const QString &text, const QString &title)
{
    showBox(QMessageBox::Information, title, text, QMessageBox::Ok, QMessageBox::Ok);
}

void GuiHost::reportError(const QString &text)
{
    showBox(QMessageBox::Critical, "Error message", text, QMessageBox::Ok, QMessageBox::Ok);
}

void GuiHost::refuseValue(const QString &text, const QString &title)
{
    showBox(QMessageBox::Critical, title, text, QMessageBox::Ok, QMessageBox::Ok);
}

Answer GuiHost::ask(const QString &text, const QString &title, Answer byDefault)
{
    const int button = showBox(QMessageBox::Question, title, text,
        QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, buttonOf(byDefault));
    return button == QMessageBox::Yes ? Answer::Yes : button == QMessageBox::No ? Answer::No : Answer::Cancel;
}

void GuiHost::showBusy(bool busy)
{
    if (busy)
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    else
        QGuiApplication::restoreOverrideCursor();
}

void GuiHost::showWaiting(const QString &text)
{
    waitText = text;
    refreshWaitWindow();
}

QString shownText(const QString &text)
{
    constexpr int longestWord = 40, mostLines = 20, mostCharacters = 1200;
    QString shown;
    int word = 0, lines = 1;
    for (const QChar character : text) {
        const bool endsWord = character.isSpace() || character == '/' || character == '-';
        word = endsWord ? 0 : word + 1;
        lines += character == '\n';
        if (lines > mostLines || (shown.size() > mostCharacters && !character.isLowSurrogate()))
            return shown + (character == '\n' ? "\n..." : "...");
        if (word > longestWord && !character.isLowSurrogate() && !character.isMark()) {
            shown += breakHere;
            word = 1;
        }
        shown += character;
    }
    return shown;
}

QWidget *dialogParent()
{
    if (QWidget *modal = QApplication::activeModalWidget())
        return modal;
    // Between two dialogs in a row no window is active: the second belongs where the first did.
    static QPointer<QWidget> last;
    if (QWidget *active = QApplication::activeWindow(); active && active->isVisible())
        last = active;
    if (last && last->isVisible() && !last->isMinimized())
        return last;
    for (QWidget *window : QApplication::topLevelWidgets())
        if (window->isVisible() && qobject_cast<QMainWindow *>(window))
            return window;
    return nullptr;
}

DialogPause::DialogPause()
{
    for (; QGuiApplication::overrideCursor(); ++m_pointers)
        QGuiApplication::restoreOverrideCursor();
    ++dialogs;
    refreshWaitWindow();
}

DialogPause::~DialogPause()
{
    for (; m_pointers > 0; --m_pointers)
        QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    --dialogs;
    refreshWaitWindow();
}
