#include "common/core/files.h"
#include "common/core/table.h"
#include "common/core/textencoding.h"

#include <QTemporaryDir>
#include <QTest>

class TestTable : public QObject
{
    Q_OBJECT

private slots:
    void exportsReadBack_data()
    {
        QTest::addColumn<int>("format");
        QTest::addColumn<QByteArray>("bytes");
        QTest::newRow("csv") << 0
                             << QByteArray("\"Mot\",\"D\xE9"
                                           "f., note\"\r\n\"a \"\"b\"\"\",\"\"\r\n\"1\r\n2\",\"\t\"\r\n");
        QTest::newRow("prn") << 1
                             << QByteArray("Mot D\xE9"
                                           "f., note\r\na \"b\" \r\n1 2 \t\r\n");
        QTest::newRow("txt") << 2
                             << QByteArray("\"Mot\"\t\"D\xE9"
                                           "f., note\"\r\n\"a \"\"b\"\"\"\t\"\"\r\n\"1\r\n2\"\t\"\t\"\r\n");
    }
    void exportsReadBack()
    {
        QFETCH(int, format);
        QFETCH(QByteArray, bytes);
        const Table table{ { "Mot", "Déf., note" }, { { "a \"b\"", "" }, { "1\n2", "\t" } } };
        const TableFormat &chosen = tableFormats()[format];
        QTemporaryDir folder;
        const QString path = folder.filePath("Fichier" + chosen.extension);
        QVERIFY(exportTable(table, chosen, path));
        QCOMPARE(*readFile(path), bytes);
        if (chosen.quoted)
            QCOMPARE(splitSeparated(decodeText(bytes), chosen.separator),
                QList<QStringList>({ table.header, table.rows[0], table.rows[1] }));
    }

    void separatedValuesReadBack()
    {
        const QStringList fields{ "", "a;b", "\"", "\"a\"", "a\"b", " a ", "1\n2\n", "\";\"", ";", "\"\"",
            "\n" };
        for (const QString separator : { ";", "|", "::", "\t" }) {
            QString line;
            for (const QString &field : fields)
                line += quotedField(field, separator) + separator;
            QCOMPARE(splitSeparated(line + '\n' + line, separator),
                QList<QStringList>({ fields + QStringList(""), fields + QStringList("") }));
        }
    }

    void looseValuesAreReadAsTheyStand_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("separator");
        QTest::addColumn<QList<QStringList>>("records");
        using Records = QList<QStringList>;
        QTest::newRow("quotes inside") << "un \"mot\";\"le\" mot;\"x;y\""
                                       << ";" << Records{ { "un \"mot\"", "\"le\" mot", "x;y" } };
        QTest::newRow("never closed") << "\"a;b\nc;\"d"
                                      << ";" << Records{ { "\"a", "b" }, { "c", "\"d" } };
        QTest::newRow("empty lines") << "a\n\nb\n"
                                     << ";" << Records{ { "a" }, { "" }, { "b" } };
        QTest::newRow("no separator") << "a;b"
                                      << "" << Records{ { "a;b" } };
        QTest::newRow("nothing") << ""
                                 << ";" << Records{};
    }
    void looseValuesAreReadAsTheyStand()
    {
        QFETCH(QString, text);
        QFETCH(QString, separator);
        QFETCH(QList<QStringList>, records);
        QCOMPARE(splitSeparated(text, separator), records);
    }
};

QTEST_GUILESS_MAIN(TestTable)
#include "tst_table.moc"
