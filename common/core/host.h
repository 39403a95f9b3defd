#pragma once

#include <QString>

class IniFile;

enum class Answer { Yes, No, Cancel };

// What the library asks of the program that it runs in. The program installs its host at start; the
// windows of the real one stand in common/gui, tests install one with prepared answers.
class Host
{
public:
    virtual ~Host() = default;

    // How the program names itself, and where it keeps what belongs to it.
    virtual QString programTitle() const = 0;
    virtual QString programVersion() const = 0; // "1.0.0"
    virtual QString helpFolder() const = 0;
    virtual IniFile &settings() = 0;

    virtual void inform(const QString &text, const QString &title) = 0;
    virtual void reportError(const QString &text) = 0;
    virtual Answer ask(const QString &text, const QString &title, Answer byDefault) = 0;

    // The status line, and the pointer that says "busy".
    virtual void showStatus(const QString &text) = 0;
    virtual void showBusy(bool busy) = 0;
    // The small window over long work; an empty text closes it.
    virtual void showWaiting(const QString &text) = 0;

    static Host &current();
    static void install(Host *host);
};

// A message to the user, titled "Un message d'information".
void InfoMessage(const QString &text, const QString &title = {});

// The one box for a failure: what could not be done and, below, why.
void ErrorReport(const QString &context, const QString &reason = {});

// Titled "Répondez à la question". A question that deletes passes No as its default.
Answer AskQuestion(const QString &text, Answer byDefault = Answer::Yes, const QString &title = {});

inline bool confirmed(const QString &text, Answer byDefault = Answer::Yes)
{
    return AskQuestion(text, byDefault) == Answer::Yes;
}

// Writes the status line when the text differs from the one shown.
void MainMsg(const QString &text);

// The busy state with its status text, from here to the end of the block, whichever way it ends. Scopes
// nest: the pointer and the text of the outer one come back.
class BusyScope
{
public:
    explicit BusyScope(const QString &text = "Traitement en cours, patientez s.v.p");
    ~BusyScope();
    BusyScope(const BusyScope &) = delete;
    BusyScope &operator=(const BusyScope &) = delete;

    void say(const QString &text);

private:
    QString m_before;
};

// The wait window, likewise.
class WaitScope
{
public:
    explicit WaitScope(const QString &text);
    ~WaitScope();
    WaitScope(const WaitScope &) = delete;
    WaitScope &operator=(const WaitScope &) = delete;

    void say(const QString &text);
};
