#include "tarnel/database/engine/connection.h"

#include "common/core/files.h"
#include "common/core/heldfile.h"
#include "common/core/host.h"
#include "tarnel/database/engine/pagecheck.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QScopeGuard>
#include <QThread>
#include <cerrno>
#include <sqlcipher/sqlite3.h>
#include <unistd.h>

namespace tarnel
{

namespace
{

const QString damagedReason = "La base est endommagée ou incomplète";
const QString readOnlyReason = "La base est en lecture seule";
const QString movedReason = "La base a été déplacée, remplacée ou supprimée depuis son ouverture";
const QString alteredReason = "La base a été modifiée par un autre programme depuis son ouverture";

// The engine says no more than this of a page that its cipher refuses.
bool isCipherFailure(int code, sqlite3 *engine)
{
    return code == SQLITE_ERROR && qstrcmp(sqlite3_errmsg(engine), sqlite3_errstr(code)) == 0;
}

// The engine tries a journal that it cannot make once more, for reading, and then reports it as missing.
int openError(sqlite3 *engine)
{
    const QString path = QFile::decodeName(sqlite3_db_filename(engine, "main"));
    const bool writable = access(QFile::encodeName(QFileInfo(path).path()).constData(), W_OK) == 0;
    return writable ? sqlite3_system_errno(engine) : errno;
}

QByteArray startOf(QFile &file)
{
    return file.seek(0) ? file.read(64) : QByteArray();
}

QString reasonOf(int code, sqlite3 *engine)
{
    switch (code) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
        return "La base est utilisée par un autre programme";
    case SQLITE_NOTADB:
        return "Ce fichier n'est pas une base, ou son mot de passe est différent : voyez « Mot de passe » "
               "dans l'aide (F1)";
    case SQLITE_CORRUPT:
        return damagedReason;
    case SQLITE_READONLY:
        return sqlite3_extended_errcode(engine) == SQLITE_READONLY_DBMOVED ? movedReason : readOnlyReason;
    case SQLITE_FULL:
        return frenchReason(ENOSPC);
    case SQLITE_NOMEM:
        return frenchReason(ENOMEM);
    case SQLITE_PERM:
        return frenchReason(EACCES);
    case SQLITE_TOOBIG:
        return "Texte trop long pour la base";
    case SQLITE_CANTOPEN:
        return frenchReason(openError(engine));
    case SQLITE_IOERR:
        return frenchReason(sqlite3_system_errno(engine));
    default:
        if (isCipherFailure(code, engine))
            return damagedReason;
        return "La base refuse l'opération (erreur n°" + QString::number(code) + ')';
    }
}

} // namespace

void throwMissingRow(const QByteArray &table, const QByteArray &column)
{
    throw DatabaseError{ "Aucun enregistrement dans la table <" + table + "> pour le champ <" + column
        + '>' };
}

QString journalOf(const QString &path)
{
    return path + "-journal";
}

void discardJournalOf(const QString &path)
{
    QFile::remove(journalOf(path));
}

Connection::~Connection()
{
    close();
}

void Connection::open(const QString &path, const QString &password)
{
    if (!FileExists(path))
        throw DatabaseError{ frenchReason(QFileInfo(path).isDir() ? EISDIR : ENOENT) };
    if (isHeldFile(path))
        throw DatabaseError{ heldFileReason };
    m_file.setFileName(QFileInfo(path).absoluteFilePath());
    if (!m_file.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
        throw DatabaseError{ frenchReason(errno) };
    holdFile(m_file.fileName());

    check(sqlite3_open_v2(QFile::encodeName(m_file.fileName()).constData(), &m_engine,
        SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr));
    if (sqlite3_db_readonly(m_engine, "main") == 1)
        throw DatabaseError{ readOnlyReason };
    refuseLostPages(m_engine);
    const QByteArray key = password.toUtf8();
    check(sqlite3_key(m_engine, key.constData(), int(key.size())));
    // A page that leaves the cache must be decrypted again: 16 MB hold the indexes of a large bibliography.
    // The locking mode only keeps a lock; the empty transaction takes it. The cipher's settings stay as they
    // are: with them the sqlcipher shell opens a closed base by its key alone.
    runScript("PRAGMA cipher_compatibility = 3; PRAGMA locking_mode = EXCLUSIVE; PRAGMA temp_store = MEMORY;"
              "PRAGMA cache_size = -16384; BEGIN EXCLUSIVE; COMMIT");
    m_password = password;
    m_start = m_openedStart = startOf(m_file);
}

void Connection::close()
{
    for (sqlite3_stmt *statement : std::as_const(m_prepared))
        sqlite3_finalize(statement);
    m_prepared.clear();
    sqlite3_close_v2(std::exchange(m_engine, nullptr));
    if (m_file.isOpen()) {
        m_file.close();
        releaseFile(m_file.fileName());
    }
    m_damaged = false;
}

void Connection::throwDamaged()
{
    m_damaged = true;
    throw DatabaseError{ damagedReason };
}

bool Connection::hasMoved() const
{
    return !isHeldFile(m_file.fileName());
}

int Connection::state()
{
    const QByteArray sql = "PRAGMA user_version";
    sqlite3_stmt *statement = borrow(sql);
    const QScopeGuard done([&] { giveBack(sql, statement); });
    check(sqlite3_step(statement));
    return sqlite3_column_int(statement, 0);
}

void Connection::checkUnaltered()
{
    checkUsable();
    if (startOf(m_file) != m_start)
        throw DatabaseError{ alteredReason };
}

void Connection::checkInPlace()
{
    checkUnaltered();
    if (hasMoved())
        throw DatabaseError{ movedReason };
}

void Connection::prepareWrite()
{
    if (!m_writing)
        checkInPlace();
    m_writing = true;
}

void Connection::settle()
{
    // After a failed write the engine restores the file only at the next read. Until then the disk would stay
    // full, and the file be unsound without its journal.
    sqlite3_exec(m_engine, "PRAGMA schema_version", nullptr, nullptr, nullptr);
    m_start = startOf(m_file);
}

void Connection::compact()
{
    checkInPlace();
    const QScopeGuard written([this] { settle(); });
    runScript("VACUUM");
}

void Connection::runScript(const QByteArray &sql)
{
    checkUsable();
    check(sqlite3_exec(m_engine, sql.constData(), nullptr, nullptr, nullptr));
}

void Connection::checkUsable() const
{
    // One thread uses the base at a time: while work runs on a worker thread, the main thread leaves it
    // alone.
    Q_ASSERT(!qApp || QThread::currentThread() != qApp->thread() || !isWorkRunning());
    if (!m_engine)
        throw DatabaseError{ "Aucune base n'est ouverte" };
    if (!m_failure.isEmpty())
        throw DatabaseError{ m_failure };
}

void Connection::check(int code)
{
    if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE)
        return;
    const QString reason = reasonOf(code, m_engine);
    if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB || isCipherFailure(code, m_engine))
        m_damaged = true;
    if (m_depth > 0)
        m_failure = reason;
    throw DatabaseError{ reason };
}

void Connection::runKept(const QByteArray &sql)
{
    sqlite3_stmt *statement = borrow(sql);
    const QScopeGuard done([&] { giveBack(sql, statement); });
    check(sqlite3_step(statement));
}

sqlite3_stmt *Connection::borrow(const QByteArray &sql)
{
    checkUsable();
    sqlite3_stmt *statement = m_prepared.take(sql);
    if (!statement)
        check(sqlite3_prepare_v2(m_engine, sql.constData(), int(sql.size()), &statement, nullptr));
    return statement;
}

void Connection::giveBack(const QByteArray &sql, sqlite3_stmt *statement)
{
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
    m_prepared.insert(sql, statement);
}

Connection::Transaction::Transaction(Connection &connection)
    : m_connection(connection)
{
    m_connection.runKept(m_connection.m_depth == 0 ? "BEGIN" : "SAVEPOINT part");
    ++m_connection.m_depth;
}

void Connection::Transaction::commit()
{
    const bool outermost = m_connection.m_depth == 1;
    if (outermost && m_connection.m_writing) {
        // This also touches the first page, see m_start.
        m_connection.runScript("PRAGMA user_version = " + QByteArray::number(m_connection.state() + 1));
        if (m_connection.hasMoved())
            throw DatabaseError{ movedReason };
    }
    m_connection.runKept(outermost ? "COMMIT" : "RELEASE part");
    m_committed = true;
}

Connection::Transaction::~Transaction()
{
    const bool outermost = --m_connection.m_depth == 0;
    sqlite3 *engine = m_connection.m_engine;
    if (outermost) {
        if (!m_committed) // This fails when the engine has rolled back by itself, which is as good.
            sqlite3_exec(engine, "ROLLBACK", nullptr, nullptr, nullptr);
        m_connection.m_failure.clear();
        if (std::exchange(m_connection.m_writing, false))
            m_connection.settle();
    } else if (!m_committed && m_connection.m_failure.isEmpty()) {
        const int code = sqlite3_exec(engine, "ROLLBACK TO part; RELEASE part", nullptr, nullptr, nullptr);
        if (code != SQLITE_OK)
            m_connection.m_failure = reasonOf(code, engine);
    }
}

} // namespace tarnel
