#include "common/documents/memo/memolinks.h"

#include "common/core/files.h"

#include <QDir>
#include <QFileInfo>

namespace
{

const QString mark = "/./";

QString realFolder(const QString &memoPath)
{
    const QFileInfo memo(memoPath);
    return memo.exists() ? memo.canonicalPath() : QFileInfo(memo.absolutePath()).canonicalFilePath();
}

} // namespace

QString storedLink(const QString &link, const QString &memoPath)
{
    if (!link.startsWith('/') || link.contains(mark))
        return link;
    // A symbolic link may lead to the memo's folder. The shorter way stays within what is copied together.
    const QString given = QFileInfo(memoPath).absolutePath(), real = realFolder(memoPath);
    const QString fromGiven = QDir(given).relativeFilePath(link),
                  fromReal = QDir(real).relativeFilePath(link);
    return fromGiven.size() < fromReal.size() && sameFile(given, real) ? given + mark + fromGiven
                                                                       : real + mark + fromReal;
}

QString loadedLink(const QString &stored, const QString &memoPath)
{
    const QString whole = absoluteLink(stored, memoPath);
    const auto folderEnd = stored.indexOf(mark);
    if (folderEnd < 0) {
        const QString found = FileExists(whole) ? stored : findStoredFile(stored, memoPath);
        return found.isEmpty() ? stored : found;
    }
    // While the memo is in its place the whole path holds: what lies beside a symbolic link to the folder
    // need not lie beside the folder.
    const QString own = realFolder(memoPath), near = QDir::cleanPath(own + stored.mid(folderEnd));
    const bool isInPlace = sameFile(stored.left(folderEnd), own);
    if (FileExists(near) && (!isInPlace || sameFile(near, whole)))
        return near;
    return FileExists(whole) ? whole : stored;
}

QString absoluteLink(const QString &link, const QString &memoPath)
{
    // An address or another system's path has no folder here.
    const bool isForeign = !link.startsWith('/') && (link.contains(':') || link.contains('\\'));
    return link.isEmpty() || isForeign
        ? link
        : QDir::cleanPath(QFileInfo(memoPath).absoluteDir().absoluteFilePath(link));
}

LinkAnchor::LinkAnchor(const QString &memoPath)
    : m_memoPath(memoPath)
{
}

void LinkAnchor::apply(MemoLinks &links)
{
    links.glossaire = absoluteLink(links.glossaire, m_memoPath);
    links.bibliographie = absoluteLink(links.bibliographie, m_memoPath);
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
    if (known.isEmpty()) {
        const QString found = findStoredFile(link, m_memoPath);
        known = found.isEmpty() ? absoluteLink(link, m_memoPath) : found; // a missing file may come back
    }
    link = known;
}
