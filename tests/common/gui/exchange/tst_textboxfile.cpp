#include "common/core/files.h"
#include "common/gui/exchange/textboxfile.h"
#include "tests/support/testhost.h"

#include <QPlainTextEdit>
#include <QTest>

class TestTextBoxFile : public QObject
{
    Q_OBJECT

private slots:
    void theLimitIs301Lines()
    {
        TestHost host;
        const QString path = host.folder.filePath("long.txt");
        QStringList lines;
        for (int i = 1; i <= 500; ++i)
            lines << QString::number(i);
        QVERIFY(writeFile(path, lines.join("\r\n").toLatin1()));

        QPlainTextEdit box;
        LoadTextBoxFromFile(path, box);
        QCOMPARE(box.toPlainText(), lines.join('\n'));
        LoadTextBoxFromFile(path, box, true);
        QCOMPARE(box.toPlainText(), lines.first(301).join('\n'));

        LoadTextBoxFromFile(host.folder.filePath("absent.txt"), box);
        QCOMPARE(box.blockCount(), 301);
        QCOMPARE(host.errors,
            { "Ouverture impossible" + host.folder.filePath("absent.txt")
                + "\n\nFichier ou dossier introuvable" });
    }
};

QTEST_MAIN(TestTextBoxFile)
#include "tst_textboxfile.moc"
