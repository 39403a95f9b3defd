#include "common/documents/memo/memolinks.h"

#include "common/core/files.h"

#include <QDir>
#include <QFileInfo>
#include <algorithm>

namespace
{

const QString mark = "/./"; // changes nothing for any reader of the path

// The folder of an absolute link and those above it, but for the root.
QStringList foldersOf(const QString &link)
{
    QStringList folders;
    for (QString path = QFileInfo(QDir::cleanPath(link)).path(); path != "/"; path = QFileInfo(path).path())
        folders << path;
    return folders;
}

bool leadsOut(const QString &link, const QString &memoPath)
{
    const QString own = QFileInfo(memoPath).absolutePath();
    const auto isOwn = [&](const QString &folder) { return sameFile(folder, own); };
    return link.startsWith('/') && std::ranges::none_of(foldersOf(link), isOwn);
}

} // namespace

QString storedLink(const QString &link, const QString &memoPath)
{
    return leadsOut(link, memoPath) ? QFileInfo(link).path() + mark + fileNamePart(link) : link;
}

QString loadedLink(const QString &stored, const QString &memoPath, const QString &storedName)
{
    if (stored.contains(mark))
        return QDir::cleanPath(stored);
    if (!leadsOut(stored, memoPath))
        return stored;
    const QDir own = QFileInfo(memoPath).absoluteDir();
    for (const QDir folder : foldersOf(stored)) {
        const QString copy = own.filePath(folder.relativeFilePath(stored));
        if (FileExists(copy)
            && (FileExists(folder.filePath(fileNamePart(memoPath)))
                || FileExists(folder.filePath(fileNamePart(storedName)))))
            return copy;
    }
    return stored;
}

LinkAnchor::LinkAnchor(const QString &memoPath)
    : m_memoPath(memoPath)
{
}

void LinkAnchor::apply(MemoLinks &links)
{
    apply(links.glossaire);
    apply(links.bibliographie);
}

void LinkAnchor::apply(MemoItem &item)
{
    apply(item.image);
    apply(item.son);
    apply(item.video);
}

void LinkAnchor::apply(QString &link)
{
    if (link.isEmpty())
        return;
    QString &known = m_known[link];
    if (known.isEmpty())
        known = absolute(link);
    link = known;
}

QString LinkAnchor::absolute(const QString &link) const
{
    if (const QString found = findStoredFile(link, m_memoPath); !found.isEmpty())
        return found;
    // A file that is missing today may come back. An address or another system's path has no folder here.
    const bool isForeign = link.contains(':') || link.contains('\\');
    return isForeign ? link : QFileInfo(m_memoPath).absoluteDir().absoluteFilePath(link);
}
