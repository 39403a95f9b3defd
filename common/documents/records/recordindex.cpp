#include "common/documents/records/recordindex.h"

#include "common/core/text.h"

namespace
{

char16_t folded(char16_t character)
{
    if (character < 0x80)
        return character >= u'A' && character <= u'Z' ? char16_t(character + 32) : character;
    return character == u'’' ? u'\'' : QChar(character).toCaseFolded().unicode();
}

} // namespace

QString folded(const QString &text)
{
    QString result(text.size(), Qt::Uninitialized);
    std::transform(text.begin(), text.end(), result.begin(), [](QChar c) { return folded(c.unicode()); });
    return result;
}

void TextIndex::clear(qsizetype expected)
{
    m_records.clear();
    m_records.reserve(expected);
}

size_t TextIndex::hash(const QString &text)
{
    size_t hash = 0xcbf29ce484222325;
    for (const QChar c : text)
        hash = (hash ^ folded(c.unicode())) * 0x100000001b3;
    return hash;
}

void tidyLine(QString &value)
{
    if (value.isEmpty())
        return;
    const auto isLineEnd = [](QChar c) { return c == u'\n' || c == u'\r'; };
    if (std::any_of(value.cbegin(), value.cend(), isLineEnd))
        value = oneLine(value);
    if (value.startsWith(u' ') || value.endsWith(u' '))
        value = trimBlanks(value);
}

void tidyRubrique(QString &name)
{
    tidyLine(name);
    if (name.isEmpty())
        name = rubriqueDivers;
}

QString rubrique(QString name)
{
    tidyRubrique(name);
    return name;
}

QStringList inFrenchOrder(QStringList names)
{
    std::sort(names.begin(), names.end(), [](const QString &one, const QString &other) {
        const int order = frenchCompare(one, other);
        return order != 0 ? order < 0 : one < other;
    });
    return names;
}
