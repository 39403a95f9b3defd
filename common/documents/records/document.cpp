#include "common/documents/records/document.h"

#include "common/core/files.h"
#include "common/core/host.h"

#include <QFileInfo>
#include <cerrno>
#include <stdexcept>

Document::FileState Document::stateOf(const QString &path, const Result<QByteArray> &bytes)
{
    const QDateTime time = QFileInfo(path).lastModified();
    return bytes ? FileState{ time, bytes->size(), qHash(*bytes) } : FileState{ time };
}

void Document::setPath(const QString &path, bool saved)
{
    setFile(path, saved, saved && FileExists(path) ? stateOf(path, readFile(path)) : FileState());
}

void Document::setFile(const QString &path, bool saved, const FileState &state)
{
    m_file = state;
    if (path == m_path && saved == m_saved)
        return;
    m_path = path;
    m_saved = saved;
    emit pathChanged();
}

bool Document::isFileChanged() const
{
    const QFileInfo file(m_path);
    if (!m_saved || !file.isFile() || file.lastModified() == m_file.time)
        return false;
    return file.size() != m_file.size
        || whileWaiting({}, [this] { return stateOf(m_path, readFile(m_path)).hash != m_file.hash; });
}

void Document::setModified(bool modified)
{
    m_changed = m_changed || modified;
    m_modified = modified;
}

// A text that cannot be read back is a failure like a full disk: the file stays as it is.
Outcome Document::write(const QString &path, FileState &written)
{
    try {
        Snapshot records = snapshot();
        m_changed = false;
        // The worker thread also frees the copy, which takes as long as making it.
        return whileWaiting({}, [&] {
            const QByteArray bytes = std::exchange(records, {})(path);
            const Outcome outcome = writeFile(path, bytes, m_saved ? m_path : "");
            written = stateOf(path, bytes);
            return outcome;
        });
    } catch (const std::bad_alloc &) {
        return Outcome::failed(frenchReason(ENOMEM));
    } catch (const std::runtime_error &error) {
        return Outcome::failed(error.what());
    }
}

Outcome Document::saveAs(const QString &path)
{
    adoptPath(path);
    FileState written;
    const Outcome outcome = write(path, written);
    if (outcome) {
        setFile(path, true, written);
        setModified(m_changed); // while the file was written
    } else {
        adoptPath(m_path);
    }
    return outcome;
}

#include "moc_document.cpp"
