#include "tarnel/core/text/spelling.h"

#include <QTest>
#include <QTextCursor>
#include <QTextDocument>

using namespace tarnel;

class TestSpelling : public QObject
{
    Q_OBJECT

private slots:
    void findsTheUnknownWords()
    {
        const std::unique_ptr<Speller> speller = Speller::load();
        QVERIFY(speller);
        const QString text
            = "Aujourd'hui, l’été est peut-être chaut\u00a0: voyez-vous l'orizon, etc. ? Le cœur, 3ème, "
              "www.zzqx.fr anne@zzqx.fr \ufffc ÉCOLE che\u00advaux, l'\u200bhori\u200bzon\u00ad fô\u00adte "
              "❤\ufe0f [Zzqa 06a] [d'Zzqb 98] [Le Zzqi 1964] [Son Zzqc/Zzqd] [zzqe] [voir la zzqf 12] "
              "[Zzqg\u2029Zzqh 06]";
        const auto unknownWords = [&](int from, int to) {
            QStringList words;
            while (const auto word = speller->nextUnknown(text, from, to)) {
                words << text.mid(word->position, word->text.size());
                from = word->position + word->text.size();
            }
            return words;
        };
        QCOMPARE(unknownWords(0, text.size()),
            QStringList({ "l'orizon", "fô\u00adte", "zzqe", "zzqf", "Zzqg", "Zzqh" }));
        // A word of which a part is selected is checked whole.
        QCOMPARE(unknownWords(text.indexOf("zon"), text.indexOf("COL")), QStringList{ "l'orizon" });
        QVERIFY(speller->suggestions("l'orizon").contains("l'horizon"));
        QCOMPARE(speller->suggestions("orto\u00adgrafe"), speller->suggestions("ortografe"));
        // The likeliest one keeps the elided word in front.
        QCOMPARE(speller->suggestions("l'ortografe").value(0), "l'orthographe");
        QCOMPARE(speller->suggestions("D’ortografe").value(0), "D’orthographe");
    }

    void correctionKeepsTheFormats_data()
    {
        QTest::addColumn<QString>("wrong");
        QTest::addColumn<QString>("corrected");
        QTest::newRow("insertion") << "l'<b>orizon</b>"
                                   << "l'<b>horizon</b>";
        QTest::newRow("deletion") << "<i>M</i>aisson"
                                  << "<i>M</i>aison";
        QTest::newRow("at the end") << "cha<u>pea</u>"
                                    << "cha<u>peau</u>";
        QTest::newRow("another word") << "<b>xyz</b>"
                                      << "<b>mot</b>";
    }

    void correctionKeepsTheFormats()
    {
        QFETCH(QString, wrong);
        QFETCH(QString, corrected);
        QTextDocument unit, expected;
        unit.setHtml(wrong);
        expected.setHtml(corrected);
        QTextCursor word(&unit);
        word.select(QTextCursor::Document);
        correctWord(word, expected.toPlainText());
        QCOMPARE(unit.toHtml(), expected.toHtml());
        QVERIFY(word.atEnd() && !word.hasSelection());
    }
};

QTEST_MAIN(TestSpelling)
#include "tst_spelling.moc"
