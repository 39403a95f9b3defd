#pragma once

#include "tarnel/core/respelling.h"
#include "tarnel/database/referencerepository.h"

// Saving what the user has entered as a reference. The record names its Document, and its theme by
// `themeLabel`; its `id` is 0 for a new reference, else that of the one to rewrite.

namespace tarnel
{

class Base;

struct ReferenceRefusal {
    enum Field { Titre, Auteur, Theme };

    Field field;
    QString message;
};

// The first required field that is missing.
std::optional<ReferenceRefusal> referenceRefusal(const ReferenceRecord &entered);

// The key that saving would give it. A reference keeps its own while the author's first word and the year
// stay, and takes it to another theme where it is free.
Result<QString> keyOfEntry(Base &base, const ReferenceRecord &entered);

// Those among its labels, compared with what the fields showed before.
Respellings respellingsIn(const ReferenceRecord &entered, const ReferenceRecord &shown);

// Theme, labels, key and row in one transaction.
Result<RecordId> saveReference(Base &base, ReferenceRecord entered, const Respellings &respellings = {});

} // namespace tarnel
