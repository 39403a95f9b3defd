#pragma once

#include "tarnel/core/media/inspection.h"

#include <QStringList>

namespace tarnel
{

class Base;

struct MemoImportOrder {
    RecordId document = 0;
    QString path;
    DurationReader filmDuration = {};
};

struct ImportedMemo {
    RecordId root = 0; // its first node
    QStringList missingFiles; // linked files that were not found, each once
};

// Appends a memo of the notebook to a Document's tree, below a root named after its file. The files linked to
// its sheets become media elements, which the texts cite. After a failure, whose reason is a whole message,
// the base is as it was.
Result<ImportedMemo> ImporteAncienMemo(Base &base, const MemoImportOrder &order);

} // namespace tarnel
