#include "common/documents/memo/memoitem.h"

#include "common/core/text.h"

QStringList splitMotsCles(const QString &line)
{
    if (line.isEmpty())
        return {};
    QStringList result;
    for (const QString &mot : line.contains('|') ? line.split('|') : QStringList(line))
        if (const QString trimmed = trimBlanks(mot); !trimmed.isEmpty())
            result << trimmed;
    return result;
}
