#include "common/core/files.h"

#include "common/core/heldfile.h"
#include "common/core/host.h"
#include "common/core/text.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QSaveFile>
#include <algorithm>
#include <cerrno>
#include <functional>
#include <unistd.h>

namespace
{

constexpr qint64 pieceSize = 1 << 20;

// commit() syncs too, but ignores a failure. EINVAL comes from a file system that cannot sync.
bool syncToDisk(const QFileDevice &file)
{
    int result = 0;
    do
        result = fdatasync(file.handle());
    while (result != 0 && errno == EINTR);
    return result == 0 || errno == EINVAL;
}

// `fill` tells whether all that it wrote has arrived, and leaves the cause in errno when not.
Outcome replaceFile(const QString &path, const std::function<bool(QFileDevice &)> &fill)
{
    if (path.isEmpty())
        return Outcome::failed("Aucun nom de fichier n'est donné");
    if (QFileInfo(path).isDir())
        return Outcome::failed(frenchReason(EISDIR));
    if (isHeldFile(path))
        return Outcome::failed(heldFileReason);
    QSaveFile file(path);
    errno = 0;
    if (!file.open(QIODevice::WriteOnly))
        return Outcome::failed(frenchReason(errno));
    if (!fill(file) || !syncToDisk(file)) {
        const int cause = errno;
        file.cancelWriting();
        return Outcome::failed(frenchReason(cause));
    }
    if (!file.commit())
        return Outcome::failed(frenchReason(errno));
    return Outcome::done();
}

Outcome openForReading(QFile &file)
{
    if (QFileInfo(file).isDir())
        return Outcome::failed(frenchReason(EISDIR));
    if (isHeldFile(file.fileName()))
        return Outcome::failed(heldFileReason);
    errno = 0;
    return file.open(QIODevice::ReadOnly) ? Outcome::done() : Outcome::failed(frenchReason(errno));
}

Result<QByteArray> readWith(const QString &path, const std::function<QByteArray(QFile &)> &read)
{
    QFile file(path);
    if (const Outcome opened = openForReading(file); !opened)
        return Result<QByteArray>::failed(opened.reason());
    QByteArray bytes = read(file);
    if (file.error() != QFileDevice::NoError)
        return Result<QByteArray>::failed(frenchReason(errno));
    return bytes;
}

QFile::Permissions permissionsOfCopy(QFile::Permissions source)
{
    return source | QFile::ReadOwner | QFile::WriteOwner;
}

Outcome copyAs(QFileDevice &source, const QString &target, QFile::Permissions allowed)
{
    if (sameFile(source.fileName(), target))
        return Outcome::failed("Un fichier ne peut pas être copié sur lui-même");
    return replaceFile(target, [&](QFileDevice &copy) {
        copy.setPermissions(copy.permissions() & allowed); // not every disk knows them
        if (!source.seek(0))
            return false;
        QByteArray piece(pieceSize, Qt::Uninitialized);
        qint64 length = 0;
        while ((length = source.read(piece.data(), pieceSize)) > 0) {
            if (copy.write(piece.constData(), length) != length)
                return false;
        }
        return length == 0 && copy.flush() && copy.size() == source.size();
    });
}

} // namespace

QString frenchReason(int systemError)
{
    switch (systemError) {
    case ENOSPC:
    case EDQUOT:
        return "Disque plein";
    case EACCES:
    case EPERM:
        return "Accès refusé";
    case ENOENT:
        return "Fichier ou dossier introuvable";
    case ENOTDIR:
        return "Le chemin traverse un fichier qui n'est pas un dossier";
    case EISDIR:
        return "C'est un dossier, pas un fichier";
    case EROFS:
        return "Disque en lecture seule";
    case ENAMETOOLONG:
        return "Nom de fichier trop long";
    case EFBIG:
        return "Fichier trop grand";
    case ETXTBSY:
    case EBUSY:
        return "Fichier utilisé par un autre programme";
    case EMFILE:
    case ENFILE:
        return "Trop de fichiers ouverts";
    case ENOMEM:
        return "Mémoire insuffisante";
    default:
        return "Erreur d'entrée-sortie";
    }
}

bool arrivedWhole(QFileDevice &device, const QByteArray &bytes)
{
    // commit() alone lets a truncated file take the place of a good one when the disk fills up at the
    // last block, so the length on the disk is asked as well.
    return device.write(bytes) == bytes.size() && device.flush() && device.size() == bytes.size();
}

Outcome writeFile(const QString &path, const QByteArray &bytes)
{
    return replaceFile(path, [&](QFileDevice &file) { return arrivedWhole(file, bytes); });
}

Outcome writeFile(const QString &path, const QByteArray &bytes, const QString &source)
{
    const QFileInfo file(source);
    return replaceFile(path, [&](QFileDevice &copy) {
        if (file.exists())
            copy.setPermissions(copy.permissions() & permissionsOfCopy(file.permissions()));
        return arrivedWhole(copy, bytes);
    });
}

Outcome copyFile(QFileDevice &source, const QString &target)
{
    return copyAs(source, target, ~QFile::Permissions());
}

Outcome copyFile(const QString &source, const QString &target)
{
    QFile file(source);
    const Outcome opened = openForReading(file);
    return opened ? copyAs(file, target, permissionsOfCopy(file.permissions())) : opened;
}

Result<QByteArray> readFile(const QString &path)
{
    return readWith(path, [](QFile &file) { return file.readAll(); });
}

Result<QByteArray> readFileStart(const QString &path, qint64 length)
{
    return readWith(path, [length](QFile &file) { return file.read(length); });
}

bool FileExists(const QString &path)
{
    return !path.isEmpty() && QFileInfo(path).isFile();
}

bool bFindFileInPath(const QString &name)
{
    const QStringList folders = QStringList{ "/usr/bin", QCoreApplication::applicationDirPath() }
        + qEnvironmentVariable("PATH").split(QDir::listSeparator(), Qt::SkipEmptyParts);
    return !name.isEmpty() && std::ranges::any_of(folders, [&](const QString &folder) {
        return FileExists(QDir(folder).filePath(name));
    });
}

bool sameFile(const QString &one, const QString &other)
{
    if (one.isEmpty() || other.isEmpty())
        return false;
    const auto canonical = [](const QString &path) {
        const QFileInfo info(path);
        if (info.exists())
            return info.canonicalFilePath();
        // A file that does not exist yet is known by its folder's real place.
        const QString folder = QFileInfo(info.absolutePath()).canonicalFilePath();
        return (folder.isEmpty() ? info.absolutePath() : folder) + '/' + info.fileName();
    };
    return canonical(one) == canonical(other);
}

QString fileNamePart(const QString &path)
{
    const auto cut = std::max(path.lastIndexOf('/'), path.lastIndexOf('\\'));
    return path.mid(cut + 1);
}

QString findStoredFile(const QString &stored, const QString &companion)
{
    if (stored.isEmpty())
        return {};
    const QDir folder = QFileInfo(companion).absoluteDir();
    // A relative path counts from the document that names it, never from the current folder.
    const QString direct = QDir::isAbsolutePath(stored) ? stored : QDir::cleanPath(folder.filePath(stored));
    if (FileExists(direct))
        return direct;
    const QString name = fileNamePart(stored);
    for (const QString &entry : folder.entryList(QDir::Files | QDir::Hidden))
        if (entry.compare(name, Qt::CaseInsensitive) == 0)
            return folder.filePath(entry);
    return {};
}

bool bCompareExtension(const QString &one, const QString &other)
{
    return !one.isEmpty() && !other.isEmpty()
        && RightOfLast(one, ".").compare(RightOfLast(other, "."), Qt::CaseInsensitive) == 0;
}

bool bCopyFile(const QString &source, const QString &target, bool ask)
{
    if (source.isEmpty() || target.isEmpty())
        return false;
    if (!FileExists(source)) {
        if (ask)
            MsgErreurFichier(source, FileTrouble::Missing);
        return false;
    }
    if (ask && FileExists(target) && !sameFile(source, target)
        && !confirmed("Le fichier de destination existe déjà : " + target + "\nSouhaitez-vous le remplacer ?",
            Answer::No))
        return false;
    const Outcome outcome = copyFile(source, target);
    if (!outcome)
        ErrorReport("Copie du fichier impossible : " + source + " > " + target, outcome.reason());
    return bool(outcome);
}

bool bDeleteFile(const QString &path, bool ask, bool report)
{
    if (!FileExists(path)) {
        if (report)
            MsgErreurFichier(path, FileTrouble::Missing);
        return true;
    }
    if (ask && !confirmed("Désirez-vous vraiment effacer le fichier ?\n" + path, Answer::No))
        return false;
    errno = 0;
    if (QFile::remove(path))
        return true;
    const int cause = errno;
    if (report)
        ErrorReport("Suppression impossible" + path, frenchReason(cause));
    return false;
}

QString backupName(const QString &path, bool old)
{
    const QString name = fileNamePart(path);
    const QString folder = path.chopped(name.size());
    const auto point = name.indexOf('.', 1); // that of a hidden file belongs to its name
    const QString base = name.left(point);
    if (!old)
        return folder + base + ".bak";
    return folder + base + (point < 0 ? QString() : '_' + name.mid(point + 1)) + ".old";
}

Outcome BackupFile(const QString &path, bool old)
{
    return copyFile(path, backupName(path, old));
}

QString openFileRefusal(const QString &path)
{
    return "Le fichier <" + path + "> est ouvert dans le programme. Choisissez un autre nom.";
}

void MsgErreurFichier(const QString &path, FileTrouble trouble, const QString &reason)
{
    const auto text = [trouble]() -> QString {
        switch (trouble) {
        case FileTrouble::Missing:
            return "Fichier inexistant : ";
        case FileTrouble::NotOpened:
            return "Ouverture impossible";
        case FileTrouble::NotRead:
            return "Erreur de lecture sur le fichier : ";
        case FileTrouble::NotWritten:
            return "Erreur d'écriture sur le fichier : ";
        }
        return {};
    };
    ErrorReport(text() + path, reason);
}
