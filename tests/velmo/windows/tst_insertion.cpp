#include "tests/support/velmoprogram.h"

#include "common/documents/bibliography/bibliofile.h"
#include "common/documents/glossary/glossairefile.h"

#include <QAbstractButton>

using namespace velmo;

// A second file of the same kind joins the open one.
class TestInsertion : public QObject
{
    Q_OBJECT

private slots:
    void theUserChoosesWhichDuplicateStays_data()
    {
        QTest::addColumn<Kind>("kind");
        QTest::addColumn<QStringList>("choices"); // the buttons of the dialog, in turn
        QTest::addColumn<QString>("after");
        const QStringList incoming{ "Valider" }, existing{ "OptionExistant", "Valider" };
        QTest::newRow("terms, as proposed") << Kind::Glossaire << incoming << "acide=nouveau zinc=nouveau";
        QTest::newRow("terms, the open ones") << Kind::Glossaire << existing << "acide=ancien zinc=nouveau";
        QTest::newRow("terms, both") << Kind::Glossaire << QStringList{ "CheckDouble", "Valider" }
                                     << "acide=ancien acide=nouveau zinc=nouveau";
        QTest::newRow("terms, none") << Kind::Glossaire << QStringList{ "Fermer" } << "acide=ancien";
        QTest::newRow("references, as proposed") << Kind::Biblio << incoming << "Odes=nouveau Zoo=nouveau";
        QTest::newRow("references, the open ones") << Kind::Biblio << existing << "Odes=ancien Zoo=nouveau";
    }
    void theUserChoosesWhichDuplicateStays()
    {
        QFETCH(const Kind, kind);
        QFETCH(const QStringList, choices);
        const bool isBiblio = kind == Kind::Biblio;
        const auto write = [&](const QString &name, const QString &mark, const QStringList &titles) {
            std::vector<ReferenceBiblio> references;
            std::vector<TermeGlossaire> termes;
            for (const QString &title : titles) {
                references.push_back(
                    { .theme = "Art", .reference = '[' + title + ']', .titre = title, .pays = mark });
                termes.push_back({ title, mark, "Divers" });
            }
            return writeFile(name, isBiblio ? writeBibliographie(references) : writeGlossaire(termes));
        };
        Program program;
        const QString open = program.path("open"), second = program.path("second");
        const QString shared = isBiblio ? "Odes" : "acide", other = isBiblio ? "Zoo" : "zinc";
        QVERIFY(write(open, "ancien", { shared }) && write(second, "nouveau", { shared, other }));
        QVERIFY(program.session().open(kind, open));

        program.host.files << second;
        program.inDialog([&](QDialog &) {
            const auto *check = program.find<QAbstractButton>("CheckDouble");
            QVERIFY(check->isChecked() && check->isEnabled() == !isBiblio);
            const QString noun = isBiblio ? "références" : "termes";
            QVERIFY(program.find<QAbstractButton>("OptionExistant")->text().contains(noun));
            for (const QString &button : choices)
                QVERIFY(program.click("OptionInsertion/" + button));
        });
        QVERIFY(program.click(isBiblio ? "MenuBiblioInserer" : "MenuGlossInserer"));
        QVERIFY(program.allDialogsMet());
        QStringList records;
        if (isBiblio)
            program.session().biblio()->forEach([&](RecordId, const ReferenceBiblio &reference) {
                records << reference.titre + '=' + reference.pays;
            });
        else
            program.session().glossaire()->forEach([&](RecordId, const TermeGlossaire &terme) {
                records << terme.mot + '=' + terme.definition.text();
            });
        records.sort();
        QTEST(records.join(' '), "after");
        QCOMPARE(program.session().document(kind)->isModified(), !choices.contains("Fermer"));
        QCOMPARE(program.session().document(kind)->path(), open);
    }
};

QTEST_MAIN(TestInsertion)
#include "tst_insertion.moc"
