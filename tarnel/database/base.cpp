#include "tarnel/database/base.h"

#include "common/core/files.h"
#include "common/core/heldfile.h"
#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"
#include "tarnel/database/stagedfile.h"

#include <QFileInfo>
#include <QScopeGuard>
#include <cerrno>
#include <fcntl.h>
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
    const auto start = readFileStart(journalOf(QFileInfo(path).canonicalFilePath()), 1);
    return start && !start->isEmpty() && start->front() != 0;
}

void openChecked(Connection &connection, const QString &path, const QString &password)
{
    // The engine would take an empty file for a new base.
    if (FileExists(path) && QFileInfo(path).size() == 0)
        throw DatabaseError{ "Le fichier est vide" };
    connection.open(path, password);
    // The engine notices missing pages, but not a last page that is cut short.
    if (connection.file().size() % std::max(1, Statement(connection, "PRAGMA page_size").count()) != 0)
        connection.throwDamaged();
    checkTables(connection);
}

// The number of a state that is whole; none when something is damaged. The cache of a new connection is
// empty, so that the engine reads and verifies every page in use. That takes a closed file: a second
// connection to the open base would drop its lock.
std::optional<int> wholeState(const QString &copy, const QString &password)
{
    Connection reader;
    try {
        openChecked(reader, copy, password);
        checkStructure(reader, "integrity_check");
        return reader.state();
    } catch (const DatabaseError &) {
        if (!reader.isDamaged())
            throw;
        return {};
    }
}

// The same of a file that must stay as it is, whatever its rights or a journal beside it.
std::optional<int> wholeStateOfCopy(const QString &file, const QString &password)
{
    const StagedFile copy(file, file);
    return copyFile(file, copy.path()) ? wholeState(copy.path(), password) : std::nullopt;
}

// A backup may have taken the base's place since the crash. Undoing would spoil it, so a copy is tried first:
// the journal of a base that is whole leads to the same state or to the one before, and to no damage. A base
// that still is as its backup has nothing to undo.
bool isJournalForeign(const QString &base, const QString &password)
{
    const std::optional<int> state = checkNotInUse(base) ? wholeStateOfCopy(base, password) : std::nullopt;
    if (!state) // mostly, since the crash came in the middle of a change
        return false;
    if (hasExactBackup(base))
        return true;
    const StagedFile undone(base, base);
    const QScopeGuard removed([&] { discardJournalOf(undone.path()); });
    if (!copyFile(base, undone.path()) || !copyFile(journalOf(base), journalOf(undone.path())))
        return false;
    const std::optional<int> earlier = wholeState(undone.path(), password);
    const bool fits = earlier && (*earlier == *state || *earlier == *state - 1);
    return !fits && checkNotInUse(base);
}

void openAfterCrash(Connection &connection, const QString &path, const QString &password)
{
    const QString base = QFileInfo(path).canonicalFilePath();
    if (isJournalForeign(base, password))
        discardJournalOf(base);
    openChecked(connection, path, password);
    // Where no copy could be tried, undoing may have spoilt a backup. Nobody may type into that; the backup
    // can be put there once more. A base whose texts are whole opens, whatever its indexes have lost.
    checkStructure(connection, "quick_check");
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

// Pages that are whole but old can fit together. The first page is new after every change, so a backup that
// has the same one is of the same state: it still holds what the base has lost.
void compareWithBackup(Connection &connection)
{
    QFile &base = connection.file();
    const QString backup = backupName(base.fileName(), true);
    if (beginsAlike(backup, base, firstPage) && !isCopy(backup, base)
        && wholeStateOfCopy(backup, connection.password()))
        connection.throwDamaged();
}

void checkCopy(Connection &connection, const QString &copy)
{
    if (connection.isDamaged() || !wholeState(copy, connection.password()))
        connection.throwDamaged();
}

// Another base that was put in the place of this one, an old one or a co-author's, is no reason to lose the
// backup until something is stored in it.
bool mayReplaceBackup(const QString &backup, Connection &connection)
{
    return connection.hasStored() || !wholeStateOfCopy(backup, connection.password());
}

void replaceBackup(Connection &connection, const QString &backup)
{
    connection.checkInPlace();
    if (connection.isDamaged())
        connection.throwDamaged();
    QFile &base = connection.file();
    const bool isMoreReadable = QFile::permissions(backup) & ~base.permissions();
    const bool isExact = isCopy(backup, base);
    if (isMoreReadable || !isExact) {
        StagedFile copy(backup, base.fileName());
        copyBytes(connection, copy.path());
        checkCopy(connection, copy.path());
        connection.checkInPlace(); // for whoever has written during the copy
        if (!isExact && !mayReplaceBackup(backup, connection))
            return;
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
    const auto openFile = hasCrashed(path) ? openAfterCrash : openChecked;
    const Outcome opened = m_connection->attempt(
        "Erreur à l'ouverture de la base <" + path + "> ", [&] { openFile(*m_connection, path, password); });
    if (!opened) {
        m_connection->close();
        return opened;
    }
    std::ignore = m_connection->attempt({}, [&] { // a loss is told at closing, and the backup stays
        compareWithBackup(*m_connection);
        if (!missingLists().isEmpty())
            m_connection->throwDamaged();
    });
    return opened;
}

QStringList Base::missingLists()
{
    QStringList sentences;
    std::ignore = m_connection->attempt({}, [&] { sentences = tarnel::missingLists(*m_connection); });
    return sentences;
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

Outcome checkNotInUse(const QString &database)
{
    if (isHeldFile(database))
        return Outcome::failed(heldFileReason + " : " + database);
    QFile file(database);
    struct flock lock {
        .l_type = F_WRLCK, .l_whence = SEEK_SET
    };
    const bool locked = file.open(QIODevice::ReadOnly) && fcntl(file.handle(), F_GETLK, &lock) == 0
        && lock.l_type != F_UNLCK;
    return locked ? Outcome::failed(frenchReason(EBUSY) + " : " + database) : Outcome::done();
}

bool hasExactBackup(const QString &database)
{
    QFile base(database);
    return !isHeldFile(database) && base.open(QIODevice::ReadOnly)
        && isCopy(backupName(database, true), base);
}

} // namespace tarnel
