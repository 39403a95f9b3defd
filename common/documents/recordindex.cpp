#include "common/documents/recordindex.h"

#include "common/core/text.h"
#include "common/core/textencoding.h"
#include "common/documents/glossaire.h"

QString folded(const QString &text)
{
    QString result = text.toCaseFolded();
    if (result.contains(u'’'))
        result.replace(u'’', u'\'');
    return result;
}

void tidyLine(QString &value)
{
    if (value.contains(u'\n') || value.contains(u'\r'))
        value = oneLine(value);
    if (value.startsWith(u' ') || value.endsWith(u' '))
        value = trimBlanks(value);
}

QString rubrique(const QString &name)
{
    QString result = name;
    tidyLine(result);
    return result.isEmpty() ? rubriqueDivers : result;
}

bool holdsText(const QByteArray &bytes)
{
    return !decodeText(bytes).trimmed().isEmpty();
}

QStringList inFrenchOrder(QStringList names)
{
    std::sort(names.begin(), names.end(), [](const QString &one, const QString &other) {
        const int order = frenchCompare(one, other);
        return order != 0 ? order < 0 : one < other;
    });
    return names;
}
