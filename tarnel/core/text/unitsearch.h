#pragma once

#include "tarnel/core/text/textquery.h"
#include "tarnel/database/records.h"

// Searching and replacing beyond the unit on show. The units are read from the base, in whileWaiting, so
// those of the open Documents must have been stored.

namespace tarnel
{

class DocumentSession;

// Document: from the current node to the end of its tree. Base: then the other Documents, then the start of
// this one.
enum class SearchScope { Unit, Document, Base };

struct UnitPlace {
    RecordId document = 0;
    RecordId node = 0;
};

// A unit that cannot be read does not keep the others from being searched. `unreadable` is the message about
// it, empty when all were read.
struct UnitSearch {
    std::optional<UnitPlace> hit;
    QString unreadable;
};

// The first unit behind the current one that holds the text. Through the base, the current one comes last.
Result<UnitSearch> findNextUnit(DocumentSession &start, SearchScope scope, const TextQuery &query);

// Changes the units in one transaction, and then the texts on show alike. Through a Document it begins at
// `from` of the current unit. The hit is the last unit that was changed.
Result<UnitSearch> replaceInUnits(
    DocumentSession &start, int from, SearchScope scope, const TextQuery &query, const QString &replacement);

} // namespace tarnel
