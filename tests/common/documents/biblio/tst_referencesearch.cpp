#include "common/documents/biblio/referencesearch.h"

#include <QtTest>

class ReferenceSearch : public QObject
{
    Q_OBJECT

    BiblioDocument m_refs;

    void add(const QString &theme, const QString &key, const QString &auteurs, const QString &motsCles,
        const QString &annee, const QString &isbn)
    {
        ReferenceBiblio reference;
        reference.theme = theme;
        reference.reference = key;
        reference.auteurs = auteurs;
        reference.motsCles = motsCles;
        reference.annee = annee;
        reference.isbn = isbn;
        QVERIFY(m_refs.add(reference));
    }

    QString found(const CriteresBiblio &criteres) const
    {
        QStringList keys;
        for (const RecordId id : chercheReferences(m_refs, criteres))
            keys += m_refs.reference(id).reference;
        return keys.join(" ");
    }

private slots:
    void initTestCase()
    {
        add("Histoire", "[d]", "Émile Dupontel", "essai, XXe", "1990-1991", "2-07-X");
        add("Histoire", "[c]", "DUPONT Jean", "Roman XIXe", "1990", "2-07-x");
        add("Art", "[a]", "Durand", "", "199", "");
        add("Art", "[b]", "Durand, dupont", "roman", "", "");
    }

    void criteria_data()
    {
        QTest::addColumn<CriteresBiblio>("criteria");
        QTest::addColumn<QString>("keys");

        QTest::newRow("nothing") << CriteresBiblio{} << "";
        QTest::newRow("blanks are nothing") << CriteresBiblio{ .auteurs = "  " } << "";
        QTest::newRow("all themes") << CriteresBiblio{ .parTheme = true } << "[a] [b] [c] [d]";
        QTest::newRow("one theme") << CriteresBiblio{ .parTheme = true, .theme = "Art" } << "[a] [b]";
        QTest::newRow("theme counts when asked for")
            << CriteresBiblio{ .theme = "Art", .auteurs = "dupont" } << "[b] [c] [d]";
        QTest::newRow("author in a theme")
            << CriteresBiblio{ .parTheme = true, .theme = "Histoire", .auteurs = " dupont " } << "[c] [d]";
        QTest::newRow("accents and case") << CriteresBiblio{ .auteurs = "ÉMILE" } << "[d]";
        QTest::newRow("all criteria") << CriteresBiblio{ .auteurs = "dupont", .annee = "1990" } << "[c] [d]";
        QTest::newRow("year") << CriteresBiblio{ .annee = "199" } << "[a] [c] [d]";
        QTest::newRow("ISBN with its case") << CriteresBiblio{ .isbn = "2-07-x" } << "[c]";

        const auto keywords = [](const char *expression, const char *keys) {
            QTest::newRow(expression) << CriteresBiblio{ .motsCles = expression } << keys;
        };
        keywords("roman", "[b] [c]");
        keywords("ROMAN && xixe || xxe", "[c]");
        keywords("roman||essai && xxe||xixe", "[c] [d]");
        keywords("&& roman", "[b] [c]");
        keywords("roman&&", "[b] [c]");
        keywords("roman ||", "[b] [c] [d]");
        keywords("&&", "[b] [c] [d]");
    }
    void criteria()
    {
        QFETCH(CriteresBiblio, criteria);
        QFETCH(QString, keys);
        QCOMPARE(found(criteria), keys);
    }

    void asksBeforeListingThemes()
    {
        QVERIFY((CriteresBiblio{ .parTheme = true }.isThemeSeul()));
        QVERIFY((!CriteresBiblio{ .parTheme = true, .auteurs = "a" }.isThemeSeul()));
        QVERIFY(!CriteresBiblio{}.isThemeSeul());
    }

    void yearsAndIsbn()
    {
        const AnneesIsbn toutes = RemplitListesAnneeISBN(m_refs, {});
        QCOMPARE(toutes.annees, QStringList({ "199", "1990", "1990-1991" }));
        QCOMPARE(toutes.isbn, QStringList({ "2-07-X", "2-07-x" }));
        QCOMPARE(RemplitListesAnneeISBN(m_refs, "Art").annees, QStringList("199"));
        QCOMPARE(titreResultat(m_refs.reference(0)), "[d] : Histoire");
    }
};

QTEST_GUILESS_MAIN(ReferenceSearch)
#include "tst_referencesearch.moc"
