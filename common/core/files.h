#pragma once

#include "common/core/outcome.h"

#include <QByteArray>

class QFileDevice;

// The reason of the last failed system call on a file, in French: "Disque plein", "Accès refusé"…
QString frenchReason(int systemError);

// The one way in which both programs write a file. The bytes go beside the target first, and take its
// place only when they have arrived whole: a failure leaves the old file as it was.
Outcome writeFile(const QString &path, const QByteArray &bytes);
// What the file `source` holds, too: the new one is never more readable, should there still be a source.
Outcome writeFile(const QString &path, const QByteArray &bytes, const QString &source);

// The test that decides: everything accepted, flushed, and as long on the disk as it should be.
bool arrivedWhole(QFileDevice &device, const QByteArray &bytes);

// A copy made in the same way, piece by piece, so that a file of any size takes little memory. It is
// never more readable than its source.
Outcome copyFile(const QString &source, const QString &target);
// Of an open file, from its start. The copy is as readable as any new file.
Outcome copyFile(QFileDevice &source, const QString &target);

Result<QByteArray> readFile(const QString &path);
// At most `length` bytes.
Result<QByteArray> readFileStart(const QString &path, qint64 length);

// A normal file of exactly this name (no wildcards).
bool FileExists(const QString &path);

// Whether a file of this name stands among the system's programs, beside this one or in a folder of PATH.
bool bFindFileInPath(const QString &name);

// Two paths that lead to one file.
bool sameFile(const QString &one, const QString &other);

// A path stored on another system or before a move: as it is, else its last part beside `companion`,
// without regard to letter case. Empty when there is no such file.
QString findStoredFile(const QString &stored, const QString &companion);

// The last part of a path, whichever system wrote it.
QString fileNamePart(const QString &path);

// The extensions, letter case aside; a name without a "." is its own extension, an empty name matches none.
bool bCompareExtension(const QString &one, const QString &other);

// A whole copy or none; a file is never copied onto itself. Asks first whether an existing target may be
// replaced (`ask`), and then also reports a missing source. True when the copy is there.
bool bCopyFile(const QString &source, const QString &target, bool ask);

// True when there is no such file any more. Asks first when told to; a failure is shown when `report` is set.
bool bDeleteFile(const QString &path, bool ask = false, bool report = false);

// The name of a copy beside the file: "NOTES.BDD" gives "NOTES.bak", or "NOTES_BDD.old" for an older one.
QString backupName(const QString &path, bool old = false);
// Makes that copy, over an earlier one.
Outcome BackupFile(const QString &path, bool old = false);

// Why a file that the program has open cannot be written over.
QString openFileRefusal(const QString &path);

// The report for a file that cannot be used.
enum class FileTrouble { Missing, NotOpened, NotRead, NotWritten };
void MsgErreurFichier(const QString &path, FileTrouble trouble, const QString &reason = {});
