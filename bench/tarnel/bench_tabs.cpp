// The Bibliographie and Glossaire tabs through the real windows, with all records in one theme.

#include "bench/measure.h"
#include "bench/ratio.h"
#include "common/core/files.h"
#include "common/core/markup/html.h"
#include "common/documents/bibliography/bibliofile.h"
#include "common/documents/glossary/glossaire.h"
#include "common/documents/glossary/glossairefile.h"
#include "tarnel/core/bibliography/referenceimport.h"
#include "tarnel/core/glossary/storedglossaire.h"
#include "tarnel/core/glossary/termeimport.h"
#include "tarnel/database/engine/statement.h"
#include "tests/support/tabuser.h"
#include "tests/support/testbase.h"

#include <QLineEdit>
#include <QPlainTextEdit>

using namespace tarnel;

namespace
{

const QString sentence = "Une phrase de la longueur d'une définition ordinaire, écrite pour peser son poids.";

// Distinct, and in no order.
QString nameOf(int i)
{
    return "N" + QString::number(i * 7919LL % 1000003, 26) + "é";
}

QByteArray fileOf(Domain domain, int count)
{
    std::vector<ReferenceBiblio> references;
    std::vector<TermeGlossaire> termes;
    for (int i = 0; i < count; ++i) {
        if (domain == Domain::Glossaire)
            termes.push_back({ nameOf(i), sentence, "Grand" });
        else
            references.push_back({ .theme = "Grand",
                .reference = '[' + nameOf(i) + " 98]",
                .auteurs = nameOf(i),
                .titre = sentence,
                .annee = "1998" });
    }
    return domain == Domain::Glossaire ? writeGlossaire(termes) : writeBibliographie(references);
}

// The arguments of a measurement are the number of records and their tab.
class FullTab : public TabUser
{
public:
    explicit FullTab(const benchmark::State &state)
        : domain(Domain(state.range(1)))
    {
        show(domain);
        must(base().themes().add(document().id(), domain, "Petit"));
        must(writeFile(path("records"), fileOf(domain, int(state.range(0)))));
        host.files = { path("records") };
        importFreeze = longestFreeze(
            [&] { click(domain == Domain::Glossaire ? "MenuDomaineImportGLO" : "MenuDomaineImportBIB"); });
    }

    void typeNew(int i)
    {
        if (domain == Domain::Glossaire) {
            control<QLineEdit>("TextTerme")->setText("Mot" + QString::number(i));
            control<QPlainTextEdit>("TextDefinition")->setPlainText(sentence);
        } else {
            control<QLineEdit>("TextTitre")->setText(sentence);
            control<QComboBox>("TextAuteur")->setEditText("Auteur" + QString::number(i));
        }
    }
    void selectRow(int row) { list().setCurrentIndex(list().model()->index(row, 0)); }

    const Domain domain;
    double importFreeze = 0;
};

void openDocument(benchmark::State &state)
{
    FullTab user(state);
    const RecordId id = user.document().id();
    const auto close = [&] { user.session().closeDocument(user.document()); };
    close();
    measureWithFreeze(
        state, [&] { user.show(id, user.domain); }, close);
    state.counters["import_freeze_ms"] = user.importFreeze;
}

void showTheme(benchmark::State &state)
{
    FullTab user(state);
    const auto leave = [&] { user.chooseTheme("Petit"); };
    leave();
    measureWithFreeze(
        state, [&] { user.chooseTheme("Grand"); }, leave);
}

void selectRecord(benchmark::State &state)
{
    FullTab user(state);
    int row = 0;
    measure(state, [&] { user.selectRow(row += 997); });
}

// These three include the engine's commit.
void addRecord(benchmark::State &state)
{
    FullTab user(state);
    int i = 0;
    user.typeNew(i);
    measure(
        state, [&] { user.command("ajouter"); }, [&] { user.typeNew(++i); });
}

void changeRecord(benchmark::State &state, const char *command)
{
    FullTab user(state);
    int i = 0;
    const auto prepare = [&] {
        user.selectRow(++i * 997);
        user.typeNew(i);
        user.host.answers = { Answer::Yes };
        QApplication::processEvents();
    };
    prepare();
    measure(
        state, [&] { user.command(command); }, prepare);
}

void openSearchWindow(benchmark::State &state)
{
    FullTab user(state);
    measureWithFreeze(
        state, [&] { user.click("MenuEditionRechercher"); }, [&] { delete user.find("ChercherGlossaire"); });
}

void searchEveryTerm(benchmark::State &state)
{
    FullTab user(state);
    user.click("MenuEditionRechercher");
    user.click("ChercherGlossaire/CheckDefinition");
    user.fill("TextDef", "POIDS");
    measureWithFreeze(state, [&] { user.click("ChercherGlossaire/Rechercher"); });
    state.counters["found"] = user.find<RecordView>("ListeMot")->count();
}

void openExportWindow(benchmark::State &state)
{
    FullTab user(state);
    measureWithFreeze(state, [&] {
        user.inDialog([](QDialog &) {});
        user.click("MenuDomaineExporterGlossaire");
    });
}

// The rows of an import, in one transaction, by the engine alone.
void insertBare(const QString &file, Domain domain, int count)
{
    Connection engine;
    engine.open(file, testPassword);
    engine.runScript("BEGIN");
    for (int i = 0; i < count; ++i) {
        const QString name = nameOf(i);
        if (domain == Domain::Glossaire) {
            Statement(engine,
                "INSERT INTO Terme (IdentifiantDocument, Sujet, Terme, Recherche, Definition) VALUES (1, 1, "
                "?1, ?1, ?2)",
                name, sentence)
                .run();
            continue;
        }
        const RecordId auteur
            = Statement(engine, "INSERT INTO ListeAuteur (Libelle, Recherche) VALUES (?1, ?1)", name)
                  .insert();
        Statement(engine,
            "INSERT INTO Bibliographie (IdentifiantDocument, Theme, Reference, Recherche, Titre, Auteur, "
            "Annee) VALUES (1, 1, ?1, ?1, ?2, ?3, '1998')",
            '[' + name + " 98]", sentence, auteur)
            .run();
    }
    engine.runScript("COMMIT");
}

// Both sides include opening their base.
void importFile(benchmark::State &state)
{
    const TestHost host;
    const auto domain = Domain(state.range(1));
    const QString file = host.folder.filePath("records");
    must(writeFile(file, fileOf(domain, int(state.range(0)))));
    std::optional<TestBase> base, bare;
    const auto import = [&] {
        base->reopen();
        if (domain == Domain::Glossaire)
            must(ImporteFichierGlossaire(*base, base->document, file));
        else
            must(ImporteFichierBiblio(*base, base->document, file));
    };
    compareWith(
        state, import, [&] { insertBare(bare->file, domain, int(state.range(0))); },
        [&] {
            base.emplace();
            bare.emplace().closeWithoutBackup();
        });
}

void exportText(benchmark::State &state)
{
    FullTab user(state);
    const QString file = user.path("termes.txt");
    const auto work = [&] {
        const auto sujets = must(StoredGlossaire(user.base(), user.tab().themes()).everything(true));
        must(writeExport(
            exportGlossaire(
                sujets, { .format = FormatExport::Texte, .style = { DefinitionWrapping::Plain } }, {}, file),
            FormatExport::Texte));
    };
    compareWith(state, work, [&] {
        QString text;
        must(user.base().termes().forEach(
            [&](TermeRecord &&terme) { text += terme.terme + terme.definition; }));
        must(writeFile(file, text.toLatin1()));
    });
}

template <int turns, int... tabs> void sizes(benchmark::internal::Benchmark *measurement)
{
    measurement->ArgsProduct({ { 20'000, 100'000 }, { tabs... } })
        ->UseManualTime()
        ->Iterations(turns)
        ->Unit(benchmark::kMillisecond);
}

BENCHMARK(openDocument)->Apply(sizes<2, 1, 2>);
BENCHMARK(showTheme)->Apply(sizes<2, 1, 2>);
BENCHMARK(selectRecord)->Apply(sizes<10, 1, 2>);
BENCHMARK(addRecord)->Apply(sizes<10, 1, 2>);
BENCHMARK_CAPTURE(changeRecord, modify, "modifier")->Apply(sizes<10, 1, 2>);
BENCHMARK_CAPTURE(changeRecord, delete, "effacer")->Apply(sizes<10, 1, 2>);
BENCHMARK(openSearchWindow)->Apply(sizes<2, 2>);
BENCHMARK(searchEveryTerm)->Apply(sizes<2, 2>);
BENCHMARK(openExportWindow)->Apply(sizes<2, 2>);
BENCHMARK(importFile)->Apply(sizes<1, 1, 2>);
BENCHMARK(exportText)->Apply(sizes<2, 2>);

} // namespace

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
