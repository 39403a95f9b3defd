#include "tarnel/shell/commands.h"

#include "common/gui/application/afterevent.h"
#include "tarnel/docwindow/workspace.h"

#include <QAction>

namespace tarnel
{

Commands::Commands(Workspace &workspace)
    : m_workspace(workspace)
{
    connect(&workspace, &Workspace::commandsChanged, this, &Commands::update);
}

void Commands::bind(QAction *action, std::function<void()> run, Test applies)
{
    if (!applies)
        applies = [] { return true; };
    const auto runWithTitle = [this, run = std::move(run)] {
        if (finishTitle())
            run();
    };
    connectAction(action, runWithTitle, std::move(applies));
}

void Commands::bindWorkspace(QAction *action, std::function<void(Workspace &)> run, Test applies)
{
    bind(
        action, [this, run = std::move(run)] { run(m_workspace); }, std::move(applies));
}

void Commands::bindWindow(QAction *action, std::function<void(EditionForm &)> run, WindowTest applies)
{
    bind(
        action, [this, run = std::move(run)] { run(*m_workspace.activeWindow()); },
        inActiveWindow(std::move(applies)));
}

void Commands::bindEdit(QAction *action, std::function<void()> run)
{
    connectAction(action, std::move(run), inActiveWindow({}));
}

void Commands::enableWhen(QAction *action, WindowTest applies)
{
    m_enabled.emplace_back(action, inActiveWindow(std::move(applies)));
}

void Commands::checkWhen(QAction *action, WindowTest checked)
{
    m_checked.emplace_back(action, inActiveWindow(std::move(checked)));
}

void Commands::update()
{
    for (const auto &[action, applies] : m_enabled)
        action->setEnabled(applies());
    for (const auto &[action, checked] : m_checked)
        action->setChecked(checked());
}

void Commands::connectAction(QAction *action, std::function<void()> run, Test applies)
{
    m_enabled.emplace_back(action, applies);
    const auto runNow = [this, run = std::move(run), applies = std::move(applies)] {
        if (applies())
            run();
        update();
    };
    connect(action, &QAction::triggered, this, [this, runNow] { runAfterCommand(this, runNow); });
}

bool Commands::finishTitle() const
{
    const EditionForm *window = m_workspace.activeWindow();
    return !window || window->treeView().finishTitle();
}

Commands::Test Commands::inActiveWindow(WindowTest test) const
{
    return [this, test = std::move(test)] {
        EditionForm *window = m_workspace.activeWindow();
        return window && (!test || test(*window));
    };
}

} // namespace tarnel
