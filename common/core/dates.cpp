#include "common/core/dates.h"

#include "common/core/text.h"

#include <QRegularExpression>

namespace
{

QString twoDigits(int number)
{
    return QString::number(number).rightJustified(2, '0');
}

QString duration(int hours, int minutes, int seconds)
{
    return twoDigits(hours) + ':' + twoDigits(minutes) + ':' + twoDigits(seconds);
}

int valueOf(const QString &text)
{
    return qRound(std::clamp(numericValue(text), -1e9, 1e9));
}

std::optional<QDate> todayOr(const QString &text)
{
    return text.trimmed().isEmpty() ? QDate::currentDate() : dateOf(text);
}

} // namespace

QString sDateDuJour(const QDate &day)
{
    return day.toString("dd/MM/yyyy");
}

QString sHeureMinuteDuMoment(const QTime &now)
{
    return now.toString("HH:mm");
}

std::optional<QDate> dateOf(const QString &text)
{
    static const QRegularExpression pattern("^\\s*(\\d{1,4})([/.-])(\\d{1,2})\\2(\\d{1,4})(?!\\d)");
    const auto match = pattern.match(text);
    if (!match.hasMatch())
        return {};
    QString year = match.captured(4);
    QString day = match.captured(1);
    if (day.size() > 2)
        std::swap(day, year);
    int number = year.toInt();
    if (year.size() <= 2)
        number += number < 30 ? 2000 : 1900;
    const QDate date(number, match.captured(3).toInt(), day.toInt());
    return date.isValid() ? std::optional(date) : std::nullopt;
}

QString sFormatDate(const QString &text)
{
    const auto date = dateOf(text);
    return date ? sDateDuJour(*date) : text;
}

QString sAnneeDuJour(const QString &text)
{
    const auto date = todayOr(text);
    return date ? date->toString("yyyy") : QString();
}

QString sMoisDuJour(const QString &text)
{
    const auto date = todayOr(text);
    return date ? date->toString("MM") : QString();
}

int lCombienSecondes(const QString &time)
{
    const QStringList parts = time.split(':');
    if (parts.size() == 1)
        return valueOf(time);
    const int first = valueOf(parts[0].right(2));
    if (parts.size() == 2)
        return first * 60 + valueOf(parts[1].left(2));
    return first * 3600 + valueOf(parts[1].right(2)) * 60 + valueOf(parts[2].left(2));
}

QString sCalculTemps(int seconds)
{
    const int all = std::max(seconds, 0);
    return duration(all / 3600, all / 60 % 60, all % 60);
}

QString sExtraireTemps(const QString &text, bool bareNumber)
{
    const auto colon = text.indexOf(':');
    if (colon < 0)
        return bareNumber && !text.isEmpty() ? duration(0, 0, valueOf(text)) : QString();
    // Words may stand in front of the time and behind it.
    const QStringList parts = text.mid(text.lastIndexOf(' ', colon) + 1).split(':');
    const int last = valueOf(LeftOf(parts.value(2, parts[1]), " "));
    return parts.size() == 2 ? duration(0, valueOf(parts[0]), last)
                             : duration(valueOf(parts[0]), valueOf(parts[1]), last);
}
