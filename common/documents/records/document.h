#pragma once

#include "common/core/outcome.h"

#include <QDateTime>
#include <QObject>
#include <functional>

// How a second file joins the open document. The duplicates are looked for among the records that stood
// there before: the same term and subject, or the same reference key, theme and title.
struct Insertion {
    enum class Priority { Incoming, Existing }; // which of the two records stays, the other is left out whole
    bool removeDuplicates = true; // a bibliography always does
    Priority priority = Priority::Incoming;
};

// What the three kinds of document have in common: a file, and whether it is up to date. A document knows
// no window; it tells its changes by signals.
class Document : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    // The file it was read from or will be written to. An imported document only proposes one.
    const QString &path() const { return m_path; }
    bool isSaved() const { return m_saved; }
    bool isModified() const { return m_modified; }
    // The file holds something else than when this document was read from it or saved to it.
    bool isFileChanged() const;
    // No record at all, whatever a window shows of it.
    virtual bool isEmpty() const = 0;

    // Reads everything first: a bad file changes nothing.
    virtual Outcome load(const QString &path) = 0;

    void setPath(const QString &path, bool saved = true);
    void setModified(bool modified = true);

    // Writes to path() or to another file, which then becomes path(). A failure changes nothing.
    Outcome save() { return saveAs(m_path); }
    Outcome saveAs(const QString &path);

signals:
    void pathChanged();

protected:
    // Makes the bytes of the file from a copy of the records as they stand now. It runs on a worker thread.
    using Snapshot = std::function<QByteArray(const QString &path)>;
    virtual Snapshot snapshot() const = 0;
    // Called with the new path before the snapshot is taken, and with the old one after a failure.
    virtual void adoptPath(const QString &path) { Q_UNUSED(path) }

private:
    // What tells whether a file has changed. A new time stamp alone is no change: copies and synchronisers
    // leave one.
    struct FileState {
        QDateTime time;
        qint64 size = -1;
        size_t hash = 0;
    };
    static FileState stateOf(const QString &path, const Result<QByteArray> &bytes);
    void setFile(const QString &path, bool saved, const FileState &state);
    Outcome write(const QString &path, FileState &written);

    QString m_path;
    bool m_saved = false;
    bool m_modified = false;
    bool m_changed = false; // since the last snapshot
    FileState m_file;
};
