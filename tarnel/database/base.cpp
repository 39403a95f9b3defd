#include "tarnel/database/base.h"

#include "common/core/files.h"
#include "tarnel/database/engine/pagecheck.h"
#include "tarnel/database/engine/schema.h"
#include "tarnel/database/engine/statement.h"
#include "tarnel/database/stagedfile.h"

#include <QFileInfo>
#include <sys/stat.h>

namespace tarnel
{

namespace
{

void copyBytes(Connection &connection, const QString &target)
{
    connection.checkUnaltered();
    if (const Outcome copied = copyFile(connection.file(), target); !copied)
        throw DatabaseError{ copied.reason() };
    discardJournalOf(target);
}

// Finds pages of different ages, each of them intact by itself. The engine's cache can hide that the file was
// cut short.
void checkStructure(Connection &connection)
{
    const int pages = Statement(connection, "PRAGMA page_count").count();
    const int pageSize = Statement(connection, "PRAGMA page_size").count();
    const auto answer = Statement(connection, "PRAGMA quick_check(1)").first<QString>();
    if (connection.file().size() < qint64(pages) * pageSize || answer != "ok")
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
    // can be put there once more.
    if (crashed)
        checkStructure(connection);
}

void replaceBackup(Connection &connection, const QString &backup)
{
    connection.checkInPlace();
    StagedFile copy(backup, connection.file().fileName());
    copyBytes(connection, copy.path());
    if (connection.isDamaged() || !hasIntactPages(copy.path(), connection.password()))
        connection.throwDamaged();
    checkStructure(connection);
    connection.checkInPlace(); // for whoever has written during the copy
    if (const Outcome replaced = copy.commit(); !replaced)
        throw DatabaseError{ replaced.reason() };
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
    return Outcome::failed(
        "Erreur à la fermeture de la base courante\n\nLa base est endommagée : sa copie de sauvegarde <"
        + backup + "> n'a pas été remplacée.");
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
