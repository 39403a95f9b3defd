#pragma once

#include "common/core/host.h"

#include <QPointer>

class QLabel;
class QWidget;

// The host of a program with windows, installed for as long as it lives.
class GuiHost : public Host
{
public:
    GuiHost(const QString &title, const QString &version, IniFile &settings, const QString &helpFolder);
    ~GuiHost() override;
    static GuiHost &current();

    // The panel "Msg" of the main window shows the status texts from now on, and the help lines of the
    // document windows above them. The panel never makes its window wider.
    void setStatusPanel(QLabel *panel);
    void showHelpLine(const QString &text);

    QString programTitle() const override { return m_title; }
    QString programVersion() const override { return m_version; }
    QString helpFolder() const override { return m_helpFolder; }
    IniFile &settings() override { return m_settings; }

    void inform(const QString &text, const QString &title) override;
    void reportError(const QString &text) override;
    Answer ask(const QString &text, const QString &title, Answer byDefault) override;
    QString chooseFile(const FileQuestion &question) override;
    QString chooseFolder(const QString &prompt, const QString &start) override;
    std::optional<QString> askText(const QString &prompt, const QString &text) override;
    std::optional<int> askChoice(const QString &prompt, const QStringList &options, int initial) override;

    // An error message box with a title of its own, for a value that a dialog does not take.
    virtual void refuseValue(const QString &text, const QString &title);

    void showStatus(const QString &text) override;
    void showBusy(bool busy) override;
    void showWaiting(const QString &text) override;

private:
    void refreshStatusPanel();

    QString m_title, m_version, m_helpFolder;
    IniFile &m_settings;
    QPointer<QLabel> m_statusPanel;
    QString m_status, m_helpLine;
};

// The text as a dialog can show it: names that are longer than a line may break inside, and what would not
// fit on the screen ends with "...".
QString shownText(const QString &text);

// The window that a new dialog belongs to: the one the user is working in.
QWidget *dialogParent();

// While a dialog asks something in the middle of busy work: the normal pointer, and no wait window in front.
class DialogPause
{
public:
    DialogPause();
    ~DialogPause();
    DialogPause(const DialogPause &) = delete;
    DialogPause &operator=(const DialogPause &) = delete;

private:
    int m_pointers = 0;
};
