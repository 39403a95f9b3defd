#include "common/documents/memo/memoitem.h"

#include "common/core/text.h"

QStringList splitMotsCles(const QString &line)
{
    QStringList result;
    for (const QString &mot : line.split('|', Qt::SkipEmptyParts))
        if (const QString trimmed = trimBlanks(mot); !trimmed.isEmpty())
            result << trimmed;
    return result;
}
