#include "common/core/heldfile.h"

#include <QFile>
#include <QHash>
#include <QMutex>
#include <optional>
#include <sys/stat.h>

namespace
{

// Device and inode: the same whichever link leads to the file.
using FileIdentity = std::pair<dev_t, ino_t>;

QMutex guard;
QHash<QString, FileIdentity> heldFiles;

std::optional<FileIdentity> identityOf(const QString &path)
{
    struct stat facts {
    };
    if (::stat(QFile::encodeName(path).constData(), &facts) != 0)
        return {};
    return FileIdentity(facts.st_dev, facts.st_ino);
}

} // namespace

bool isHeldFile(const QString &path)
{
    const auto identity = identityOf(path);
    const QMutexLocker locker(&guard);
    return identity && heldFiles.values().contains(*identity);
}

void holdFile(const QString &path)
{
    const auto identity = identityOf(path);
    const QMutexLocker locker(&guard);
    if (identity)
        heldFiles.insert(path, *identity);
}

void releaseFile(const QString &path)
{
    const QMutexLocker locker(&guard);
    heldFiles.remove(path);
}
