#include "common/core/files.h"
#include "common/core/table.h"

#include <QTemporaryDir>
#include <QTest>

class TestTable : public QObject
{
    Q_OBJECT

private slots:
    void exports_data()
    {
        QTest::addColumn<int>("format");
        QTest::addColumn<QByteArray>("bytes");
        QTest::newRow("csv")
            << 0 << QByteArray("\"Mot\",\"Déf., note\"\r\n\"a \"\"b\"\"\",\"\"\r\n\"1\r\n2\",\"\t\"\r\n");
        QTest::newRow("prn") << 1 << QByteArray("Mot Déf., note\r\na \"b\" \r\n1 2 \t\r\n");
        QTest::newRow("txt")
            << 2 << QByteArray("\"Mot\"\t\"Déf., note\"\r\n\"a \"\"b\"\"\"\t\"\"\r\n\"1\r\n2\"\t\"\t\"\r\n");
    }
    void exports()
    {
        QFETCH(int, format);
        QFETCH(QByteArray, bytes);
        const Table table{ { "Mot", "Déf., note" }, { { "a \"b\"", "" }, { "1\n2", "\t" } } };
        const TableFormat &chosen = tableFormats()[format];
        QTemporaryDir folder;
        const QString path = folder.filePath("Fichier" + chosen.extension);
        QVERIFY(exportTable(table, chosen, path));
        QCOMPARE(*readFile(path), "\xEF\xBB\xBF" + bytes);
    }
};

QTEST_GUILESS_MAIN(TestTable)
#include "tst_table.moc"
