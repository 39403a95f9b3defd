#include "common/gui/windows/systeminfowindow.h"

#include "common/core/desktop/programs.h"
#include "common/core/desktop/systeminfo.h"
#include "common/core/host.h"
#include "common/gui/windowparts/modeless.h"
#include "ui_systeminfowindow.h"

#include <QDialog>
#include <QPointer>

namespace
{

class SystemInfoWindow : public QDialog
{
public:
    SystemInfoWindow();

private:
    void AfficheProcess();

    Ui::Lib_SystemWinInfo m_ui;
};

SystemInfoWindow::SystemInfoWindow()
{
    setAttribute(Qt::WA_DeleteOnClose);
    m_ui.setupUi(this);
    const SystemInfo info = systemInfo();
    const auto show = [](QLabel *label, const QString &fact) {
        if (!fact.isEmpty())
            label->setText(fact);
    };
    show(m_ui.LabelInfo_0, info.programFolder);
    show(m_ui.LabelInfo_1, info.settingsFolder);
    show(m_ui.LabelInfo_2, info.physicalMemory);
    show(m_ui.LabelInfo_3, info.virtualMemory);
    show(m_ui.LabelInfo_4, info.processor);
    show(m_ui.LabelInfo_5, info.system);
    show(m_ui.LabelInfo_7, info.version);
    AfficheProcess();
    connect(m_ui.AfficheProcess, &QPushButton::clicked, this, &SystemInfoWindow::AfficheProcess);

    m_ui.CommandMSInfo->setVisible(hasDesktopProgram(DesktopProgram::SystemMonitor));
    connect(m_ui.CommandMSInfo, &QToolButton::clicked, this, [] {
        const BusyScope busy;
        if (const Outcome started = startDesktopProgram(DesktopProgram::SystemMonitor); !started)
            InfoMessage(
                "Les informations système ne sont pas disponibles actuellement\n\n" + started.reason());
    });
}

void SystemInfoWindow::AfficheProcess()
{
    m_ui.ListProcess->clear();
    m_ui.ListProcess->addItems(runningProcesses());
}

} // namespace

void showSystemInfo()
{
    static QPointer<QDialog> window;
    if (!window) {
        const BusyScope busy;
        window = new SystemInfoWindow;
    }
    showModeless(window);
}
