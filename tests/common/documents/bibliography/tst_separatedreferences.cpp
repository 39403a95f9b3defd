#include "common/documents/bibliography/separatedreferences.h"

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
        QCOMPARE(EcritChampsReference(reference, defaultSeparatedFields(), ";"),
            "Auteur A.;Les mots;;;;;;;1998;;;\n");
        QCOMPARE(EcritChampsReference(reference, {}, ";"), "\n");
    }

    void aStandardKeepsItsName()
    {
        ReferenceBiblio standard{ .norme = "ISO 690", .titre = "Références" };
        const SeparatedFields withoutNorme{ &ReferenceBiblio::auteurs, &ReferenceBiblio::titre };
        const SeparatedFields withNorme{ &ReferenceBiblio::auteurs, &ReferenceBiblio::norme };
        QCOMPARE(EcritChampsReference(standard, withoutNorme, ";"), "ISO 690;Références;\n");
        QCOMPARE(EcritChampsReference(standard, withNorme, ";"), ";ISO 690;\n");
        standard.auteurs = "Comité 46";
        QCOMPARE(EcritChampsReference(standard, withoutNorme, ";"), "Comité 46;Références;\n");
    }
};

QTEST_GUILESS_MAIN(TestSeparatedReferences)
#include "tst_separatedreferences.moc"
