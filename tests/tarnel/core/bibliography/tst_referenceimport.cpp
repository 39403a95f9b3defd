#include "common/core/files.h"
#include "common/documents/bibliography/bibliofile.h"
#include "tarnel/core/bibliography/keys.h"
#include "tarnel/core/bibliography/referenceimport.h"
#include "tests/support/corehost.h"
#include "tests/support/fulldisk.h"
#include "tests/support/testbase.h"

#include <QFileInfo>
#include <QRandomGenerator>
#include <QTest>

using namespace tarnel;

class ReferenceImport : public QObject
{
    Q_OBJECT

    CoreHost m_host;

    static Result<ImportReport> import(TestBase &base, const QByteArray &bytes)
    {
        const QString path = base.folder.filePath("refs.BIB");
        must(writeFile(path, bytes));
        return ImporteFichierBiblio(base, base.document, path);
    }
    static QString keys(TestBase &base)
    {
        QStringList keys;
        for (const ReferenceRecord &reference : must(base.references().ofDocument(base.document)))
            keys << reference.themeLabel + reference.reference;
        return keys.join(' ');
    }
    static ReferenceBiblio work(const QString &theme, const QString &key)
    {
        return { .theme = theme, .reference = key, .auteurs = "Dupont", .titre = "T", .annee = "1998" };
    }

private slots:
    void newKey_data()
    {
        QTest::addColumn<QString>("auteur");
        QTest::addColumn<QString>("annee");
        QTest::addColumn<QStringList>("taken");
        QTest::addColumn<QString>("key");
        const auto row = [](QString auteur, QString annee, QStringList taken, QString key) {
            QTest::addRow("%s, %s, %s", qPrintable(auteur), qPrintable(annee), qPrintable(taken.join(' ')))
                << auteur << annee << taken << key;
        };
        row("J. J. Rousseau", "1762", {}, "[Rousseau 62]");
        row(" Dupont, Jean", "98", { "[dupont 98]" }, "[Dupont 98]");
        row("Jean Dupont", "2005", {}, "[Jean 05]");
        row("Anon.", "1999-2000", {}, "[Anon 99]");
        row("Dupont", "1998", { "[Dupont 98]", "[Dupont 98b]", "[Dupont 98d]" }, "[Dupont 98c]");
        row("Dupont", "1998", { "[Dupont 98a]" }, "[Dupont 98b]");
        row("Dupont", "05", {}, "[Dupont]");
        row("Dupont", "05", { "[Dupont]" }, "[Dupont 5b]");
        row("Dupont", "", { "[Dupont]" }, "[Dupont b]");
        row("", "1998", {}, "[ 98]");
        row("", "", {}, "");
    }
    void newKey()
    {
        QFETCH(QString, auteur);
        QFETCH(QString, annee);
        QFETCH(QStringList, taken);
        QTEST(sGenereCleReference(auteur, annee, [&](const QString &key) { return taken.contains(key); }),
            "key");
    }
    void theLastKeyMayRepeat()
    {
        QCOMPARE(sGenereCleReference("Dupont", "1998", [](const QString &) { return true; }), "[Dupont 98?]");
    }

    void everyFieldArrives_data()
    {
        QTest::addColumn<QString>("titre");
        QTest::newRow("Windows-1252") << "L'œuvre";
        QTest::newRow("UTF-8") << "Λόγος";
    }
    void everyFieldArrives()
    {
        QFETCH(QString, titre);
        TestBase base;
        for (const char *name : { "Modèle par défaut", "Le mien" })
            must(base.modeles().store(name, "<REF>"));
        const QString notes = "Une ligne\n\nle_titre piège\nune_ref_bibliographie\n  fin";
        must(import(base,
            writeBibliographie({
                { "Histoire", "[Dupont 98a]", "Dupont", "", titre, "Revue", "mots", "Seuil", "Paris", "12",
                    "mai", "1998-99", "3-7", "2-02", notes, "Le mien" },
                { .reference = "[ISO 90]", .auteurs = "Dupont", .norme = "ISO", .titre = "Norme" },
            })));

        const auto stored = must(base.references().ofDocument(base.document));
        QCOMPARE(stored.size(), 2u);
        const auto expected = [&](size_t i, ReferenceRecord record) {
            record.id = stored[i].id;
            record.document = base.document;
            record.theme = stored[i].theme;
            return record;
        };
        QCOMPARE(stored[0],
            expected(0,
                { .themeLabel = "Histoire",
                    .reference = "[Dupont 98a]",
                    .titre = titre,
                    .volume = "12",
                    .pays = "Paris",
                    .pages = "3-7",
                    .date = "mai",
                    .annee = "1998-99",
                    .motsCles = "mots",
                    .notes = notes,
                    .auteur = "Dupont",
                    .revue = "Revue",
                    .edition = "Seuil",
                    .isbn = "2-02",
                    .modele = "Le mien" }));
        QCOMPARE(stored[1],
            expected(1,
                { .themeLabel = "Divers",
                    .reference = "[ISO 90]",
                    .norme = true,
                    .titre = "Norme",
                    .auteur = "ISO",
                    .modele = "Modèle par défaut" }));
    }

    void aNewKeyNeverTakesThatOfALaterRecord()
    {
        TestBase base;
        must(import(base, writeBibliographie({ work("A", "[Dupont 98]") })));
        must(import(base,
            writeBibliographie({ work("A", "[Dupont 98]"), work("A", ""), work("A", "[Dupont 98b]"),
                work("B", "[Dupont 98]") })));
        QCOMPARE(keys(base), "A[Dupont 98] A[Dupont 98c] A[Dupont 98d] A[Dupont 98b] B[Dupont 98]");
        QCOMPARE(must(base.choices(Choice::Auteur).list()).size(), 1u);
    }

    void refusedRecordsAreNamed()
    {
        const std::vector<ReferenceRecord> records{ { .themeLabel = "A", .titre = "T", .auteur = "Un" },
            { .themeLabel = "B", .auteur = "Deux" }, { .themeLabel = "A", .titre = "T", .auteur = "Trois" },
            { .titre = "T" }, { .auteur = "Cinq" } };
        TestBase base;
        QCOMPARE(refusalSummary(must(storeImportedReferences(base, base.document, records, OnRefusal::Stop))),
            "Vous devez saisir le Titre de la bibliographie\nRéférence non importée : n° 2");
        QCOMPARE(keys(base), "A[Un]");
        QCOMPARE(refusalSummary(must(storeImportedReferences(base, base.document, records, OnRefusal::Skip))),
            "Vous devez saisir l'Auteur de la bibliographie\nRéférence non importée : n° 4\n\n"
            "Vous devez saisir le Titre de la bibliographie\nRéférences non importées : n° 2, 5");
        QCOMPARE(keys(base), "A[Un] A[Un b] A[Trois]");
        QCOMPARE(must(base.themes().list(base.document, Domain::Bibliographie)).size(), 1u);
    }

    void failuresChangeNothing()
    {
        TestBase base;
        const QString path = base.folder.filePath("refs.BIB");
        const QString failure
            = "Importation de la base Bibliographie impossible, une erreur est survenue.\n\n<" + path;
        QVERIFY(ImporteFichierBiblio(base, base.document, path)
                    .reason()
                    .startsWith("Ouverture du fichier Bibliographie impossible, fichier <" + path));
        QVERIFY(import(base, "Chère amie,\r\n").reason().startsWith(failure));
        must(writeFile(path, writeBibliographie(std::vector(2000, work("A", "")))));
        {
            const FullDisk full(QFileInfo(base.file).size() + 8192);
            QVERIFY(ImporteFichierBiblio(base, base.document, path).reason().startsWith(failure));
        }
        QCOMPARE(keys(base), "");
        QVERIFY(must(base.themes().list(base.document, Domain::Bibliographie)).empty());
        QVERIFY(must(base.choices(Choice::Auteur).list()).empty());
    }

    void damagedFilesGiveAnErrorOrSoundReferences()
    {
        TestBase base;
        const QByteArray file = writeBibliographie({ work("Été", "[Dupont 98]"), work("λ", "") });
        QRandomGenerator random(1);
        for (int round = 0; round < 60; ++round) {
            QByteArray damaged = file.left(random.bounded(1, int(file.size())));
            damaged[random.bounded(int(damaged.size()))] = char(random.generate());
            std::ignore = import(base, damaged);
        }
        const auto references = must(base.references().ofDocument(base.document));
        QVERIFY(!references.empty());
        for (const ReferenceRecord &reference : references)
            for (const QString &required :
                { reference.titre, reference.auteur, reference.themeLabel, reference.reference })
                QVERIFY(!required.isEmpty());
    }
};

QTEST_GUILESS_MAIN(ReferenceImport)
#include "tst_referenceimport.moc"
