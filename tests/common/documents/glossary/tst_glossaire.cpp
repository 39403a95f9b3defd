#include "common/documents/glossary/glossaire.h"
#include "common/documents/glossary/glossairefile.h"
#include "tests/support/formats.h"

#include <QSignalSpy>
#include <QTemporaryDir>

namespace
{

QByteArray writtenAgain(const QByteArray &bytes)
{
    return writeGlossaire(readGlossaire(bytes));
}

// "mot/sujet/définition" for each term, in the order of the file.
QStringList content(const GlossaireDocument &glossaire)
{
    QStringList termes;
    glossaire.forEach([&](RecordId, const TermeGlossaire &terme) {
        termes << terme.mot + '/' + terme.sujet + '/' + terme.definition.text();
    });
    return termes;
}

std::vector<TermeGlossaire> termes(const QStringList &content)
{
    std::vector<TermeGlossaire> result;
    for (const QString &line : content) {
        const QStringList parts = line.split('/');
        result.push_back({ parts[0], parts[2], parts[1] });
    }
    return result;
}

QStringList mots(const GlossaireDocument &glossaire, const std::vector<RecordId> &ids)
{
    QStringList result;
    for (const RecordId id : ids)
        result << glossaire.terme(id).mot;
    return result;
}

} // namespace

class TestGlossaire : public QObject
{
    Q_OBJECT

private slots:
    void format_data() { formatCases("glossary"); }
    void format()
    {
        QFETCH(QByteArray, read);
        QFETCH(QByteArray, expected);
        QCOMPARE(writtenAgain(read), expected);
        QCOMPARE(writtenAgain(expected), expected);
    }

    void damagedFiles_data() { formatCases("glossary"); }
    void damagedFiles()
    {
        QFETCH(QByteArray, read);
        damageFile(read, writtenAgain);
    }

    void definitionsComeBackAsTyped_data()
    {
        QTest::addColumn<QString>("typed");
        for (const char *typed : { "-1", "la_definition", "Un gaz.\nmot_glossaire\n le_mot x\n\t le_sujet y",
                 "\n\n  en retrait  \n\tde deux façons \n fin", "insécable\u00a0: λ 😀",
                 "\ufeffmarque\n\ufeffencore" })
            QTest::newRow(typed) << QString(typed);
    }
    void definitionsComeBackAsTyped()
    {
        QFETCH(QString, typed);
        const auto read = readGlossaire(writeGlossaire({ { "mot", typed, "sujet" }, { "après", "x", "s" } }));
        QCOMPARE(read.size(), size_t(2));
        QCOMPARE(read[0].definition.text(), typed);
        QCOMPARE(read[1].mot, "après");
    }

    void merging_data()
    {
        QTest::addColumn<bool>("removeDuplicates");
        QTest::addColumn<bool>("existingFirst");
        QTest::addColumn<QStringList>("expected");
        // Open: acide and base. Inserted: acide twice, Acide, acide of another subject.
        QTest::newRow("incoming") << true << false
                                  << QStringList{ "base/Chimie/b", "acide/Chimie/neuf", "Acide/Chimie/autre",
                                         "acide/Cuisine/c", "acide/Chimie/encore" };
        QTest::newRow("existing") << true << true
                                  << QStringList{ "acide/Chimie/a", "base/Chimie/b", "Acide/Chimie/autre",
                                         "acide/Cuisine/c" };
        QTest::newRow("keep all") << false << false
                                  << QStringList{ "acide/Chimie/a", "base/Chimie/b", "acide/Chimie/neuf",
                                         "Acide/Chimie/autre", "acide/Cuisine/c", "acide/Chimie/encore" };
    }
    void merging()
    {
        QFETCH(bool, removeDuplicates);
        QFETCH(bool, existingFirst);
        QFETCH(QStringList, expected);
        const QString inserted = m_folder.filePath("inséré.GLO");
        QVERIFY(writeFile(inserted,
            writeGlossaire(termes(
                { "acide/Chimie/neuf", "Acide/Chimie/autre", "acide/Cuisine/c", "acide/Chimie/encore" }))));
        GlossaireDocument glossaire;
        glossaire.replaceAll(termes({ "acide/Chimie/a", "base/Chimie/b" }));
        const QString own = m_folder.filePath("ouvert.GLO");
        QVERIFY(glossaire.saveAs(own));
        Insertion how;
        how.removeDuplicates = removeDuplicates;
        how.priority = existingFirst ? Insertion::Priority::Existing : Insertion::Priority::Incoming;
        QVERIFY(glossaire.insert(inserted, how));
        QCOMPARE(content(glossaire), expected);
        QCOMPARE(glossaire.path(), own);
        QVERIFY(glossaire.isModified());
    }

    void aFailedReadingChangesNothing()
    {
        GlossaireDocument glossaire;
        glossaire.replaceAll(termes({ "acide/Chimie/a" }));
        glossaire.setModified(false);
        QSignalSpy reset(&glossaire, &GlossaireDocument::reset);
        const QString letter = m_folder.filePath("lettre.txt");
        QVERIFY(writeFile(letter, "Cher ami,\r\n"));
        for (const QString &path : { letter, m_folder.filePath("absent.GLO"), m_folder.path() }) {
            QVERIFY(!glossaire.load(path));
            QVERIFY(!glossaire.insert(path, {}).reason().isEmpty());
        }
        QCOMPARE(content(glossaire), QStringList{ "acide/Chimie/a" });
        QVERIFY(glossaire.path().isEmpty() && !glossaire.isModified() && reset.isEmpty());
    }

    void everyTermOfAFileCanBeReached()
    {
        const QString path = m_folder.filePath("vieux.GLO");
        QVERIFY(writeFile(path,
            "mot_glossaire\r\nle_mot seul\r\nmot_glossaire\r\nla_definition sans mot\r\n"
            "mot_glossaire\r\nmot_glossaire\r\nle_mot double\r\nmot_glossaire\r\nle_mot double\r\n"));
        GlossaireDocument glossaire;
        QVERIFY(glossaire.load(path));
        QCOMPARE(glossaire.sujets(), QStringList{ "Divers" });
        QCOMPARE(
            mots(glossaire, glossaire.termesOf("Divers")), QStringList({ "_", "double", "double", "seul" }));
        const std::vector<RecordId> doubles = glossaire.findMot("double");
        QVERIFY(glossaire.replace(doubles[1], { "double", "définition", "Divers" }));
        QCOMPARE(glossaire.terme(doubles[1]).definition.text(), "définition");
        QVERIFY(glossaire.load(path));
        QVERIFY(!glossaire.isModified());
    }

    void termsStayUnique()
    {
        GlossaireDocument glossaire;
        glossaire.replaceAll(termes({ "acide/Chimie/a", "base/Chimie/b" }));
        const RecordId acide = *glossaire.find(" acide ", "Chimie ");
        const RecordId base = *glossaire.find("base", "Chimie");
        glossaire.setModified(false);
        QVERIFY(!glossaire.add({ " acide", "x", " Chimie" }));
        QVERIFY(!glossaire.add({ "  ", "x", "Chimie" }));
        QVERIFY(!glossaire.replace(base, { "acide", "x", "Chimie" }));
        QVERIFY(!glossaire.isModified());
        QVERIFY(glossaire.replace(base, { "base", "neuf", "Cuisine" }));
        QVERIFY(glossaire.add({ "ACIDE", "x", "Chimie" }));
        QVERIFY(glossaire.isModified());
        glossaire.remove(acide);
        QVERIFY(!glossaire.find("acide", "Chimie") && !glossaire.contains(acide));
        QCOMPARE(content(glossaire), QStringList({ "base/Cuisine/neuf", "ACIDE/Chimie/x" }));
        glossaire.replaceAll(termes({ "sel/Chimie/s" }));
        QVERIFY(!glossaire.contains(acide) && !glossaire.contains(base)); // old ids mean nothing new
    }

    void renamingAndRemovingASubject()
    {
        GlossaireDocument glossaire;
        glossaire.replaceAll(
            termes({ "acide/Chimie/a", "base/Chimie/b", "acide/Cuisine/c", "acide_/Cuisine/d" }));
        glossaire.addSujet("Vide");
        glossaire.renameSujet("Chimie", "  ");
        glossaire.renameSujet("Chimie", " Sciences ");
        QCOMPARE(glossaire.sujets(), QStringList({ "Cuisine", "Sciences", "Vide" }));
        glossaire.renameSujet("Sciences", "Cuisine");
        QCOMPARE(content(glossaire),
            QStringList({ "acide__/Cuisine/a", "base/Cuisine/b", "acide/Cuisine/c", "acide_/Cuisine/d" }));
        QVERIFY(glossaire.find("acide__", "Cuisine"));
        glossaire.removeSujet("Cuisine");
        QVERIFY(glossaire.isEmpty());
        QCOMPARE(glossaire.sujets(), QStringList{ "Vide" });
    }

private:
    QTemporaryDir m_folder;
};

QTEST_GUILESS_MAIN(TestGlossaire)
#include "tst_glossaire.moc"
