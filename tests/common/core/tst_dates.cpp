#include "common/core/dates.h"

#include <QTest>

class TestDates : public QObject
{
    Q_OBJECT

private slots:
    void todayAndNow()
    {
        QCOMPARE(sDateDuJour(QDate(2001, 3, 5)), QString("05/03/2001"));
        QCOMPARE(sHeureMinuteDuMoment(QTime(9, 5, 59)), QString("09:05"));
        QCOMPARE(sMoisDuJour(" "), QDate::currentDate().toString("MM"));
    }

    void readingDates_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("date");
        for (const auto &[text, date] : std::initializer_list<std::pair<const char *, const char *>>{
                 { "25/12/1999", "25/12/1999" }, { "5/3/01 10:22:00", "05/03/2001" },
                 { "1999-12-25", "25/12/1999" }, { "31.1.30", "31/01/1930" }, { "31/02/2001", "31/02/2001" },
                 { "vers 1950", "vers 1950" }, { "", "" } })
            QTest::newRow(text) << QString(text) << QString(date);
    }
    void readingDates()
    {
        QFETCH(QString, text);
        QFETCH(QString, date);
        QCOMPARE(sFormatDate(text), date);
    }

    void partsOfADate()
    {
        QCOMPARE(sAnneeDuJour("25/12/1999") + sMoisDuJour("25/12/1999"), QString("199912"));
        QCOMPARE(sAnneeDuJour("vers 1950"), QString());
    }

    void durations()
    {
        QCOMPARE(lCombienSecondes("1:02:03"), 3723);
        QCOMPARE(lCombienSecondes("02:03"), 123);
        QCOMPARE(lCombienSecondes("45"), 45);
        QCOMPARE(lCombienSecondes("123:45:678"), 23 * 3600 + 45 * 60 + 67);
        QCOMPARE(lCombienSecondes("9:06:08"), 32768);
        QCOMPARE(lCombienSecondes(""), 0);
        QCOMPARE(sCalculTemps(3725), QString("01:02:05"));
        QCOMPARE(sCalculTemps(86400 + 3661), QString("25:01:01"));
        QCOMPARE(sCalculTemps(-5), QString("00:00:00"));
    }

    void timesInAText_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("time");
        QTest::newRow("hours") << "1:2:3"
                               << "01:02:03";
        QTest::newRow("minutes") << "2:3"
                                 << "00:02:03";
        QTest::newRow("words around") << "Début 1:02:03 fin"
                                      << "01:02:03";
        QTest::newRow("more words around") << "Au début 2:03 12 fois"
                                           << "00:02:03";
        QTest::newRow("all digits count") << "123:45:06"
                                          << "123:45:06";
        QTest::newRow("no time") << "42"
                                 << "";
    }
    void timesInAText()
    {
        QFETCH(QString, text);
        QFETCH(QString, time);
        QCOMPARE(sExtraireTemps(text), time);
        QCOMPARE(sExtraireTemps("42", true), QString("00:00:42"));
    }
};

QTEST_GUILESS_MAIN(TestDates)
#include "tst_dates.moc"
