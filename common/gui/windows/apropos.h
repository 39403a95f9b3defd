#pragma once

#include <QString>

// The window on the running program: its title and version, and these. `icon` names one of its icons.
void showAboutBox(const QString &icon, const QString &subtitle, const QString &summary);

// The legal notice of the program with this title.
QString legalNotice(const QString &programTitle);
