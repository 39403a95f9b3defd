#pragma once

#include "common/core/host.h"
#include "common/core/settings.h"

// A program without windows and without stored settings. It notes what the user would see and gives the
// answer prepared.
class CoreHost : public Host
{
public:
    CoreHost() { install(this); }
    ~CoreHost() override { install(nullptr); }

    QStringList shown;
    Answer answer = Answer::Cancel;

    QString programTitle() const override { return "Velmo"; }
    QString programVersion() const override { return "1.0.0"; }
    QString helpFolder() const override { return {}; }
    IniFile &settings() override { return m_settings; }
    void inform(const QString &text, const QString &) override { shown += text; }
    void reportError(const QString &text) override { shown += text; }
    Answer ask(const QString &text, const QString &, Answer) override
    {
        shown += text;
        return answer;
    }
    void showStatus(const QString &) override { }
    void showBusy(bool) override { }
    void showWaiting(const QString &) override { }

private:
    IniFile m_settings{ "/nonexistent/settings.ini" };
};
