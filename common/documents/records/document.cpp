#include "common/documents/records/document.h"

#include "common/core/files.h"
#include "common/core/host.h"

#include <QFileInfo>
#include <cerrno>
#include <stdexcept>

void Document::setPath(const QString &path, bool saved)
{
    m_fileTime = QFileInfo(path).lastModified();
    if (path == m_path && saved == m_saved)
        return;
    m_path = path;
    m_saved = saved;
    emit pathChanged();
}

bool Document::isFileChanged() const
{
    const QFileInfo file(m_path);
    return m_saved && file.isFile() && file.lastModified() != m_fileTime;
}

void Document::setModified(bool modified)
{
    m_changed = m_changed || modified;
    m_modified = modified;
}

// A text that cannot be read back is a failure like a full disk: the file stays as it is.
Outcome Document::write(const QString &path)
{
    try {
        Snapshot records = snapshot();
        m_changed = false;
        // The worker thread also frees the copy, which takes as long as making it.
        return whileWaiting(
            {}, [&] { return writeFile(path, std::exchange(records, {})(path), m_saved ? m_path : ""); });
    } catch (const std::bad_alloc &) {
        return Outcome::failed(frenchReason(ENOMEM));
    } catch (const std::runtime_error &error) {
        return Outcome::failed(error.what());
    }
}

Outcome Document::saveAs(const QString &path)
{
    adoptPath(path);
    const Outcome outcome = write(path);
    if (outcome) {
        setPath(path);
        setModified(m_changed); // while the file was written
    } else {
        adoptPath(m_path);
    }
    return outcome;
}

#include "moc_document.cpp"
