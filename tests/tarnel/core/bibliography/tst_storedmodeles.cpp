#include "common/core/settings.h"
#include "tarnel/core/bibliography/storedmodeles.h"
#include "tests/support/fulldisk.h"
#include "tests/support/testbase.h"

#include <QTest>

using namespace tarnel;

class StoredModeles : public QObject
{
    Q_OBJECT

    static QString key(const IniFile &settings, const QString &name)
    {
        return settings.sGetIniString("ModeleBiblio", name);
    }
    static void put(IniFile &settings, const QStringList &values)
    {
        settings.PutIniInt("ModeleBiblio", "NbModele", int(values.size()));
        for (int i = 0; i < values.size(); ++i)
            settings.PutIniString("ModeleBiblio", "DefModele" + QString::number(i + 1), values[i]);
    }

private slots:
    void defaultsOnlyForABaseWithoutModels()
    {
        TestBase base;
        IniFile settings(base.folder.filePath("Tarnel.ini"));
        QVERIFY(InitModelesBiblio(base, settings));
        const ModelesReference modeles = must(readModeles(base));
        QList<qsizetype> lengths;
        for (const QString &name : modeles.names())
            lengths << modeles.text(name)->size();
        QCOMPARE(lengths, QList<qsizetype>({ 192, 193, 174 }));
        QCOMPARE(key(settings, "NbModele"), "");

        must(base.modeles().remove(*must(base.modeles().find("Modèle par défaut"))));
        QVERIFY(InitModelesBiblio(base, settings));
        QCOMPARE(must(readModeles(base)).names().size(), 2);
    }

    void settingsMoveIntoTheBase()
    {
        TestBase base;
        must(base.modeles().store("Modèle par défaut", "ancien"));
        IniFile settings(base.folder.filePath("Tarnel.ini"));
        const QString longText(600, 'x');
        put(settings, { "Mien|<ITALIQUE>a|b", "Modèle par défaut|" + longText, "sans barre" });
        QVERIFY(InitModelesBiblio(base, settings));

        const ModelesReference modeles = must(readModeles(base));
        QCOMPARE(modeles.names(), QStringList({ "Mien", "Modèle par défaut" }));
        QCOMPARE(modeles.text("Mien"), "<ITAL>a|b");
        QCOMPARE(modeles.text("Modèle par défaut"), longText);
        QCOMPARE(key(settings, "DefModele1") + key(settings, "DefModele2"), "");
        QCOMPARE(key(settings, "DefModele3"), "sans barre");
        QCOMPARE(key(settings, "NbModele"), "0");
    }

    void aModelThatWasNotStoredStaysInTheSettings()
    {
        TestBase base;
        IniFile settings(base.folder.filePath("Tarnel.ini"));
        put(settings, { "Mien|<REF>" });
        {
            const FullDisk full;
            QVERIFY(!InitModelesBiblio(base, settings));
        }
        QCOMPARE(key(settings, "DefModele1"), "Mien|<REF>");
        QCOMPARE(key(settings, "NbModele"), "1");
        QVERIFY(InitModelesBiblio(base, settings));
        QCOMPARE(must(readModeles(base)).text("Mien"), "<REF>");
    }
};

QTEST_GUILESS_MAIN(StoredModeles)
#include "tst_storedmodeles.moc"
