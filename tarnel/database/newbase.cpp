#include "tarnel/database/newbase.h"

#include "common/core/files.h"
#include "tarnel/database/base.h"
#include "tarnel/database/engine/connection.h"
#include "tarnel/database/engine/schema.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryFile>
#include <cerrno>

namespace tarnel
{

Outcome createBase(const QString &path, const QString &password)
{
    const QString failure = "Création de la base <" + path + "> impossible.";
    QTemporaryFile draft(path + ".XXXXXX");
    Connection connection;
    const Outcome created = connection.attempt(failure, [&] {
        if (!draft.open())
            throw DatabaseError{ frenchReason(errno) };
        connection.open(draft.fileName(), password);
        need(connection.transaction(failure, [&] { createTables(connection); }));
        if (const Outcome copied = copyFile(connection.file(), path); !copied)
            throw DatabaseError{ copied.reason() };
        discardJournalOf(path);
    });
    connection.close();
    if (draft.isOpen())
        discardJournalOf(draft.fileName()); // the engine leaves it on a full disk
    return created;
}

Outcome createBaseFrom(const QString &reference, const QString &path, const QString &password)
{
    // The copy is tried in the place of the reference, which may be read-only.
    const QString failure = "Copie du fichier impossible : " + reference + " > " + path + "\n\n";
    QTemporaryFile draft(path + ".XXXXXX");
    if (!draft.open())
        return Outcome::failed(failure + frenchReason(errno));
    if (const Outcome copied = copyFile(reference, draft.fileName()); !copied)
        return Outcome::failed(failure + copied.reason());

    Base base;
    if (const Outcome opened = base.open(draft.fileName(), password); !opened)
        return Outcome::failed(QString(opened.reason()).replace(draft.fileName(), reference));
    if (const QStringList missing = base.missingLists(); !missing.isEmpty())
        return Outcome::failed(failure + missing.first());
    return base.copyTo(path);
}

Outcome createBaseFromDefault(const QString &reference, const QString &path, const QString &password)
{
    if (!QFileInfo::exists(reference) && QDir().mkpath(QFileInfo(reference).absolutePath())) {
        // A folder that cannot hold it does not keep the user from a new base.
        std::ignore = createBase(reference, password);
    }
    return createBaseFrom(reference, path, password) ? Outcome::done() : createBase(path, password);
}

} // namespace tarnel
