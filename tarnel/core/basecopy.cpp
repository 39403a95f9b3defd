#include "tarnel/core/basecopy.h"

#include "common/core/files.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/database/base.h"
#include "tarnel/database/engine/connection.h"

#include <QFile>
#include <QUuid>
#include <cerrno>
#include <cstdio>
#include <fcntl.h>

namespace tarnel
{

namespace
{

// A file that is prepared beside its target, and removed unless it takes the target's place.
class StagedFile
{
public:
    explicit StagedFile(const QString &target)
        : m_target(target)
        , m_path(target + '.' + QUuid::createUuid().toString(QUuid::Id128).left(8))
    {
    }
    ~StagedFile() { QFile::remove(m_path); }

    const QString &path() const { return m_path; }

    Outcome commit()
    {
        const bool moved
            = std::rename(QFile::encodeName(m_path).data(), QFile::encodeName(m_target).data()) == 0;
        return moved ? Outcome::done() : Outcome::failed(frenchReason(errno));
    }

private:
    QString m_target, m_path;
};

Outcome copyDescription(const QString &source, const QString &copy, const QString &database)
{
    // A description that has gone meanwhile held nothing that cannot be written again.
    if (const Result<QByteArray> bytes = readFile(source))
        if (const Outcome written = writeFile(copy, *bytes); !written)
            return written;
    return writeDescription(copy, database);
}

} // namespace

Outcome checkNotInUse(const QString &database)
{
    QFile file(database);
    struct flock lock {
        .l_type = F_WRLCK, .l_whence = SEEK_SET
    };
    const bool locked = file.open(QIODevice::ReadOnly) && fcntl(file.handle(), F_GETLK, &lock) == 0
        && lock.l_type != F_UNLCK;
    return locked ? Outcome::failed(frenchReason(EBUSY) + " : " + database) : Outcome::done();
}

Outcome copyBase(Base &base, const QString &description, const QString &target)
{
    const QString database = databaseBeside(target);
    StagedFile newDatabase(database), newDescription(target);
    Outcome outcome = checkNotInUse(database);
    if (outcome)
        outcome = base.copyTo(newDatabase.path());
    if (outcome)
        outcome = copyDescription(description, newDescription.path(), database);
    if (outcome)
        outcome = newDatabase.commit();
    if (!outcome) // without the sentence above it, which names a staged file
        return Outcome::failed(causeOf(outcome));
    discardJournalOf(database);
    return newDescription.commit();
}

} // namespace tarnel
