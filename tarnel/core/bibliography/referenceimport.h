#pragma once

#include "tarnel/database/referencerepository.h"

// References that come from a file. Any thread may run these functions.

namespace tarnel
{

class Base;

enum class OnRefusal { Skip, Stop };

struct ImportReport {
    struct Refusal {
        int index = 0; // among the records handed in, from 0
        QString message;
    };

    int stored = 0;
    std::vector<Refusal> refusals;
};

// Stores them in one transaction, each in the theme of its `themeLabel`, or in "Divers". A reference keeps
// its key when that is free in its theme, since imported texts cite it. One whose model the base lacks gets
// the default model. Those without title or author are refused; with Stop, nothing after the first is stored.
Result<ImportReport> storeImportedReferences(
    Base &base, RecordId document, std::vector<ReferenceRecord> references, OnRefusal onRefusal);

// A .BIB file of the notebook. A failure says what the message box shows, and has changed nothing.
Result<ImportReport> ImporteFichierBiblio(Base &base, RecordId document, const QString &path);

// Each message once, with the numbers of the records that it refused.
QString refusalSummary(const ImportReport &report);

} // namespace tarnel
