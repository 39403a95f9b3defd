#include "common/documents/glossary/glossaireprint.h"
#include "common/documents/glossary/glossairesearch.h"
#include "common/documents/memo/memoprint.h"
#include "common/documents/memo/memosearch.h"

#include <QtTest>

class SearchAndPrint : public QObject
{
    Q_OBJECT

    GlossaireDocument m_glossaire;
    MemoDocument m_memo;

    // What is printed, with the styles of each piece in front: <gs>, <g> or nothing.
    static QString shown(const Impression &pages)
    {
        QString text;
        for (const PrintedPassage &piece : pages)
            text += (piece.bold || piece.underlined ? QString("<%1%2>")
                                                          .arg(QString(piece.bold ? "g" : ""))
                                                          .arg(QString(piece.underlined ? "s" : ""))
                                                    : QString("<>"))
                + piece.text;
        return text;
    }

private slots:
    void initTestCase()
    {
        m_glossaire.replaceAll({ { "nostalgie", "Regret du passé", "Mots" },
            { "Algèbre", "L’art des x", "Calcul" }, { "Algèbre", "Un mot arabe", "Mots" },
            { "ALGUE D’EAU", "", "Botanique" }, { "nostalgie", "Regret du passé", "Mots" } });

        MemoContent contenu;
        contenu.branches.push_back({ 1, { "NOTES.MMO" } });
        contenu.branches.push_back({ 2, { "Projet", false, { "été", "eau" } } });
        MemoItem feuille{ "Notes", true };
        feuille.auteur = "Dupont";
        feuille.reference = "-1";
        feuille.texte = "Le fleuve.\nL'Été.";
        contenu.branches.push_back({ 3, feuille });
        contenu.branches.push_back({ 3, { "Sous-projet" } });
        contenu.branches.push_back({ 4, { "Seule", true } });
        contenu.branches.push_back({ 2, { "Fin" } });
        m_memo.replaceAll(contenu);
    }

    void termes_data()
    {
        QTest::addColumn<GlossaireCriteria>("criteres");
        QTest::addColumn<QList<int>>("found");

        QTest::newRow("any letter case")
            << GlossaireCriteria{ false, {}, " ALG ", "" } << QList<int>{ 1, 2, 3, 0, 4 };
        QTest::newRow("word and definition")
            << GlossaireCriteria{ false, {}, "alg", "MOT" } << QList<int>{ 2 };
        QTest::newRow("apostrophe in a word")
            << GlossaireCriteria{ false, {}, "d'eau", "" } << QList<int>{ 3 };
        QTest::newRow("apostrophe in a definition")
            << GlossaireCriteria{ false, {}, "", "l'art" } << QList<int>{ 1 };
        QTest::newRow("in a subject")
            << GlossaireCriteria{ true, "Mots", "alg", "" } << QList<int>{ 2, 0, 4 };
        QTest::newRow("subjects are told apart by letter case")
            << GlossaireCriteria{ true, "mots", "", "" } << QList<int>{};
        QTest::newRow("all of a subject")
            << GlossaireCriteria{ true, "Mots", " ", "" } << QList<int>{ 2, 0, 4 };
        QTest::newRow("all") << GlossaireCriteria{ true, {}, "", "" } << QList<int>{ 1, 2, 3, 0, 4 };
        QTest::newRow("nothing asked for") << GlossaireCriteria{ false, "Mots", "", "" } << QList<int>{};
    }
    void termes()
    {
        QFETCH(GlossaireCriteria, criteres);
        QFETCH(QList<int>, found);
        const auto ids = findTermes(m_glossaire, criteres);
        QCOMPARE(QList<int>(ids.begin(), ids.end()), found);
    }

    void resultsThatHaveGone()
    {
        GlossaireDocument glossaire;
        glossaire.replaceAll({ { "a", "1", "S" }, { "b", "", "S" }, { "c", "3", "S" } });
        const auto found = findTermes(glossaire, { true, {}, "", "" });
        glossaire.remove(found[0]);
        QCOMPARE(foundTermesText(chosenTermes(glossaire, found)),
            "\t--- Sujet : S ---\n--> TERME : b\n\n\t--- Sujet : S ---\n--> TERME : c\nDEFINITION : \n3\n\n");
    }

    void shownPosition()
    {
        QCOMPARE(soughtPosition("Un MOT, un mot", "mot"), 11);
        QCOMPARE(soughtPosition("Un MOT", "mot"), 3);
        QCOMPARE(soughtPosition("L’île, l’Île", "l'Île"), 7);
        QCOMPARE(soughtPosition("Un MOT", "x"), -1);
        QCOMPARE(soughtPosition("Un MOT", ""), -1);
    }

    void memo_data()
    {
        QTest::addColumn<QString>("sought");
        QTest::addColumn<bool>("ignoreCase");
        QTest::addColumn<QStringList>("found");

        QTest::newRow("as typed") << "été" << false << QStringList{ "Projet" };
        QTest::newRow("any letter case") << "été" << true << QStringList{ "Projet", "Notes" };
        QTest::newRow("typographic apostrophe") << "L’Été" << false << QStringList{ "Notes" };
        QTest::newRow("name") << "projet" << true << QStringList{ "Projet", "Sous-projet" };
        QTest::newRow("author") << "Dupont" << false << QStringList{ "Notes" };
        QTest::newRow("reference") << "-1" << false << QStringList{ "Notes" };
        QTest::newRow("nothing") << "" << true << QStringList{};
    }
    void memo()
    {
        QFETCH(QString, sought);
        QFETCH(bool, ignoreCase);
        QFETCH(QStringList, found);
        QStringList names;
        for (const MemoNode *node : findInMemo(m_memo, sought, ignoreCase))
            names << node->item().nom;
        QCOMPARE(names, found);
    }

    void memoOnPaper()
    {
        const MemoNode &projet = *m_memo.root()->child(0);
        const MemoNode &notes = *projet.child(0);
        QCOMPARE(branchAsText(projet),
            "SORTIE DE LA BRANCHE :  NOTES.MMO\\Projet\n \n___Projet\n   |___Notes\n   |___Sous-projet\n"
            "      |___Seule\n");
        QCOMPARE(shown(printedBranch(projet)),
            "<gs>IMPRESSION DE LA BRANCHE<g> : NOTES.MMO\\Projet\n\n<>___Projet\n   |__ Notes\n"
            "   |__ Sous-projet\n      |__ Seule\n");
        QCOMPARE(sheetAsText(notes),
            "FEUILLE : NOTES.MMO\\Projet\\Notes\n \nAUTEUR : \n    Dupont\n \nREFERENCE : \n    -1\n \n"
            "CONTENU : \nLe fleuve.\nL'Été.\n");
        QCOMPARE(shown(printedSheet(notes)),
            "<gs>IMPRESSION DE LA FEUILLE<g> : NOTES.MMO\\Projet\\Notes\n\n<g>AUTEUR : \n<>    Dupont\n\n"
            "<g>REFERENCE : \n<>    -1\n\n<g>CONTENU : \n<>Le fleuve.\nL'Été.\n");
        QCOMPARE(shown(printedSheetView(notes.item())),
            "<g>Auteur(s), Thème(s), Renseignement(s) :\n<>\tDupont\n\n"
            "<g>Référence(s) Bibliographique(s) :\n<>\t-1\n\n"
            "<g>Contenu de la Feuille :\n<>Le fleuve.\nL'Été.\n\n");
        QCOMPARE(
            sheetAsText(*projet.child(1)->child(0)), "FEUILLE : NOTES.MMO\\Projet\\Sous-projet\\Seule\n \n");
    }

    void glossaireOnPaper()
    {
        const auto sujets = allSujets(m_glossaire);
        QCOMPARE(glossaireText(sujets),
            "ALGUE D’EAU\n\n \nAlgèbre\nL’art des x\n \nAlgèbre\nUn mot arabe\n \n"
            "nostalgie\nRegret du passé\n \nnostalgie\nRegret du passé\n \n");
        QCOMPARE(shown(glossaireImpression({ sujets[0], sujets[1] })),
            "<gs>\nBotanique\n\n<g>ALGUE D’EAU : \n<> \n\n<gs>\nCalcul\n\n<g>Algèbre : \n<> L’art des x\n\n");
        QVERIFY(glossairePrintRefusal({ { "Mots", {} } }, true).startsWith("Vous devez"));
        QVERIFY(glossairePrintRefusal({ { "Mots", {} } }, false).isEmpty());
    }
};

QTEST_GUILESS_MAIN(SearchAndPrint)
#include "tst_searchandprint.moc"
