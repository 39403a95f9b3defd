#include "common/documents/bibliography/bibliofile.h"
#include "common/documents/bibliography/bibliographie.h"
#include "common/documents/bibliography/referencekeys.h"
#include "tests/support/formats.h"

#include <QTemporaryDir>
#include <random>

namespace
{

QByteArray rewritten(const QByteArray &bytes)
{
    return writeBibliographie(readBibliographie(bytes));
}

ReferenceBiblio reference(const QString &theme, const QString &key, const QString &titre,
    const QString &auteurs = {}, const QString &annee = {})
{
    ReferenceBiblio result;
    result.theme = theme;
    result.reference = key;
    result.titre = titre;
    result.auteurs = auteurs;
    result.annee = annee;
    return result;
}

// From "theme/key/title" lines.
std::vector<ReferenceBiblio> references(const QStringList &content)
{
    std::vector<ReferenceBiblio> result;
    for (const QString &line : content) {
        const QStringList parts = line.split('/');
        result.push_back(reference(parts[0], parts[1], parts[2]));
    }
    return result;
}

// In an open document every reference has a theme, and a key that no other one has there.
QByteArray rewrittenByDocument(const QByteArray &bytes)
{
    BiblioDocument bibliographie;
    bibliographie.replaceAll(readBibliographie(bytes));
    std::vector<ReferenceBiblio> references;
    bibliographie.forEach([&](RecordId id, const ReferenceBiblio &reference) {
        if (reference.theme.isEmpty() || bibliographie.find(reference.reference, reference.theme) != id)
            qFatal("unreachable: %s", qPrintable(reference.reference));
        references.push_back(reference);
    });
    return writeBibliographie(references);
}

QStringList content(const BiblioDocument &bibliographie)
{
    QStringList result;
    bibliographie.forEach([&](RecordId id, const ReferenceBiblio &reference) {
        result << reference.theme + '/' + reference.reference + '/' + reference.titre;
        // The indexes say the same as the records.
        if (bibliographie.find(reference.reference, reference.theme) != id)
            result << "not found: " + reference.reference;
    });
    return result;
}

} // namespace

class TestBibliographie : public QObject
{
    Q_OBJECT

private slots:
    void format_data() { formatCases("bibliography"); }
    void format()
    {
        QFETCH(QByteArray, read);
        QFETCH(QByteArray, expected);
        QCOMPARE(rewritten(read), expected);
        QCOMPARE(rewritten(expected), expected);
    }

    void damagedFiles_data() { formatCases("bibliography"); }
    void damagedFiles()
    {
        QFETCH(QByteArray, read);
        damageFile(read, rewritten);
        damageFile(read + read, rewrittenByDocument);
    }

    void keys_data()
    {
        QTest::addColumn<QString>("author");
        QTest::addColumn<QString>("year");
        QTest::addColumn<QString>("taken"); // separated by "/"
        QTest::addColumn<QString>("key");
        const auto row = [](const char *author, const char *year, const char *taken, const char *key) {
            QTest::addRow("%s %s, %s", author, year, taken)
                << QString(author) << QString(year) << QString(taken) << QString(key);
        };
        row("Dupont, Jean", "1998", "", "[Dupont 98]");
        row("J. P. Sartre", "2003", "", "[Sartre 03]");
        row("Duby; Farge, Arlette", "1976", "", "[Duby 76]");
        row("J.-P. Sartre", "19", "", "[Sartre 19]");
        row("Sartre J.-P.", "1964", "", "[Sartre 64]");
        row("J. J. Thomson", "1897", "", "[Thomson 97]");
        row("J. P.", "1998", "", "[P 98]");
        row("Anon.", "1998", "", "[Anon 98]");
        row("Dupont,", "1897", "", "[Dupont 97]");
        row("[Collectif]", "1897", "", "[Collectif 97]");
        row("Dupont", "5", "", "[Dupont  5]");
        row("Dupont", "-5", "", "[Dupont -5]");
        row("Dupont", "abc", "", "[Dupont  0]");
        row("Dupont", "1998-1999", "", "[Dupont 98]");
        row("Dupont", "", "", "[Dupont]");
        row("", "1998", "", "[ 98]");
        row("", "", "", "");
        row("Dupont", "1998", "[Dupont 98]", "[Dupont 98b]");
        row("Dupont", "1998", "[Dupont 98a]/[Dupont 98b]", "[Dupont 98c]");
        row("Dupont", "", "[Dupont]", "[Dupont b]");
        row("Dupon", "", "[Dupont]", "[Dupon]");
        QString all = "[Dupont 98]";
        for (char letter = 'b'; letter <= 'z'; ++letter)
            all += QString("/[Dupont 98%1]").arg(letter);
        QTest::newRow("no letter left") << "Dupont"
                                        << "1998" << all << "[Dupont 98?]";
    }
    void keys()
    {
        QFETCH(QString, author);
        QFETCH(QString, year);
        QFETCH(QString, taken);
        const QStringList keys = taken.split('/', Qt::SkipEmptyParts);
        QTEST(sCreeReference(author, year, [&](const QString &key) { return keys.contains(key); }), "key");
    }

    void partsOfAKey_data()
    {
        QTest::addColumn<QString>("key");
        QTest::addColumn<QString>("withoutLetter");
        QTest::addColumn<QString>("shortKey");
        const auto row = [](const char *key, const char *withoutLetter, const char *shortKey) {
            QTest::newRow(key) << QString(key) << QString(withoutLetter) << QString(shortKey);
        };
        row("[Dupont 98]", "[Dupont 98]", "[Dup 98]");
        row("[Dupont 98b]", "[Dupont 98]", "[Dup 98b]");
        row("[Dupont 98?]", "[Dupont 98?]", "[Dup 98?]");
        row("Dupont 98", "Dupont 98", "Dup 98");
        row("Dupont 98b", "Dupont 98", "Dup 98b");
        row("[Dupont]", "[Dupont]", "[Dup]");
        row("[Dupont b]", "[Dupont]", "[Dup b]");
        row("[Li 98]", "[Li 98]", "[Li  98]");
        row("[Li]", "[Li]", "[Li]");
        row("[15]", "[15]", "[15]");
        row("", "", "");
    }
    void partsOfAKey()
    {
        QFETCH(QString, key);
        QTEST(sSansSuffixeReference(key), "withoutLetter");
        QTEST(sReferenceCourte(key, 3), "shortKey");
    }

    // What each step does to the keys of "Dupont 98", given by their marks: "" for [Dupont 98] itself.
    void lettersAreGiven_data()
    {
        QTest::addColumn<QStringList>("before");
        QTest::addColumn<QString>("step"); // "+" adds, "-b" removes
        QTest::addColumn<QStringList>("after");
        const auto row = [](const char *name, QStringList before, const char *step, QStringList after) {
            QTest::newRow(name) << before << QString(step) << after;
        };
        row("the second one", { "" }, "+", { "a", "b" });
        row("the third one", { "a", "b" }, "+", { "a", "b", "c" });
        row("one more where only the first is left", { "a" }, "+", { "a", "b" });
        row("one more where only the second is left", { "b" }, "+", { "", "b" });
        row("first of three goes", { "a", "b", "c" }, "-a", { "b", "c" });
        row("second of two goes", { "a", "b" }, "-b", { "a" });
    }
    void lettersAreGiven()
    {
        QFETCH(QStringList, before);
        QFETCH(QString, step);
        std::vector<ReferenceBiblio> open{ reference("Ailleurs", "[Dupont 98]", "autre thème") };
        for (const QString &mark : before)
            open.push_back(reference("T", "[Dupont 98" + mark + "]", "titre " + mark, "Dupont", "1998"));
        BiblioDocument bibliographie;
        bibliographie.replaceAll(open);
        if (step == "+") {
            const QString key = bibliographie.newKey("Dupont", "1998", "T");
            QVERIFY(bibliographie.add(reference("T", key, "neuf", "Dupont", "1998")));
        } else {
            bibliographie.remove(*bibliographie.find("[Dupont 98" + step.mid(1) + "]", "T"));
        }
        QStringList marks;
        for (const RecordId id : bibliographie.referencesOfTheme("T"))
            marks << bibliographie.reference(id).reference.mid(10).chopped(1);
        QTEST(marks, "after");
        QVERIFY(bibliographie.find("[Dupont 98]", "Ailleurs"));
    }

    void missingKeysAreMade()
    {
        const QString path = m_folder.filePath("vieux.BIB");
        ReferenceBiblio norme = reference("T", "", "Qualité", "Dupont", "1998");
        norme.norme = "ISO 9001";
        QVERIFY(writeFile(path,
            writeBibliographie({ reference("T", "", "Les mots", "Dupont", "1998"), norme,
                reference("T", "", "Sans auteur"), reference("", "", "", "", ""), ReferenceBiblio(),
                reference("T", "[Dupont 98b]", "sa propre clé"),
                reference("T", "[Dupont 98b]", "la même clé"),
                reference("T", "[Dupont 98]", "la clé de base") })));
        BiblioDocument bibliographie;
        QVERIFY(bibliographie.load(path));
        QCOMPARE(content(bibliographie),
            QStringList({ "T/[Dupont 98c]/Les mots", "T/[ISO 98]/Qualité", "T/[Sans]/Sans auteur",
                "T/[Dupont 98b]/sa propre clé", "T/[Dupont 98d]/la même clé",
                "T/[Dupont 98]/la clé de base" }));
        QVERIFY(!bibliographie.isModified());
    }

    void merging_data()
    {
        QTest::addColumn<bool>("existingFirst");
        QTest::addColumn<QStringList>("expected");
        const QStringList fresh{ "T/[Dupont 98c]/Autre titre", "Autre/[Dupont 98]/Titre", "T/[Neuf]/Neuf" };
        QTest::newRow("incoming") << false
                                  << (QStringList{ "T/[Dupont 98b]/Deux", "T/[Dupont 98]/Titre" } + fresh);
        QTest::newRow("existing") << true
                                  << (QStringList{ "T/[Dupont 98]/Titre", "T/[Dupont 98b]/Deux" } + fresh);
    }
    void merging()
    {
        QFETCH(bool, existingFirst);
        QFETCH(QStringList, expected);
        std::vector<ReferenceBiblio> incoming = references({ "T/[Dupont 98]/Titre",
            "T/[Dupont 98b]/Autre titre", "Autre/[Dupont 98]/Titre", "T/[Neuf]/Neuf" });
        incoming[0].revue = "inséré";
        const QString inserted = m_folder.filePath("inséré.BIB");
        QVERIFY(writeFile(inserted, writeBibliographie(incoming)));
        BiblioDocument bibliographie;
        bibliographie.replaceAll(references({ "T/[Dupont 98]/Titre", "T/[Dupont 98b]/Deux" }));
        const QString own = m_folder.filePath("ouvert.BIB");
        QVERIFY(bibliographie.saveAs(own));
        Insertion how;
        how.priority = existingFirst ? Insertion::Priority::Existing : Insertion::Priority::Incoming;
        QVERIFY(bibliographie.insert(inserted, how));
        QCOMPARE(content(bibliographie), expected);
        const RecordId titre = *bibliographie.find("[Dupont 98]", "T");
        QCOMPARE(bibliographie.reference(titre).revue, existingFirst ? "" : "inséré");
        QCOMPARE(bibliographie.path(), own);
        QVERIFY(bibliographie.isModified());
    }

    void aFileInsertedTwiceAddsNothing()
    {
        const QString path = m_folder.filePath("sans clé.BIB");
        QVERIFY(writeFile(path,
            writeBibliographie(
                { reference("T", "", "Un", "Dupont", "1998"), reference("T", "", "Deux", "Dupont", "1998"),
                    reference("T", "", "Trois", "Dupont", "1998") })));
        BiblioDocument bibliographie;
        QVERIFY(bibliographie.load(path));
        const QStringList before = content(bibliographie);
        QVERIFY(bibliographie.insert(path, { true, Insertion::Priority::Existing }));
        QCOMPARE(content(bibliographie), before);
    }

    void aLetterDoesNotHideTheSameWork()
    {
        const QString path = m_folder.filePath("lettres.BIB");
        QVERIFY(writeFile(path,
            writeBibliographie(references(
                { "T/[Dupont 98]/Deux", "T/[Martin 01a]/Tome", "T/[Martin 01b]/Tome", "T/[Roux]/Seul" }))));
        for (const auto priority : { Insertion::Priority::Existing, Insertion::Priority::Incoming }) {
            BiblioDocument bibliographie;
            bibliographie.replaceAll(
                references({ "T/[Dupont 98]/Un", "T/[Martin 01]/Tome", "T/[Roux ?2]/Seul" }));
            for (int time = 0; time < 3; ++time)
                QVERIFY(bibliographie.insert(path, { true, priority }));
            QStringList found = content(bibliographie);
            found.sort();
            QCOMPARE(found,
                QStringList({ "T/[Dupont 98]/Un", "T/[Dupont 98b]/Deux", "T/[Martin 01]/Tome",
                    "T/[Martin 01b]/Tome", "T/[Roux ?2]/Seul" }));
        }
    }

    void aFailedReadingChangesNothing()
    {
        BiblioDocument bibliographie;
        bibliographie.replaceAll(references({ "T/[A]/a" }));
        bibliographie.setModified(false);
        const QString letter = m_folder.filePath("lettre.txt");
        QVERIFY(writeFile(letter, "Cher ami,\r\n"));
        for (const QString &path : { letter, m_folder.filePath("absent.BIB") }) {
            QVERIFY(!bibliographie.load(path));
            QVERIFY(!bibliographie.insert(path, {}).reason().isEmpty());
        }
        QCOMPARE(content(bibliographie), QStringList{ "T/[A]/a" });
        QVERIFY(bibliographie.path().isEmpty() && !bibliographie.isModified());
    }

    void editing()
    {
        BiblioDocument bibliographie;
        bibliographie.replaceAll({ reference("T", "[Dupont 98a]", "Un", "Dupont", "1998"),
            reference("T", "[Dupont 98b]", "Deux", "Dupont", "1998"),
            reference("T", "[Martin 98]", "Trois", "Martin", "1998") });
        const RecordId un = *bibliographie.find("[Dupont 98a]", "T");
        const RecordId trois = *bibliographie.find("[Martin 98]", "T");

        // The same author and year keep the key; a new author gets a new one.
        QCOMPARE(bibliographie.newKey("Dupont", "1998", "T", un), "[Dupont 98a]");
        QCOMPARE(bibliographie.newKey("Dupont", "1998", "T", trois), "[Dupont 98c]");
        QCOMPARE(bibliographie.newKey("Dupont", "1998", "Ailleurs"), "[Dupont 98]");
        ReferenceBiblio perso = bibliographie.reference(trois);
        perso.reference = "[ma clé]";
        QVERIFY(bibliographie.replace(trois, perso));
        QCOMPARE(bibliographie.newKey("Martin", "1998", "Ailleurs", trois), "[ma clé]");
        QCOMPARE(bibliographie.newKey("Martin", "1999", "T", trois), "[Martin 99]");

        // A taken key is refused before anything changes.
        bibliographie.setModified(false);
        QVERIFY(!bibliographie.replace(trois, reference("T", "[Dupont 98b]", "x")));
        QVERIFY(!bibliographie.add(reference(" T ", " [Dupont 98b]", "x")));
        QVERIFY(!bibliographie.isModified());
        QCOMPARE(bibliographie.reference(trois).titre, "Trois");

        QVERIFY(bibliographie.replace(un, reference("Neuf", "[Dupont 98]", "Un", "Dupont", "1998")));
        QCOMPARE(bibliographie.themes(), QStringList({ "Neuf", "T" }));
        QCOMPARE(content(bibliographie),
            QStringList({ "Neuf/[Dupont 98]/Un", "T/[Dupont 98b]/Deux", "T/[ma clé]/Trois" }));
        QCOMPARE(bibliographie.valuesOf(&ReferenceBiblio::auteurs), QStringList({ "Dupont", "Martin" }));
    }

    void staysSoundUnderManyChanges()
    {
        BiblioDocument bibliographie;
        QHash<RecordId, QString> titres; // of all that must be there
        std::mt19937 random(7);
        const auto one
            = [&](const QStringList &choice) { return choice[qsizetype(random()) % choice.size()]; };
        for (int round = 0; round < 5000; ++round) {
            const QString theme = one({ "T", "U", "V" });
            const QString auteur = one({ "Dupont", "Martin", "" });
            const QString titre = QString::number(round);
            const QString cle = random() % 2 ? bibliographie.newKey(auteur, "1998", theme) : "";
            const std::vector<RecordId> there = bibliographie.referencesOfTheme(theme);
            const RecordId id = there.empty() ? -1 : there[random() % there.size()];
            switch (random() % 8) {
            case 0:
            case 1:
                bibliographie.remove(id);
                titres.remove(id);
                break;
            case 2:
                if (bibliographie.replace(id, reference(one({ "T", "U" }), cle, titre, auteur, "1998")))
                    titres[id] = titre;
                break;
            case 3:
                if (round % 10 == 0)
                    bibliographie.renameTheme(theme, one({ "T", "V" }));
                break;
            default:
                if (const auto added = bibliographie.add(reference(theme, cle, titre, auteur, "1998")))
                    titres[*added] = titre;
            }
            if (round % 50 != 0)
                continue;
            QCOMPARE(bibliographie.count(), int(titres.size()));
            bibliographie.forEach([&](RecordId id, const ReferenceBiblio &reference) {
                QCOMPARE(reference.titre, titres[id]);
                QCOMPARE(bibliographie.find(reference.reference, reference.theme), std::optional(id));
            });
        }
    }

    void mergingThemes()
    {
        BiblioDocument bibliographie;
        bibliographie.replaceAll(references(
            { "A/[Dupont 98]/un", "A/[Martin]/deux", "B/[Dupont 98]/trois", "B/[Martin b]/quatre" }));
        bibliographie.renameTheme("A", "B");
        QCOMPARE(content(bibliographie),
            QStringList(
                { "B/[Dupont 98b]/un", "B/[Martin]/deux", "B/[Dupont 98]/trois", "B/[Martin b]/quatre" }));
        bibliographie.removeTheme("B");
        QVERIFY(bibliographie.isEmpty() && bibliographie.themes().isEmpty());
    }

private:
    QTemporaryDir m_folder;
};

QTEST_GUILESS_MAIN(TestBibliographie)
#include "tst_bibliographie.moc"
