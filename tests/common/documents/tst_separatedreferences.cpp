#include "common/core/table.h"
#include "common/documents/separatedreferences.h"

#include <QTest>

class TestSeparatedReferences : public QObject
{
    Q_OBJECT

private slots:
    void everyChosenFieldHasItsSeparator()
    {
        ReferenceBiblio reference;
        reference.auteurs = " Auteur A. ";
        reference.titre = "Les mots";
        reference.annee = "1998";
        ChampsSepares champs;
        champs.norme = true;
        QCOMPARE(EcritChampsReference(reference, champs, ";"), "Auteur A.;;Les mots;;;;;;;1998;;;\n");
        ChampsSepares aucun{ false, false, false, false, false, false, false, false, false, false, false,
            false };
        QCOMPARE(EcritChampsReference(reference, aucun, ";"), "\n");
    }

    void readingBackGivesTheSameValues()
    {
        ReferenceBiblio reference;
        reference.auteurs = "Dupont; Martin";
        reference.titre = "\"Les mots\" de Sartre";
        reference.revue = "\"";
        reference.edition = "-1";
        reference.description = "Une ligne ;\n\"une autre\"";
        QString two = EcritChampsReference(reference, {}, ";");
        two += two;
        const QStringList fields{ reference.auteurs, reference.titre, reference.revue, reference.edition, "",
            "", "", "", "", "", reference.description, "" };
        QCOMPARE(splitSeparated(two, ";"), QList<QStringList>({ fields, fields }));
    }
};

QTEST_GUILESS_MAIN(TestSeparatedReferences)
#include "tst_separatedreferences.moc"
