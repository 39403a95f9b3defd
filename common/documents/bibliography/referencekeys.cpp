#include "common/documents/bibliography/referencekeys.h"

#include "common/core/text.h"

#include <QRegularExpression>
#include <cmath>

namespace
{

// A key without its closing bracket, if it has one.
QStringView keyBody(const QString &key)
{
    return QStringView(key).chopped(key.endsWith(u']') ? 1 : 0);
}

// Puts a mark where a key has its letter: behind the year, or behind a blank when there is none.
QString marked(const QString &key, const QString &mark)
{
    const QStringView body = keyBody(key);
    QString result = body.toString();
    if (!body.isEmpty() && !isAsciiDigit(body.back()))
        result += u' ';
    return result + mark + key.mid(body.size());
}

// The last two digits. A number of one digit keeps the place of its sign: " 5".
QString yearForKey(const QString &year)
{
    const double number = std::trunc(numericValue(year));
    const QString digits = QString::number(std::abs(number), 'f', 0);
    return digits.size() > 1 ? digits.right(2) : (number < 0 ? u'-' : u' ') + digits;
}

} // namespace

QString wordForKey(const QString &author)
{
    QString rest = trimBlanks(author);
    QString word = LeftOf(rest, " ");
    while (word.endsWith(u'.')) {
        const QString following = trimBlanks(rest.mid(word.size()));
        if (following.isEmpty())
            break;
        rest = following;
        word = LeftOf(rest, " ");
    }
    QString bare = word;
    if (word.endsWith(u','))
        bare = LeftOf(word, ",");
    else if (word.endsWith(u';')) // a co-author follows
        bare = LeftOf(word, ";");
    else if (word.endsWith(u'.'))
        bare = LeftOf(word, ".");
    // A bracket inside a key would end it too early in the texts that name it.
    bare.remove(u'[').remove(u']');
    return bare.isEmpty() ? word.remove(u'[').remove(u']') : bare;
}

QString sCreeReference(
    const QString &author, const QString &year, const std::function<bool(const QString &)> &isTaken)
{
    const QString key = keyWithoutLetter(author, year);
    if (key.isEmpty() || (!isTaken(key) && !isTaken(withLetter(key, u'a'))))
        return key;
    for (char16_t letter = u'b'; letter <= u'z'; ++letter)
        if (const QString candidate = withLetter(key, letter); !isTaken(candidate))
            return candidate;
    return marked(key, "?");
}

QString nameForKey(const ReferenceBiblio &reference)
{
    for (const QString &name : { reference.norme, reference.auteurs })
        if (!trimBlanks(name).isEmpty())
            return name;
    return LeftOf(trimBlanks(reference.titre), " ");
}

bool bReferenceSuffixee(const QString &key)
{
    const QStringView body = keyBody(key);
    if (body.size() < 2 || body.back() < u'a' || body.back() > u'z')
        return false;
    const QChar before = body[body.size() - 2];
    return isAsciiDigit(before) || before == u' ';
}

QString sSansSuffixeReference(const QString &key)
{
    if (!bReferenceSuffixee(key))
        return key;
    QStringView body = keyBody(key);
    const QString closing = key.mid(body.size());
    body.chop(body[body.size() - 2] == u' ' ? 2 : 1);
    return body.toString() + closing;
}

QString plainKey(const QString &key)
{
    static const QRegularExpression lastResort(R"( ?\?\d*(?=\]?$))");
    return key.contains(u'?') ? QString(key).remove(lastResort) : sSansSuffixeReference(key);
}

QString sReferenceCourte(const QString &key, int characters)
{
    const QStringView body = keyBody(key);
    const QStringView head = body.first(std::min(body.size(), qsizetype(characters + key.contains(u'['))));
    const bool isMarked = bReferenceSuffixee(key) || body.endsWith(u'?');
    const QStringView unmarked = body.chopped(isMarked ? 1 : 0);
    const bool hasYear = unmarked.size() > 3 && isAsciiDigit(unmarked.back());
    const QStringView tail = body.last((hasYear ? 2 : 0) + (isMarked ? 1 : 0));
    return head.toString() + (tail.isEmpty() ? "" : " ") + tail.toString() + key.mid(body.size());
}

QChar letterOf(const QString &key)
{
    return bReferenceSuffixee(key) ? keyBody(key).back() : QChar();
}

QString withLetter(const QString &key, QChar letter)
{
    return marked(key, letter);
}

QString keyWithoutLetter(const QString &author, const QString &year)
{
    const bool hasYear = !trimBlanks(year).isEmpty();
    if (trimBlanks(author).isEmpty() && !hasYear)
        return {};
    return u'[' + wordForKey(author) + (hasYear ? u' ' + yearForKey(year) : QString()) + u']';
}

QString keyVariant(const QString &key, int n)
{
    constexpr int letters = 'z' - 'b' + 1;
    if (n < letters)
        return withLetter(key, QChar(u'b' + n));
    return marked(key, n == letters ? QString("?") : '?' + QString::number(n - letters + 1));
}
