#include "tarnel/core/bibliography/keys.h"

#include "common/core/text.h"
#include "common/documents/bibliography/referencekeys.h"

#include <cmath>

namespace tarnel
{

namespace
{

// The last two digits of the year's number, which has no leading zero: "05" gives "5".
QString yearPart(const QString &annee)
{
    if (trimBlanks(annee).isEmpty())
        return {};
    return QString::number(std::trunc(numericValue(annee)), 'f', 0).right(2);
}

} // namespace

QString sGenereCleReference(
    const QString &auteur, const QString &annee, const std::function<bool(const QString &)> &isTaken)
{
    const QString name = wordForKey(auteur);
    const QString year = yearPart(annee);
    const bool showsYear = year.size() == 2;
    if (trimBlanks(auteur).isEmpty() && !showsYear)
        return {};

    const QString withYear = '[' + name + ' ' + year;
    const QString plain = showsYear ? withYear : '[' + name;
    if (!isTaken(plain + ']') && !isTaken(plain + "a]"))
        return plain + ']';
    for (char letter = 'b'; letter <= 'z'; ++letter)
        if (const QString key = withYear + letter + ']'; !isTaken(key))
            return key;
    return withYear + "?]";
}

} // namespace tarnel
