#include "common/core/files.h"
#include "common/core/tagfile.h"

#include <QDir>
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
        UnitFileTable table{ {},
            { path, { { 1, "un" }, { 2, "deux" }, { 3, "trois" }, { 9, "ailleurs" } } } };
        QCOMPARE(RewriteUnitFile(table, 1, 2).reason(),
            "Ouverture impossible" + path + "\n\n" + frenchReason(ENOENT));
        QVERIFY(writeFile(path, whole));
        QVERIFY(QDir().mkdir(backupName(path, true)));
        QCOMPARE(RewriteUnitFile(table, 1, 2).reason(),
            "Erreur pendant la suppression d'un Objet Document\n\n" + frenchReason(EISDIR));
        QVERIFY(QDir().rmdir(backupName(path, true)));
        QVERIFY(bUnitEntryExists(table, 1, 2));

        QVERIFY(RewriteUnitFile(table, 1, 2));
        QCOMPARE(*readFile(backupName(path, true)), whole);
        QVERIFY(!bUnitEntryExists(table, 1, 2) && bUnitEntryExists(table, 1, 3));
        QVERIFY(RewriteUnitFile(table, 1, 3));
        QVERIFY(RewriteUnitFile(table, 1, 9));
        for (const auto &[file, id] : { std::pair(1, 21), { 0, 1 }, { 2, 1 }, { -1, 1 } }) {
            QVERIFY(!bUnitEntryExists(table, file, id));
            QVERIFY(RewriteUnitFile(table, file, id));
        }
        QCOMPARE(*readFile(path), first + last);
    }
};

QTEST_GUILESS_MAIN(TestTagFile)
#include "tst_tagfile.moc"
