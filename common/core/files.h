#pragma once

#include "common/core/outcome.h"

#include <QByteArray>

class QFileDevice;

// The reason of the last failed system call on a file, in French: "Disque plein", "Accès refusé"…
QString frenchReason(int systemError);

// The one way in which both programs write a file. The bytes go beside the target first, and take its
// place only when they have arrived whole: a failure leaves the old file as it was.
Outcome writeFile(const QString &path, const QByteArray &bytes);

// The test that decides: everything accepted, flushed, and as long on the disk as it should be.
bool arrivedWhole(QFileDevice &device, const QByteArray &bytes);

Result<QByteArray> readFile(const QString &path);

// A normal file of exactly this name (no wildcards).
bool FileExists(const QString &path);

// Two paths that lead to one file.
bool sameFile(const QString &one, const QString &other);

// A path stored on another system or before a move: as it is, else its last part beside `companion`,
// without regard to letter case. Empty when there is no such file.
QString findStoredFile(const QString &stored, const QString &companion);

// The last part of a path, whichever system wrote it.
QString fileNamePart(const QString &path);
