// The bibliography's search and export windows, on one theme of many references by as many authors.

#include "bench/measure.h"
#include "tarnel/core/bibliography/referenceimport.h"
#include "tests/support/bibliouser.h"

#include <QLineEdit>

using namespace tarnel;

namespace
{

// One program serves all measurements of a size.
std::unique_ptr<BiblioUser> program;

BiblioUser &userWith(const benchmark::State &state)
{
    static int filled = 0;
    const int count = int(state.range(0));
    if (std::exchange(filled, count) == count)
        return *program;
    program.reset();
    program = std::make_unique<BiblioUser>();
    std::vector<ReferenceRecord> references;
    for (int i = 0; i < count; ++i) {
        const QString number = QString::number(qint64(i) * 7919 % count);
        references.push_back({ .themeLabel = "Art",
            .titre = "Les rivières de la région " + number,
            .pays = "Paris",
            .annee = QString::number(1900 + i % 120),
            .motsCles = "eau, géographie",
            .notes = "Une description assez courte.",
            .auteur = "Auteur" + number + " J.",
            .edition = "Seuil",
            .isbn = "2-02-" + number });
    }
    must(storeImportedReferences(program->base(), program->first, references, OnRefusal::Stop));
    emit program->document().elementsChanged(Domain::Bibliographie);
    return *program;
}

void findEverything(BiblioUser &user)
{
    user.click("MenuEditionRechercher");
    user.find<QAbstractButton>("ChercherBiblio/CheckAuteur")->setChecked(true);
    user.fill("ChercherBiblio/TextAuteur", "auteur\n");
}

void openSearch(benchmark::State &state)
{
    BiblioUser &user = userWith(state);
    measureWithFreeze(
        state, [&] { user.click("MenuEditionRechercher"); }, [&] { delete user.find("ChercherBiblio"); });
}

void search(benchmark::State &state)
{
    BiblioUser &user = userWith(state);
    findEverything(user);
    measureWithFreeze(state, [&] { user.click("ChercherBiblio/Rechercher"); });
    state.counters["found"] = user.find<RecordView>("ListeReference")->count();
}

void selectResult(benchmark::State &state)
{
    BiblioUser &user = userWith(state);
    findEverything(user);
    int row = 0;
    user.clickRow("ListeReference", row);
    measure(state, [&] { user.clickRow("ListeReference", ++row); });
}

void modifyWithSearchOpen(benchmark::State &state)
{
    BiblioUser &user = userWith(state);
    findEverything(user);
    user.clickRow("ListeReference", 0);
    int year = 1700;
    measure(state, [&] {
        user.control<QLineEdit>("MaskAnneeBiblio")->setText(QString::number(++year));
        user.host.answers = { Answer::Yes };
        user.command("modifier");
    });
    delete user.find("ChercherBiblio");
}

void openExport(benchmark::State &state)
{
    BiblioUser &user = userWith(state);
    measureWithFreeze(state, [&] {
        user.inDialog([](QDialog &window) { window.repaint(); });
        user.click("MenuDomaineExporterBiblio");
    });
}

// Against reading the rows and writing as many bytes.
void exportText(benchmark::State &state)
{
    BiblioUser &user = userWith(state);
    const QString path = user.path("tout.txt");
    QElapsedTimer timer;
    double exporting = 0, bare = 0;
    measureWithFreeze(
        state,
        [&] {
            user.host.files = { path };
            user.inDialog([&](QDialog &) {
                user.click("OptionTXT");
                timer.start();
                user.click("Exporter");
                exporting += double(timer.nsecsElapsed());
            });
            user.click("MenuDomaineExporterBiblio");
        },
        [&] {
            const QByteArray bytes = must(readFile(path));
            timer.start();
            benchmark::DoNotOptimize(must(user.base().references().ofDocument(user.first)));
            must(writeFile(path, bytes));
            bare += double(timer.nsecsElapsed());
        });
    state.counters["ratio"] = exporting / bare;
}

} // namespace

int main(int argc, char *argv[])
{
    const std::pair<const char *, void (*)(benchmark::State &)> measurements[]
        = { { "openSearch", openSearch }, { "search", search }, { "selectResult", selectResult },
              { "modifyWithSearchOpen", modifyWithSearchOpen }, { "openExport", openExport },
              { "exportText", exportText } };
    for (const int count : { 20'000, 100'000 })
        for (const auto &[name, function] : measurements)
            benchmark::RegisterBenchmark(name, function)
                ->Arg(count)
                ->Iterations(3)
                ->UseManualTime()
                ->MeasureProcessCPUTime()
                ->Unit(benchmark::kMillisecond);
    qAddPostRoutine([] { program.reset(); });
    return runWithWindows(argc, argv);
}
