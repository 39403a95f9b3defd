#pragma once

#include <QStringList>

// What the window on the system shows, each as a text. One that cannot be learned is empty.
struct SystemInfo {
    QString programFolder;
    QString settingsFolder;
    QString physicalMemory; // "16.284.312 Ko"
    QString virtualMemory; // with the space for it on the disk
    QString processor;
    QString system; // "Debian GNU/Linux 12 (bookworm)"
    QString version; // "Linux 6.1.0-13-amd64"
};
SystemInfo systemInfo();

// The names of the programs that run now, the oldest first, without the system's own threads.
QStringList runningProcesses();
