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
};

QTEST_GUILESS_MAIN(TestSeparatedReferences)
#include "tst_separatedreferences.moc"
