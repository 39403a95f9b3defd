#include "common/core/files.h"
#include "tests/support/tarnelprogram.h"

#include <QDir>

using namespace tarnel;

class TestBases : public QObject
{
    Q_OBJECT

private slots:
    void whatWasTypedIsThereAfterARestart()
    {
        Composer composer;
        const QString description = composer.newBase("Mes notes", "Été : 1|2");
        QCOMPARE(description, composer.path("Mes notes/Mes notes.tvq"));
        QCOMPARE(composer.mainWindow().windowTitle(), "Tarnel : Mes notes");
        QCOMPARE(composer.window().windowTitle(), "Été : 1|2 : 1");
        QVERIFY(composer.window().editor().isReadOnly());

        const RecordId first = composer.addNode("Un"), second = composer.addNode("Deux");
        composer.selectNode(first);
        composer.fill("theRichTextBox", "Pluie\u00A0!");
        composer.selectNode(second);
        QCOMPARE(composer.unitText(), "");
        composer.fill("theRichTextBox", "Neige");
        composer.window().showDomain(Domain::Son);

        QVERIFY(composer.restart(description));
        QCOMPARE(composer.unitText(), "Pluie\u00A0!");
        QCOMPARE(composer.storedText(second), "Neige");
        QCOMPARE(composer.window().domain(), Domain::Son);
        QVERIFY(FileExists(composer.path("Mes notes/Mes notes_bdd.old")));
        QCOMPARE(composer.host.errors, QStringList());
    }
};

QTEST_MAIN(TestBases)
#include "tst_bases.moc"
