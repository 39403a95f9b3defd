#pragma once

#include "common/core/recentfiles.h"
#include "common/documents/bibliography/bibliographie.h"
#include "common/documents/bibliography/modeles.h"
#include "common/documents/glossary/glossaire.h"
#include "common/documents/memo/memo.h"
#include "velmo/core/autosave.h"
#include "velmo/core/kind.h"
#include "velmo/core/options.h"

#include <array>
#include <functional>
#include <memory>

class IniFile;

namespace velmo
{

// Asked before something that was typed and not yet confirmed is dropped.
inline const QString pendingEntryQuestion
    = "La saisie en cours n'a pas été validée. Souhaitez-vous tout de même continuer ?";

// What was typed into a document's window and not yet confirmed. The window offers it while the document
// is open, so that closing can ask about it.
class PendingEntry
{
public:
    virtual ~PendingEntry() = default;
    virtual bool hasPendingEntry() const = 0;
    // Takes the typed fields over into the document; false when they are refused, which tells the user.
    virtual bool applyPendingEntry() = 0;
};

// The notebook without its windows: options, models, one open document of each kind at most, the recent
// files. The commands here ask their questions through the host, and show nothing else.
class Session : public QObject
{
    Q_OBJECT

public:
    explicit Session(IniFile &settings, QObject *parent = nullptr);
    ~Session() override;

    IniFile &settings() { return m_settings; }
    const Options &options() const { return m_options; }
    void setOptions(const Options &options);
    const ModelesReference &modeles() const { return m_modeles; }
    void setModeles(const ModelesReference &modeles);
    // Writes what is open, and the options, models and recent files that this program has changed.
    void saveSettings();

    // The kind that the commands act on.
    Kind activeKind() const { return m_activeKind; }
    void setActiveKind(Kind kind);

    // None when no document of the kind is open.
    Document *document(Kind kind) const;
    MemoDocument *memo() const;
    BiblioDocument *biblio() const;
    GlossaireDocument *glossaire() const;

    QStringList recentFiles(Kind kind) const;
    // The file of the kind that was worked on last, for the choosers.
    QString lastPath(Kind kind) const { return m_lastPaths[indexOf(kind)]; }

    // Each takes the place of an open document of its kind, after asking about that one; false when
    // everything stayed as it was.
    bool create(Kind kind, const QString &path);
    bool open(Kind kind, const QString &path);
    // A recent file that is gone leaves the list, and the user is told.
    bool openRecent(Kind kind, const QString &path);
    // A document that an import made. It has no file yet, `proposedPath` only names it.
    bool adopt(Kind kind, std::unique_ptr<Document> imported, const QString &proposedPath);
    // Merges a second bibliography or glossary into the open one.
    bool insert(Kind kind, const QString &path, const Insertion &how);

    // False for the file of another open document, which tells the user.
    bool mayUseFile(Kind kind, const QString &path) const;
    bool save(Kind kind);
    bool saveAs(Kind kind, const QString &path);

    // Asks all that has to be asked, saves what shall be saved, and only then closes: a memo with its
    // linked files, if it says so. False, and all of them still open, when the user cancels, a save fails or
    // what was typed is refused; the others are saved all the same.
    bool close(Kind kind);
    // The same for everything that is open; after true the program can end.
    bool quit();
    bool hasUnsavedWork() const;
    // The last thing that a program does which the system ends. It shows nothing and writes the settings and
    // whatever has been typed or changed, but for the documents that the user has just answered "Non" for.
    void saveUnattended();

    // The file named on the command line, alone, or else what was open last when the options say so.
    void openAtStart(const QString &commandLineFile);

    Autosave &autosave() { return m_autosave; }

    // What was exported last as a web page and for a word processor: the viewers of the menu Option open it.
    QString lastHtmlExport, lastRtfExport;

    // Asks before a sheet that was cut from the memo and not pasted is lost; false when the user keeps it.
    bool mayGiveUpCutSheet() const;

    void setPendingEntry(Kind kind, PendingEntry *entry) { m_entries[indexOf(kind)] = entry; }
    // Asks where to save a document; empty when the user cancels.
    std::function<QString(Kind)> chooseFile = [](Kind) { return QString(); };

signals:
    void opened(velmo::Kind kind);
    void closing(velmo::Kind kind); // the document is still there
    void closed(velmo::Kind kind);
    void activeKindChanged(velmo::Kind kind);
    void entryRefused(velmo::Kind kind); // and so its document stays open
    void recentFilesChanged(velmo::Kind kind);
    void optionsChanged();
    void modelesChanged();
    void savingSettings(); // who keeps something in the settings puts it there now
    void collectingEntries(); // who edits a part of an entry in a dialog puts it into the fields now

private:
    void makeTextFile();
    void putSettings();
    std::unique_ptr<Document> newDocument(Kind kind) const;
    std::unique_ptr<Document> read(Kind kind, const QString &path);
    bool replace(Kind kind, std::unique_ptr<Document> document, const QString &path);
    void openLinkedFiles();
    void openLinked(Kind kind, const QString &link, const QString &question);
    bool write(Kind kind, const std::function<Outcome(Document &)> &how);
    Outcome saveModified();
    void remember(Kind kind, const QString &path);
    QList<Kind> linkedTo(const MemoDocument &memo) const;
    bool closeAll(const QList<Kind> &kinds);
    bool hasUnsavedWork(Kind kind) const;
    bool askAndSave(const QList<Kind> &kinds);
    std::optional<Kind> applyEntries(const QList<Kind> &kinds);
    void drop(Kind kind);

    IniFile &m_settings;
    Options m_options;
    ModelesReference m_modeles;
    // Both as this program last read or wrote them: what differs is the user's change.
    Options m_storedOptions;
    ModelesReference m_storedModeles;
    Kind m_activeKind = Kind::Memo;
    std::array<std::unique_ptr<Document>, 3> m_documents;
    std::array<PendingEntry *, 3> m_entries{};
    QList<Kind> m_declined; // answered with "Non", until the documents close
    std::array<RecentFiles, 3> m_recent;
    std::array<QString, 3> m_lastPaths;
    Autosave m_autosave;
};

} // namespace velmo
