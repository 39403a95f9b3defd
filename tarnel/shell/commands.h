#pragma once

#include <QObject>
#include <functional>
#include <vector>

class QAction;

namespace tarnel
{

class EditionForm;
class Workspace;

// Ties menu entries and toolbar buttons to what they run and to when they apply. The tests are asked after
// every command and every key, so they must be cheap and never read the base.
class Commands : public QObject
{
public:
    using Test = std::function<bool()>;
    using WindowTest = std::function<bool(EditionForm &)>;

    explicit Commands(Workspace &workspace);

    // Without a test the command always applies. It finds the title that was being typed in the tree stored,
    // and does not run when that fails.
    void bind(QAction *action, std::function<void()> run, Test applies = {});
    void bindWorkspace(QAction *action, std::function<void(Workspace &)> run, Test applies = {});
    // A command on the Document window in front; without one it is disabled.
    void bindWindow(QAction *action, std::function<void(EditionForm &)> run, WindowTest applies = {});
    // An edit of the field that has the focus, which may be that of a title.
    void bindEdit(QAction *action, std::function<void()> run);
    // For a sub-menu, which runs nothing itself.
    void enableWhen(QAction *action, WindowTest applies);
    // For a button that stays pressed.
    void checkWhen(QAction *action, WindowTest checked);

    void update();

private:
    void connectAction(QAction *action, std::function<void()> run, Test applies);
    bool finishTitle() const;
    Test inActiveWindow(WindowTest test) const;

    Workspace &m_workspace;
    std::vector<std::pair<QAction *, Test>> m_enabled, m_checked;
};

} // namespace tarnel
