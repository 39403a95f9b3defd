#pragma once

#include <QDate>
#include <QString>
#include <QTime>
#include <optional>

// Dates are written dd/mm/yyyy and times hh:mm, whatever the desktop's language.
QString sDateDuJour(const QDate &day = QDate::currentDate());
QString sHeureMinuteDuMoment(const QTime &now = QTime::currentTime());

// The date that a text starts with, the day before the month: 25/12/1999, 5.3.99, 1999-12-25, a time behind
// it or not. Of two-digit years, 00 to 29 belong to the 2000s.
std::optional<QDate> dateOf(const QString &text);

// The same as dd/mm/yyyy; a text that holds no date stays as it is.
QString sFormatDate(const QString &text);

// Four digits and two; today's for a blank text, empty for a text without a date.
QString sAnneeDuJour(const QString &text = {});
QString sMoisDuJour(const QString &text = {});

// "1:02:03", "02:03" or "45" as seconds; each part has at most two digits.
int lCombienSecondes(const QString &time);

// Seconds as hh:mm:ss. The hours do not end at a day.
QString sCalculTemps(int seconds);

// The time in a text, rewritten as hh:mm:ss: "Début 1:2:3 fin" gives "01:02:03". Empty when there is none; a
// bare number counts as seconds when asked for.
QString sExtraireTemps(const QString &text, bool bareNumber = false);
