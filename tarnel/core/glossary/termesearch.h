#pragma once

#include "common/documents/glossary/glossairesearch.h"
#include "tarnel/database/termerepository.h"

#include <QHash>

// Finding terms in the base. Any thread may run these functions.

namespace tarnel
{

class Base;

struct FoundTerme {
    RecordId document = 0;
    QString label; // "Octet : Informatique"
};

struct FoundTermes {
    QHash<RecordId, FoundTerme> termes;
    std::vector<RecordId> order; // French, by label
};

// In every Document, unless the criteria name a subject: that is the one of `document`.
Result<FoundTermes> findTermes(Base &base, RecordId document, const GlossaireCriteria &criteria);
// One of them as it is now; nothing when it was deleted.
Result<std::optional<FoundTerme>> currentTerme(Base &base, RecordId id);
// The same for all those of a Document.
Result<FoundTermes> currentTermes(Base &base, RecordId document, const QHash<RecordId, FoundTerme> &found);

// Each label with its definition below it, for paper.
Result<QString> printedTermes(Base &base, const std::vector<RecordId> &ids, const QString &separator);

// The term of a subject that a word names: the word itself, else the word in another letter case, else the
// first term of the list that contains it.
Found findWordInSujet(Base &base, RecordId document, RecordId sujet, const QString &word);

} // namespace tarnel
