#include "common/core/files.h"
#include "common/core/tagfile.h"

#include <QTemporaryDir>
#include <QTest>

class TestTagFile : public QObject
{
    Q_OBJECT

private slots:
    void attributes()
    {
        QCOMPARE(sGetTagAttribute("<FILE ID=3 NAME=\"deux mots\">", "NAME"), "deux mots");
        QCOMPARE(sGetTagAttribute("<FILE TYPE=texte ID=3>", "TYPE"), "texte");
        QCOMPARE(lGetTagID("<FILE ID=12>"), 12);
        QCOMPARE(lGetTagID("<FILE ID=\"7\">"), 7);
        QCOMPARE(lGetTagID("<FILE ID=3 NAME=\"a\">"), 3);
        QCOMPARE(lGetTagID("<FILE N=3>"), 0);
    }

    void removesOneBlock()
    {
        const QTemporaryDir folder;
        const QString path = folder.filePath("unites.txt");
        const QByteArray first = "<FILE ID=1>\r\n\xe9t\xe9\r\n</FILE>\r\nentre\r\n",
                         last = "<FILE ID=21>\nc\n</FILE>";
        const QByteArray whole = first + "<FILE ID=2>\r\nb\r\n</FILE>\r\n<FILE ID=3>x</FILE>\r\n" + last;
        QVERIFY(!RewriteUnitFile(path, 2));
        QVERIFY(writeFile(path, whole));

        QVERIFY(RewriteUnitFile(path, 2));
        QCOMPARE(*readFile(backupName(path, true)), whole);
        QVERIFY(RewriteUnitFile(path, 3));
        QVERIFY(RewriteUnitFile(path, 9));
        QCOMPARE(*readFile(path), first + last);
    }
};

QTEST_GUILESS_MAIN(TestTagFile)
#include "tst_tagfile.moc"
