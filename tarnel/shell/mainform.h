#pragma once

#include "common/gui/windowparts/windowplace.h"
#include "tarnel/docwindow/workspace.h"
#include "tarnel/shell/commands.h"

#include <QMainWindow>

namespace tarnel
{

struct ToolbarDocument;
struct ToolbarGeneral;

namespace Ui
{
class MainForm;
}

// The menus, the toolbars and the status bar around the Document windows. What the commands do stands in
// commandtable.cpp.
class MainForm : public QMainWindow
{
    Q_OBJECT

public:
    explicit MainForm(Session &session);
    ~MainForm() override;

    Workspace &workspace() { return m_workspace; }

    // The user logs out of the desktop: everything is stored as when quitting, but nothing closes, since
    // another program may still stop the logout. False stops it.
    bool prepareSessionEnd(bool mayAsk);

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    void addRecentBases();
    void setUpCommands();
    void addContextMenus(EditionForm &window);
    void showCaption();
    void showRecentBases();
    void showMenusOfWindow();
    void showMenusOfTab();
    void listWindows();
    void saveSettings();

    std::unique_ptr<Ui::MainForm> m_ui;
    Session &m_session;
    Workspace m_workspace;
    Commands m_commands;
    ToolbarGeneral *m_general;
    ToolbarDocument *m_tools;
    WindowPlace m_place;
    QList<QAction *> m_recentBases, m_windowList;
    QAction *m_recentSeparator = nullptr;
};

} // namespace tarnel
