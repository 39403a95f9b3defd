#include "tarnel/database/base.h"

#include "common/core/files.h"
#include "common/core/heldfile.h"
#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"
#include "tarnel/database/stagedfile.h"

#include <QFileInfo>
#include <sys/stat.h>

namespace tarnel
{

namespace
{

constexpr qint64 firstPage = 1024;

void copyBytes(Connection &connection, const QString &target)
{
    connection.checkUnaltered();
    if (const Outcome copied = copyFile(connection.file(), target); !copied)
        throw DatabaseError{ copied.reason() };
    discardJournalOf(target);
}

// "quick_check" finds pages of different ages, each of them intact by itself. "integrity_check" also compares
// the indexes with their tables.
void checkStructure(Connection &connection, const QByteArray &check)
{
    if (Statement(connection, "PRAGMA " + check + "(1)").first<QString>() != "ok")
        connection.throwDamaged();
}

// Whether a crash left changes that the engine will undo. It starts a journal with zeros, which it replaces
// before it writes into the base.
bool hasCrashed(const QString &path)
{
    const auto start = readFileStart(QFileInfo(path).canonicalFilePath() + "-journal", 1);
    return start && !start->isEmpty() && start->front() != 0;
}

void openChecked(Connection &connection, const QString &path, const QString &password)
{
    // The engine would take an empty file for a new base.
    if (FileExists(path) && QFileInfo(path).size() == 0)
        throw DatabaseError{ "Le fichier est vide" };
    const bool crashed = hasCrashed(path);
    connection.open(path, password);
    // The engine notices missing pages, but not a last page that is cut short.
    if (connection.file().size() % std::max(1, Statement(connection, "PRAGMA page_size").count()) != 0)
        connection.throwDamaged();
    checkTables(connection);
    // Undoing spoils a backup that has taken the base's place since. Nobody may type into that; the backup
    // can be put there once more. A base whose texts are whole opens, whatever its indexes have lost.
    if (crashed)
        checkStructure(connection, "quick_check");
}

// The cache of a new connection is empty, so that the engine reads and verifies every page in use. That takes
// a closed file: a second connection to the open base would drop its lock.
bool isWhole(const QString &copy, const QString &password)
{
    Connection reader;
    try {
        openChecked(reader, copy, password);
        checkStructure(reader, "integrity_check");
    } catch (const DatabaseError &) {
        if (!reader.isDamaged())
            throw;
        return false;
    }
    return true;
}

// Whether the first `length` bytes of the backup are those of the base.
bool beginsAlike(const QString &backup, QFile &base, qint64 length)
{
    constexpr qint64 pieceSize = 1 << 16;
    QFile copy(backup);
    if (isHeldFile(backup) || !copy.open(QIODevice::ReadOnly | QIODevice::Unbuffered) || !base.seek(0))
        return false;
    while (length > 0) {
        const QByteArray piece = base.read(std::min(length, pieceSize));
        if (piece.isEmpty() || copy.read(piece.size()) != piece)
            return false;
        length -= piece.size();
    }
    return true;
}

// Its date says little: a backup can be that of another base, or a disk can have spoilt it since.
bool isCopy(const QString &backup, QFile &base)
{
    return QFileInfo(backup).size() == base.size() && beginsAlike(backup, base, base.size());
}

void checkCopy(Connection &connection, const QString &copy)
{
    if (!isWhole(copy, connection.password()))
        connection.throwDamaged();
    // Pages that are whole but old can fit together. The first page is new after every change, so a backup
    // that has the same one is of the same state: it still holds what the base has lost.
    QFile &base = connection.file();
    const QString backup = backupName(base.fileName(), true);
    if (beginsAlike(backup, base, firstPage) && !isCopy(backup, base)
        && isWhole(backup, connection.password()))
        connection.throwDamaged();
}

void replaceBackup(Connection &connection, const QString &backup)
{
    connection.checkInPlace();
    if (connection.isDamaged())
        connection.throwDamaged();
    QFile &base = connection.file();
    const bool isMoreReadable = QFile::permissions(backup) & ~base.permissions();
    if (isMoreReadable || !isCopy(backup, base)) {
        StagedFile copy(backup, base.fileName());
        copyBytes(connection, copy.path());
        checkCopy(connection, copy.path());
        connection.checkInPlace(); // for whoever has written during the copy
        if (const Outcome replaced = copy.commit(); !replaced)
            throw DatabaseError{ replaced.reason() };
    }
    discardJournalOf(backup);
}

QString copyFailure(const QString &source, const QString &target)
{
    return "Copie du fichier impossible : " + source + " > " + target;
}

} // namespace

Base::Base()
    : m_connection(std::make_unique<Connection>())
{
}

Base::~Base() = default;

Outcome Base::open(const QString &path, const QString &password)
{
    if (isOpen()) {
        return Outcome::failed("La base <" + this->path()
            + "> est déjà ouverte, vous devez la fermer avant d'en ouvrir une autre.");
    }
    const Outcome opened = m_connection->attempt("Erreur à l'ouverture de la base <" + path + "> ",
        [&] { openChecked(*m_connection, path, password); });
    if (!opened)
        m_connection->close();
    return opened;
}

Outcome Base::close()
{
    const Outcome outcome = isOpen() ? backUp() : Outcome::done();
    m_connection->close();
    return outcome;
}

Outcome Base::backUp()
{
    const QString backup = backupName(path(), true);
    const Outcome outcome
        = m_connection->attempt(copyFailure(path(), backup), [&] { replaceBackup(*m_connection, backup); });
    if (!m_connection->isDamaged())
        return outcome;
    return Outcome::failed("Erreur à la fermeture de la base courante\n\nLa base est endommagée : "
        + (FileExists(backup) ? "sa copie de sauvegarde <" + backup + "> n'a pas été remplacée."
                              : "aucune copie de sauvegarde n'a été faite."));
}

void Base::closeWithoutBackup()
{
    m_connection->close();
}

bool Base::isOpen() const
{
    return m_connection->isOpen();
}

QString Base::path() const
{
    return isOpen() ? m_connection->file().fileName() : QString();
}

Outcome Base::copyTo(const QString &target)
{
    return m_connection->attempt(copyFailure(path(), target), [&] { copyBytes(*m_connection, target); });
}

Outcome Base::checkCopy(const QString &copy)
{
    return m_connection->attempt(
        "Contrôle de la copie <" + copy + "> impossible.", [&] { tarnel::checkCopy(*m_connection, copy); });
}

bool Base::isDamaged() const
{
    return m_connection->isDamaged();
}

Outcome Base::moveTo(const QString &copy)
{
    const QString password = m_connection->password();
    if (const Outcome opens = Base().open(copy, password); !opens)
        return opens;
    m_connection->close();
    return open(copy, password);
}

bool Base::hasMoved() const
{
    return isOpen() && m_connection->hasMoved();
}

bool Base::isOrphaned() const
{
    struct stat facts {
    };
    return isOpen() && fstat(m_connection->file().handle(), &facts) == 0 && facts.st_nlink == 0;
}

Outcome Base::compact()
{
    return m_connection->attempt(
        "Compactage de la base <" + path() + "> impossible.", [&] { m_connection->compact(); });
}

Outcome Base::runTransaction(const std::function<Outcome()> &work)
{
    return m_connection->transaction(storeFailure, [&] { need(work()); });
}

} // namespace tarnel
