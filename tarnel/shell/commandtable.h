#pragma once

namespace tarnel
{

class Commands;
class Workspace;
struct ToolbarDocument;
struct ToolbarGeneral;

namespace Ui
{
class MainForm;
}

// The main window's menu entries and buttons, with what they act on.
struct Actions {
    const Ui::MainForm &menus;
    const ToolbarGeneral &general;
    const ToolbarDocument &tools;
    Workspace &workspace;
};

// Tells `commands` what each of them runs, and when it applies.
void bindCommands(Commands &commands, const Actions &actions);

} // namespace tarnel
