#include "common/core/textencoding.h"

#include <QTest>

class TestTextEncoding : public QObject
{
    Q_OBJECT

private slots:
    void reading_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::addColumn<QString>("text");
        QTest::newRow("windows-1252") << QByteArray("\x8Cuvre \x80 \x93"
                                                    "\xE9t\xE9\x94")
                                      << "Œuvre € “été”";
        QTest::newRow("UTF-8 with mark") << QByteArray("\xEF\xBB\xBF"
                                                       "a\r\nb")
                                         << "a\nb";
        QTest::newRow("UTF-8 without mark") << QByteArray("\xC3\xA9t\xC3\xA9") << "été";
        QTest::newRow("cut UTF-8 is windows-1252") << QByteArray("\xC3\xA9t\xC3") << "Ã©tÃ";
        QTest::newRow("all line ends") << QByteArray("a\r\nb\nc\rd\r\r\ne") << "a\nb\nc\nd\n\ne";
        QTest::newRow("empty") << QByteArray() << "";
    }
    void reading()
    {
        QFETCH(QByteArray, bytes);
        QFETCH(QString, text);
        QCOMPARE(decodeText(bytes), text);
    }

    void aCharacterOutsideTheSetMakesTheFileUtf8()
    {
        QCOMPARE(encodeText("été\n", TextKind::Western), QByteArray("\xE9t\xE9\r\n"));
        QCOMPARE(encodeText("λ\n", TextKind::Western), QByteArray("\xEF\xBB\xBF\xCE\xBB\r\n"));
        // A reader that does not know the mark takes it for a line of its own and still reads the first
        // keyword.
        QCOMPARE(
            encodeText("le_mot λ\n", TextKind::Keywords), QByteArray("\xEF\xBB\xBF\r\nle_mot \xCE\xBB\r\n"));
    }

    void writingAgainAndAgainAddsNothing()
    {
        QString text = "a\r\nb\n\nc\rd — œ 😀";
        for (int i = 0; i < 3; ++i)
            text = decodeText(encodeText(text));
        QCOMPARE(text, QString("a\nb\n\nc\nd — œ 😀"));
    }

    void textsThatLookLikeUtf8ComeBack()
    {
        for (const QString text : { "CAFÉ…", "Ã©", "ï»¿é", "Â» œuvre" })
            for (const TextKind kind : { TextKind::Plain, TextKind::Western })
                QCOMPARE(decodeText(encodeText(text, kind)), text);
    }

    void everyByteComesBack()
    {
        QByteArray bytes;
        for (int i = 1; i < 256; ++i)
            bytes += char(i);
        QCOMPARE(encodeCharacters(decodeCharacters(bytes)), bytes);
    }
};

QTEST_GUILESS_MAIN(TestTextEncoding)
#include "tst_textencoding.moc"
