#pragma once

#include "common/core/outcome.h"

#include <QList>

// The numbers are stored in bases.
enum class DriveType {
    Unknown = 0,
    NoRoot = 1,
    Removable = 2,
    Fixed = 3,
    Remote = 4,
    CdRom = 5,
    RamDisk = 6
};

// A mounted volume: what other systems call a drive.
struct Volume {
    QString root; // "/media/anne/PHOTOS"
    QString label; // may be empty
    DriveType type = DriveType::Unknown;
};

// Those that can hold a user's files, "/" first.
QList<Volume> mountedVolumes();

// Of the volume that holds a file or folder. NoRoot and no label for a path that leads nowhere.
DriveType iGetDriveType(const QString &path);
QString sGetVolumeLabel(const QString &path);

// The root of the first CD-ROM, empty when none is mounted.
QString sGetCDRomDrive();

// The kind of a volume by its file system ("iso9660") and its device ("/dev/sr0").
DriveType driveTypeOf(const QString &fileSystem, const QString &device);

// Creates a folder with its parents, unless it exists. The reason is that of the system.
Outcome createFolder(const QString &folder);
// The same with its message; true for an empty name.
bool bCreateMessagesFolder(const QString &folder);
