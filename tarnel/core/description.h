#pragma once

#include "common/core/outcome.h"
#include "common/documents/records/recordlist.h"
#include "tarnel/database/domain.h"

namespace tarnel
{

// The small .tvq file by which the user knows a base: it names the database and remembers the last tab.
struct Description {
    QString name; // of the database file
    QString folder; // where that was seen last
    std::optional<Domain> lastDomain;
};

// The Document window in front and its tab.
struct LastPlace {
    RecordId document;
    Domain domain;
};

// Fails for a file of another kind, which must never be written to.
Result<Description> readDescription(const QString &path);

// Beside the description, by the name that it stores or by its own; else in the folder named or in the
// program's. Empty when it is in none.
QString findDatabase(const Description &description, const QString &descriptionPath);

// Keys and comments that are not ours stay; so does the last place when none is given.
Outcome writeDescription(const QString &path, const QString &database, std::optional<LastPlace> place = {});

// Name.bdd beside Name.tvq.
QString databaseBeside(const QString &descriptionPath);
// name2.bdd, for a new base that leaves the old one there.
QString secondDatabaseBeside(const QString &descriptionPath);

} // namespace tarnel
