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
};

QTEST_GUILESS_MAIN(TestSeparatedReferences)
#include "tst_separatedreferences.moc"
