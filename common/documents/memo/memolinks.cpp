#include "common/documents/memo/memolinks.h"

#include "common/core/files.h"

#include <QDir>
#include <QFileInfo>

QString copiedWithMemo(const QString &link, const QString &memoPath)
{
    const QString memo = fileNamePart(memoPath);
    const QDir folder = QFileInfo(memoPath).absoluteDir();
    const bool isOutside = QDir::isAbsolutePath(link) && folder.relativeFilePath(link).startsWith("../");
    QDir above = QFileInfo(link).absoluteDir();
    for (; isOutside && !above.isRoot(); above.setPath(QFileInfo(above.path()).path())) {
        const QString copy = folder.filePath(above.relativeFilePath(link));
        if (FileExists(above.filePath(memo)) && FileExists(copy))
            return copy;
    }
    return {};
}

QString storedLink(const QString &link, const QString &memoPath)
{
    return copiedWithMemo(link, memoPath).isEmpty()
        ? link
        : QFileInfo(memoPath).absoluteDir().relativeFilePath(link);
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
