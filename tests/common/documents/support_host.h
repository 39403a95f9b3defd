#pragma once

#include "common/core/host.h"
#include "common/core/settings.h"

// A program that has a name and a version, and neither windows nor stored settings.
class TestHost : public Host
{
public:
    QString programTitle() const override { return "Velmo"; }
    QString programVersion() const override { return "1.0.0"; }
    QString helpFolder() const override { return {}; }
    IniFile &settings() override { return m_settings; }
    void inform(const QString &, const QString &) override { }
    void reportError(const QString &) override { }
    Answer ask(const QString &, const QString &, Answer byDefault) override { return byDefault; }
    void showStatus(const QString &) override { }
    void showBusy(bool) override { }
    void showWaiting(const QString &) override { }

private:
    IniFile m_settings{ "/nonexistent/settings.ini" };
};
