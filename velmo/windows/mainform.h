#pragma once

#include "common/gui/windowparts/windowplace.h"
#include "velmo/core/session.h"

#include <QMainWindow>
#include <memory>

class QLabel;
class QMdiSubWindow;

namespace Ui
{
class MainForm;
}

namespace velmo
{

class DocumentWindow;
enum class Command;

// The main window: menus, toolbar, the three kinds and the document windows. It decides little; commands
// go to the session or to the document window that serves them.
class MainForm : public QMainWindow
{
    Q_OBJECT

public:
    explicit MainForm(Session &session);
    ~MainForm() override;

    DocumentWindow *window(Kind kind) const;

    // The user logs out of the desktop: the same as Quitter. False when work would be lost.
    bool endSession(bool mayAsk);

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    void connectMenus();
    void connectWindowMenu();
    void minimizeWindow();
    void connectServedEntries();
    std::vector<std::pair<QAction *, Command>> servedEntries() const;
    void connectToolbar();
    void connectTools();
    void connectSession();
    void run(QAction *action, const std::function<void()> &command);
    void updateCommands();
    void updateRecentFiles(Kind kind);
    void listWindows();

    void openWindow(Kind kind);
    void closeWindow(Kind kind);
    void bringToFront(Kind kind);
    void showKind(Kind kind);
    void selectKind(Kind kind);
    void applyOptions();
    void keepPlaces();
    QMdiSubWindow *frame(Kind kind) const;

    std::unique_ptr<Ui::MainForm> m_ui;
    Session &m_session;
    QLabel *m_message;
    QMenu *m_editMenu; // a document window's, under the right button
    WindowPlace m_place;
    std::array<DocumentWindow *, 3> m_windows{};
    std::array<std::unique_ptr<WindowPlace>, 3> m_places;
    std::array<QList<QAction *>, 3> m_recentActions;
};

} // namespace velmo
