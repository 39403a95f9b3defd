#pragma once

#include "common/core/text.h"
#include "tarnel/database/records.h"

#include <QStringList>

namespace tarnel
{

// The order of every sorted list of rows: French, and the older one first among equal texts.
inline bool labelLess(const Label &one, const Label &other)
{
    const int order = frenchCompare(one.text, other.text);
    return order != 0 ? order < 0 : one.id < other.id;
}

inline QStringList labelTexts(const Labels &labels)
{
    QStringList texts;
    for (const Label &label : labels)
        texts << label.text;
    return texts;
}

} // namespace tarnel
