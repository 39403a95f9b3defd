#include "common/documents/memo/memolinks.h"

#include "common/core/files.h"

#include <QDir>
#include <QFileInfo>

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
