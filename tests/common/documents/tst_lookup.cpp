#include "common/documents/lookup.h"

#include <QTest>

class TestLookup : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        m_glossaire.replaceAll({ { "Arbre", "Plante.\nElle a un tronc.", "Botanique" },
            { "arbre", "Graphe sans cycle.", "Maths" }, { "ARBRE", "", "Mécanique" },
            { "arbre binaire", "x", "Maths" }, { "aujourd'hui", "x", "Divers" }, { "TCP/IP", "x", "Réseau" },
            { "TCP", "x", "Réseau" }, { "hui", "x", "Divers" }, { "château d'eau", "x", "Divers" },
            { "eau", "x", "Divers" } });
        ReferenceBiblio un;
        un.theme = "Histoire";
        un.reference = "[Dupont 98a]";
        un.auteurs = "Dupont, Jean";
        un.norme = "ISO";
        un.titre = "Un";
        un.annee = "1998";
        un.description = "Deux\nlignes";
        ReferenceBiblio deux;
        deux.theme = "Art";
        deux.reference = "[Martin]";
        deux.auteurs = "MARTIN";
        deux.titre = "Deux";
        m_biblio.replaceAll({ un, deux });
    }

    // The selection stands between two "|".
    void words_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<bool>("wholeWord");
        QTest::addColumn<QString>("found"); // "mot (sujet)", or the message
        const auto row = [](const char *text, bool wholeWord, const char *found) {
            QTest::addRow("%s %d", text, wholeWord) << QString(text) << wholeWord << QString(found);
        };
        const char *arbres = "arbre (Maths), Arbre (Botanique), ARBRE (Mécanique)";
        row("un |arbre| vert", true, arbres);
        row("|Arbre |", true, "Arbre (Botanique), arbre (Maths), ARBRE (Mécanique)");
        row("|l'arbre,| là", true, arbres);
        row("|l’arbre|", true, arbres);
        row("|(arbre)|", true, arbres);
        row("|« arbre »|", true, arbres);
        row("|arbre.Une|", true, arbres);
        row("|arbre|", false, "arbre (Maths), Arbre (Botanique), ARBRE (Mécanique), arbre binaire (Maths)");
        row("|aujourd'hui|", true, "aujourd'hui (Divers)");
        row("|Aujourd’hui !|", true, "aujourd'hui (Divers)");
        row("|TCP/IP|", true, "TCP/IP (Réseau)");
        row("|d'eau|", false, "eau (Divers), château d'eau (Divers)");
        row("[voir |arbre|]", true, arbres);
        row("|l'herbe|", true, "Le terme <herbe>  est inconnu dans la base du Glossaire.");
        row("|(|", true, "Recherche sur un Terme nul impossible.");
        row("| |", true, "");
    }
    void words()
    {
        QFETCH(QString, text);
        QFETCH(bool, wholeWord);
        const LookupResult result = lookUp(text, &m_glossaire, &m_biblio, wholeWord);
        QStringList found;
        for (const RecordId id : result.termes)
            found << m_glossaire.terme(id).mot + " (" + m_glossaire.terme(id).sujet + ')';
        QTEST(found.isEmpty() ? result.message : found.join(", "), "found");
    }

    void keys_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<bool>("wholeKey");
        QTest::addColumn<QString>("found"); // the key, or the message
        const auto row = [](const char *text, bool wholeKey, const char *found) {
            QTest::addRow("%s %d", text, wholeKey) << QString(text) << wholeKey << QString(found);
        };
        row("Voir |[Dupont| 98a], p. 3", true, "[Dupont 98a]");
        row("Voir [|Dupont| 98a], p. 3", true, "[Dupont 98a]");
        row("Voir [Dupont |98a|], p. 3", true, "[Dupont 98a]");
        row("|([DUPONT 98A])|", true, "[Dupont 98a]");
        row("|[Martin]| et [Dupont 98a]", true, "[Martin]");
        row("[Martin] |et| [Dupont 98a]", true, "Le terme <et>  est inconnu dans la base du Glossaire.");
        row("|[Dupont| 98]", false, "[Dupont 98a]"); // named before it got its letter
        row("|[Dupont| 98]", true, "La référence <[Dupont 98]>  est inconnue dans la base Bibliographie");
        row("[|Durand| 98]", true, "La référence <[Durand 98]>  est inconnue dans la base Bibliographie");
        row("|[Durand|\n98]", true, "La référence <[Durand>  est inconnue dans la base Bibliographie");
    }
    void keys()
    {
        QFETCH(QString, text);
        QFETCH(bool, wholeKey);
        const LookupResult result = lookUp(text, &m_glossaire, &m_biblio, wholeKey);
        QStringList found;
        for (const RecordId id : result.references)
            found << m_biblio.reference(id).reference;
        QTEST(found.isEmpty() ? result.message : found.join(", "), "found");
    }

    void authors()
    {
        QCOMPARE(lookUpAuteur("dupont,", &m_biblio, false).references.size(), size_t(1));
        QCOMPARE(lookUpAuteur("Martin", &m_biblio, true).references.size(), size_t(1));
        QCOMPARE(
            lookUpAuteur("Dupont", &m_biblio, true).message, "Auteur inconnu dans la base Bibliographie.");
    }

    void termsOfOneSubject()
    {
        const auto found = [&](const QString &selection, const QString &sujet) {
            const auto id = lookUpInSujet(selection, m_glossaire, sujet);
            return id ? m_glossaire.terme(*id).mot : "none";
        };
        QCOMPARE(found("l'Arbre,", "Maths"), "arbre");
        QCOMPARE(found("binaire", "Maths"), "arbre binaire");
        QCOMPARE(found("binaire", "Botanique"), "none");
    }

    void withoutAnOpenDocument()
    {
        QCOMPARE(lookUp("|mot|", nullptr, nullptr, true).message,
            "Aucun Glossaire n'est chargé pour une recherche de définition.");
        QCOMPARE(lookUp("|[A 98]|", &m_glossaire, nullptr, true).message,
            "Aucune Bibliographie n'est chargée pour une recherche de référence.");
    }

    void blocks()
    {
        QCOMPARE(lookUp("|Arbre|", &m_glossaire, nullptr, true).text,
            "\t--- Sujet : Botanique ---\n--> TERME : Arbre\nDEFINITION : \nPlante.\nElle a un tronc."
            "\n\t\n"
            "\t--- Sujet : Maths ---\n--> TERME : arbre\nDEFINITION : \nGraphe sans cycle."
            "\n\t\n"
            "\t--- Sujet : Mécanique ---\n--> TERME : ARBRE");
        QCOMPARE(lookUp("|[Dupont 98a]|", nullptr, &m_biblio, true).text,
            "\t--- THEME : Histoire ---\nREFERENCE : [Dupont 98a]\nAUTEUR : Dupont, Jean\nTITRE : Un\n"
            "ANNEE : 1998\nDESCRIPTION : Deux\nlignes");
    }

private:
    static LookupResult lookUp(
        QString text, const GlossaireDocument *glossaire, const BiblioDocument *bibliographie, bool whole)
    {
        const auto from = text.indexOf('|');
        text.remove(from, 1);
        const auto to = text.indexOf('|');
        text.remove(to, 1);
        return RechercheDefinitionSelection(text, from, to, glossaire, bibliographie, whole);
    }

    GlossaireDocument m_glossaire;
    BiblioDocument m_biblio;
};

QTEST_GUILESS_MAIN(TestLookup)
#include "tst_lookup.moc"
