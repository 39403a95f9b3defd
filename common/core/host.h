#pragma once

#include <QString>
#include <QStringList>
#include <functional>
#include <optional>

class IniFile;

enum class Answer { Yes, No, Cancel };

// What a file chooser is asked for. `filter` holds pairs of a label and its patterns, all parted by "|":
// "Fichiers mémo (*.MMO)|*.MMO|Tous les fichiers (*.*)|*.*".
struct FileQuestion {
    enum Kind { Open, Save, New };

    Kind kind = Open;
    QString proposed; // a name, or a path whose folder is shown
    QString title;
    QString filter;
    QString suffix; // for a name typed without one
};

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

    // The dialogs that yield a value; each answers with nothing when it was cancelled.
    virtual QString chooseFile(const FileQuestion &) { return {}; }
    virtual QString chooseFolder(const QString &, const QString &) { return {}; }
    virtual std::optional<QString> askText(const QString &, const QString &) { return {}; }
    virtual std::optional<int> askChoice(const QString &, const QStringList &, int) { return {}; }

    // The status line, and the pointer that says "busy".
    virtual void showStatus(const QString &text) = 0;
    virtual void showBusy(bool busy) = 0;
    // The small window over long work; an empty text closes it.
    virtual void showWaiting(const QString &text) = 0;

    static Host &current();
    static void install(Host *host);
};

// The functions below may be called from any thread: they reach the user on the main thread.

// A message to the user, titled "Un message d'information".
void InfoMessage(const QString &text, const QString &title = {});

// The one message box for a failure: what could not be done and, below, why.
void ErrorReport(const QString &context, const QString &reason = {});

// For a step whose many parts would fail for one cause: up to the end of the block only the first failure
// gets its message box. On the main thread.
class SingleReportScope
{
public:
    SingleReportScope();
    ~SingleReportScope();
    Q_DISABLE_COPY_MOVE(SingleReportScope)
};

// Titled "Répondez à la question". A question whose "Oui" loses something passes No as its
// default: Enter may be typed before anybody has read it.
Answer AskQuestion(const QString &text, Answer byDefault = Answer::Yes, const QString &title = {});

inline bool confirmed(const QString &text, Answer byDefault = Answer::Yes)
{
    return AskQuestion(text, byDefault) == Answer::Yes;
}

// Writes the status line when the text differs from the one shown.
void MainMsg(const QString &text);

// The busy state with its status text, from here to the end of the block, whichever way it ends. Scopes
// nest: the pointer and the text of the outer one come back. The outermost leaves the status line empty.
class BusyScope
{
public:
    explicit BusyScope(const QString &text = "Traitement en cours, patientez s.v.p");
    ~BusyScope();
    BusyScope(const BusyScope &) = delete;
    BusyScope &operator=(const BusyScope &) = delete;

private:
    QString m_before;
};

// Runs `work` on a worker thread and returns what it returns (or throws). Meanwhile the program is busy
// with `text` (by default with the text that the status line shows), paints and answers, but takes no
// command; the wait window comes up when the work lasts. For reading, writing and computing with plain
// records: `work` touches no window and changes no document that is open.
void runAside(const QString &text, const std::function<void()> &work);

// Tells on the status line what such work is doing; without any, nothing shows. The work never waits for it.
void showProgress(const QString &step);
// The same with the record at hand: "Exportation du terme : abeille". Cheap enough to be called for each,
// since only ten texts a second are made.
void showProgress(QStringView step, QStringView record);
// Whether that would show anything just now, for a text that takes long to make.
bool isProgressDue();

// Whether such work is running. Timers and queued calls go on meanwhile: one that would save or change a
// document asks here first, and tries again later.
bool isWorkRunning();
// Gives such work the time to end, in front of the end of the process. The main thread handles no event.
void awaitRunningWork(int milliseconds);

template <class Work> auto whileWaiting(const QString &text, Work work)
{
    std::optional<decltype(work())> result;
    runAside(text, [&] { result.emplace(work()); });
    return std::move(*result);
}
