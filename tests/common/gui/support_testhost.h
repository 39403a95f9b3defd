#pragma once

#include "common/core/host.h"
#include "common/core/settings.h"

#include <QStringList>
#include <QTemporaryDir>

// The program around a window under test: notes what the user is told, answers as prepared.
class TestHost : public Host
{
public:
    TestHost() { install(this); }
    ~TestHost() override { install(nullptr); }

    QString programTitle() const override { return "Essai"; }
    QString programVersion() const override { return "1.0.0"; }
    QString helpFolder() const override { return {}; }
    IniFile &settings() override { return m_settings; }

    void inform(const QString &text, const QString &) override { informed += text; }
    void reportError(const QString &text) override { errors += text; }
    Answer ask(const QString &text, const QString &, Answer) override
    {
        questions += text;
        return answer;
    }
    void showStatus(const QString &) override { }
    void showBusy(bool shown) override { busy = shown; }
    void showWaiting(const QString &) override { }

    QStringList informed, errors, questions;
    Answer answer = Answer::Cancel;
    bool busy = false;

private:
    QTemporaryDir m_folder;
    IniFile m_settings{ m_folder.filePath("Essai.ini") };
};
