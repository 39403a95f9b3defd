#pragma once

#include "common/core/settings.h"
#include "common/gui/application/guihost.h"

#include <QList>
#include <QTemporaryDir>

// For tests of windows: records what the user would read and gives the answers prepared for them, in order.
// Where none is left, a question is cancelled. Its settings and folders are its own and go with it.
struct TestFolder {
    QTemporaryDir folder;
    IniFile ini{ folder.filePath("test.ini") };
};

class TestHost : private TestFolder, public GuiHost
{
public:
    TestHost()
        : GuiHost("Programme", "1.0.0", ini, folder.path())
    {
    }

    using TestFolder::folder;

    // Prepared answers. An empty file name cancels the chooser, an empty optional the dialog.
    QList<Answer> answers;
    QStringList files, folders;
    bool showsFolderChooser = false; // the program's own window, where no folder is prepared
    QList<std::optional<QString>> inputs;
    QList<std::optional<int>> choices;

    // What was shown.
    QStringList messages, errors, questions, statuses, waits;
    QList<FileQuestion> fileQuestions;
    Answer enterAnswers = Answer::Cancel; // to the last question

    void inform(const QString &text, const QString &) override { messages << text; }
    void reportError(const QString &text) override { errors << text; }
    void refuseValue(const QString &text, const QString &) override { errors << text; }
    Answer ask(const QString &text, const QString &, Answer byDefault) override
    {
        questions << text;
        enterAnswers = byDefault;
        return answers.isEmpty() ? Answer::Cancel : answers.takeFirst();
    }
    QString chooseFile(const FileQuestion &question) override
    {
        fileQuestions << question;
        return files.isEmpty() ? QString() : files.takeFirst();
    }
    QString chooseFolder(const QString &prompt, const QString &start) override
    {
        if (showsFolderChooser)
            return GuiHost::chooseFolder(prompt, start);
        questions << prompt;
        return folders.isEmpty() ? QString() : folders.takeFirst();
    }
    std::optional<QString> askText(const QString &prompt, const QString &) override
    {
        questions << prompt;
        return inputs.isEmpty() ? std::nullopt : inputs.takeFirst();
    }
    std::optional<int> askChoice(const QString &prompt, const QStringList &, int) override
    {
        questions << prompt;
        return choices.isEmpty() ? std::nullopt : choices.takeFirst();
    }
    void showStatus(const QString &text) override
    {
        statuses << text;
        GuiHost::showStatus(text);
    }
    void showWaiting(const QString &text) override { waits << text; }
};
