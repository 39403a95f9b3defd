#include "common/documents/bibliography/referencesearch.h"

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

    QString found(const BiblioCriteria &criteres) const
    {
        QStringList keys;
        for (const RecordId id : findReferences(m_refs, criteres))
            keys += m_refs.reference(id).reference;
        return keys.join(" ");
    }

private slots:
    void initTestCase()
    {
        add("Histoire", "[d]", "Émile Dupontel d’Oc", "essai, XXe, histoire de l’art", "1990-1991", "2-07-X");
        add("Histoire", "[c]", "DUPONT Jean", "Roman XIXe", "1990", "2-07-x");
        add("Art", "[a]", "Durand", "", "199", "");
        add("Art", "[b]", "Durand, dupont", "roman", "", "");
    }

    void criteria_data()
    {
        QTest::addColumn<BiblioCriteria>("criteria");
        QTest::addColumn<QString>("keys");

        QTest::newRow("nothing") << BiblioCriteria{} << "";
        QTest::newRow("blanks are nothing") << BiblioCriteria{ .auteurs = "  " } << "";
        QTest::newRow("all themes") << BiblioCriteria{ .byTheme = true } << "[a] [b] [c] [d]";
        QTest::newRow("one theme") << BiblioCriteria{ .byTheme = true, .theme = "Art" } << "[a] [b]";
        QTest::newRow("theme counts when asked for")
            << BiblioCriteria{ .theme = "Art", .auteurs = "dupont" } << "[b] [c] [d]";
        QTest::newRow("author in a theme")
            << BiblioCriteria{ .byTheme = true, .theme = "Histoire", .auteurs = " dupont " } << "[c] [d]";
        QTest::newRow("accents and case") << BiblioCriteria{ .auteurs = "ÉMILE" } << "[d]";
        QTest::newRow("typographic apostrophes")
            << BiblioCriteria{ .auteurs = "d'oc", .motsCles = "xixe || l'art" } << "[d]";
        QTest::newRow("all criteria") << BiblioCriteria{ .auteurs = "dupont", .annee = "1990" } << "[c] [d]";
        QTest::newRow("year") << BiblioCriteria{ .annee = "199" } << "[a] [c] [d]";
        QTest::newRow("ISBN with its case") << BiblioCriteria{ .isbn = "2-07-x" } << "[c]";

        const auto keywords = [](const char *expression, const char *keys) {
            QTest::newRow(expression) << BiblioCriteria{ .motsCles = expression } << keys;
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
        QFETCH(BiblioCriteria, criteria);
        QFETCH(QString, keys);
        QCOMPARE(found(criteria), keys);
    }

    void asksBeforeListingThemes()
    {
        QVERIFY((BiblioCriteria{ .byTheme = true }.isThemeOnly()));
        QVERIFY((!BiblioCriteria{ .byTheme = true, .auteurs = "a" }.isThemeOnly()));
        QVERIFY(!BiblioCriteria{}.isThemeOnly());
    }

    void yearsAndIsbn()
    {
        const YearsAndIsbns toutes = RemplitListesAnneeISBN(m_refs, {});
        QCOMPARE(toutes.annees, QStringList({ "199", "1990", "1990-1991" }));
        QCOMPARE(toutes.isbn, QStringList({ "2-07-X", "2-07-x" }));
        QCOMPARE(RemplitListesAnneeISBN(m_refs, "Art").annees, QStringList("199"));
        QCOMPARE(resultTitle(m_refs.reference(0)), "[d] : Histoire");
    }
};

QTEST_GUILESS_MAIN(ReferenceSearch)
#include "tst_referencesearch.moc"
