#pragma once

#include "velmo/core/session.h"

#include <QHash>
#include <QMainWindow>
#include <memory>

class QLabel;
class QMdiSubWindow;
class QMenu;
class QRadioButton;

namespace Ui {
class MainForm;
}

namespace velmo {

class DocumentWindow;

// The main window: menus, toolbar, the three kinds and the document windows. It decides little; commands
// go to the session or to the document window that serves them.
class MainForm : public QMainWindow
{
    Q_OBJECT

public:
    explicit MainForm(Session &session);
    ~MainForm() override;

    // The status line's own text; help lines lie over it while the mouse is on something.
    void showStatus(const QString &text);

    DocumentWindow *window(Kind kind) const;

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    void connectMenus();
    void connectSession();
    void run(QAction *action, const std::function<void()> &command);
    void updateCommands();
    void updateRecentFiles(Kind kind);
    void listWindows();

    void openWindow(Kind kind);
    void closeWindow(Kind kind);
    void showWindow(Kind kind);
    void selectKind(Kind kind);
    void keepPlaces();

    std::unique_ptr<Ui::MainForm> m_ui;
    Session &m_session;
    QLabel *m_message;
    std::array<DocumentWindow *, 3> m_windows{};
    std::array<QList<QAction *>, 3> m_recentActions;
};

} // namespace velmo
