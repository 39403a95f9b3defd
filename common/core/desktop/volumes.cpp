#include "common/core/desktop/volumes.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/text.h"

#include <QDir>
#include <QStorageInfo>
#include <cerrno>

namespace
{

// The kernel tells this of the whole disk, whose folder holds those of its partitions.
bool isRemovable(const QString &device)
{
    const QString block = QFileInfo("/sys/class/block/" + fileNamePart(device)).canonicalFilePath();
    if (block.isEmpty())
        return false;
    const auto flagged = [](const QString &folder) {
        const Result<QByteArray> flag = readFile(folder + "/removable");
        return flag && flag->startsWith('1');
    };
    return flagged(block) || flagged(block + "/..");
}

Volume volumeOf(const QStorageInfo &storage)
{
    if (!storage.isValid()) // a chroot's own disk is not in the table of mounts
        return { .root = {}, .label = {}, .type = DriveType::Unknown };
    return { storage.rootPath(), storage.name(),
        driveTypeOf(QString::fromUtf8(storage.fileSystemType()), QFile::decodeName(storage.device())) };
}

Volume volumeOf(const QString &path)
{
    if (!QFileInfo::exists(path))
        return { .root = {}, .label = {}, .type = DriveType::NoRoot };
    return volumeOf(QStorageInfo(path));
}

bool belongsToSystem(const QString &root)
{
    if (root.startsWith("/run/media/"))
        return false;
    static const QStringList folders{ "boot", "dev", "etc", "proc", "run", "snap", "sys", "usr", "var" };
    return folders.contains(root.section('/', 1, 1)) || !QFileInfo(root).isDir();
}

} // namespace

DriveType driveTypeOf(const QString &fileSystem, const QString &device)
{
    static const QStringList remote{ "nfs", "nfs4", "cifs", "smb3", "smbfs", "afs", "9p", "ceph", "davfs",
        "fuse.sshfs", "fuse.gvfsd-fuse", "fuse.rclone" };
    if (fileSystem.isEmpty())
        return DriveType::Unknown;
    if (fileSystem == "iso9660" || device.startsWith("/dev/sr"))
        return DriveType::CdRom;
    if (remote.contains(fileSystem))
        return DriveType::Remote;
    if (fileSystem == "tmpfs" || fileSystem == "ramfs")
        return DriveType::RamDisk;
    return device.startsWith("/dev/") && isRemovable(device) ? DriveType::Removable : DriveType::Fixed;
}

QList<Volume> mountedVolumes()
{
    QList<Volume> volumes{ volumeOf(QStorageInfo::root()) };
    volumes.front().root = "/";
    for (const QStorageInfo &storage : QStorageInfo::mountedVolumes())
        if (!storage.isRoot() && storage.isReady() && !belongsToSystem(storage.rootPath()))
            volumes << volumeOf(storage);
    return volumes;
}

DriveType iGetDriveType(const QString &path)
{
    return volumeOf(path).type;
}

QString sGetVolumeLabel(const QString &path)
{
    return volumeOf(path).label;
}

QString sGetCDRomDrive()
{
    for (const Volume &volume : mountedVolumes())
        if (volume.type == DriveType::CdRom)
            return volume.root;
    return {};
}

Outcome createFolder(const QString &folder)
{
    return QDir().mkpath(folder) ? Outcome::done() : Outcome::failed(frenchReason(errno));
}

bool bCreateMessagesFolder(const QString &folder)
{
    if (trimBlanks(folder).isEmpty())
        return true;
    const Outcome created = createFolder(folder);
    if (!created)
        ErrorReport("Création impossible du répertoire : " + folder, created.reason());
    return bool(created);
}
