#pragma once

#include "tarnel/core/respelling.h"
#include "tarnel/database/termerepository.h"

// Saving what the user has entered as a term. The record names its Document, and its subject by
// `themeLabel`; its `id` is 0 for a new term, else that of the one to rewrite, and `terme` is then that
// one's word.

namespace tarnel
{

class Base;

struct TermeRefusal {
    enum Field { Terme, Sujet };

    Field field;
    QString message;
};

// A missing word or subject, or a word that the subject has already. A term that stays in its subject may
// have a twin there: imports make some.
Result<std::optional<TermeRefusal>> termeRefusal(Base &base, const TermeRecord &entered);

// Subject, language and row in one transaction.
Result<RecordId> saveTerme(Base &base, TermeRecord entered, const Respellings &respellings = {});

} // namespace tarnel
