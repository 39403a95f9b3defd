#include "common/documents/document.h"

#include "common/core/files.h"

void Document::setPath(const QString &path, bool saved)
{
    if (path == m_path && saved == m_saved)
        return;
    m_path = path;
    m_saved = saved;
    emit pathChanged();
}

void Document::setModified(bool modified)
{
    if (modified == m_modified)
        return;
    m_modified = modified;
    emit modifiedChanged(modified);
}

Outcome Document::save()
{
    const Outcome outcome = writeFile(m_path, fileContent());
    if (outcome) {
        setPath(m_path);
        setModified(false);
    }
    return outcome;
}

Outcome Document::saveAs(const QString &path)
{
    adoptName(path);
    const Outcome outcome = writeFile(path, fileContent());
    if (outcome) {
        setPath(path);
        setModified(false);
    } else {
        adoptName(m_path);
    }
    return outcome;
}
