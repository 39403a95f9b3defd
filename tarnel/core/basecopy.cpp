#include "tarnel/core/basecopy.h"

#include "common/core/files.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/database/base.h"
#include "tarnel/database/engine/connection.h"
#include "tarnel/database/stagedfile.h"

namespace tarnel
{

namespace
{

Outcome copyDescription(const QString &source, const QString &copy, const QString &database)
{
    // A description that has gone meanwhile held nothing that cannot be written again.
    if (const Result<QByteArray> bytes = readFile(source))
        if (const Outcome written = writeFile(copy, *bytes); !written)
            return written;
    return writeDescription(copy, database);
}

// A damaged copy takes a name that is free, never the place of another base.
Outcome mayTakeItsPlace(Base &base, const QString &copy, const QString &database)
{
    const Outcome checked = base.checkCopy(copy);
    if (checked || !base.isDamaged())
        return checked;
    return FileExists(database) ? Outcome::failed("La base est endommagée : <" + database
               + "> n'a pas été remplacé. Donnez un nouveau nom à la copie.")
                                : Outcome::done();
}

} // namespace

Outcome copyBase(Base &base, const QString &description, const QString &target)
{
    const QString database = databaseBeside(target);
    StagedFile newDatabase(database, base.path()), newDescription(target, description);
    Outcome outcome = checkNotInUse(database);
    if (outcome)
        outcome = base.copyTo(newDatabase.path());
    if (outcome)
        outcome = mayTakeItsPlace(base, newDatabase.path(), database);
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
