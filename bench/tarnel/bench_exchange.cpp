// Imports and exports of a whole Document against the bare work that they cannot avoid, and the comparison.

#include "bench/measure.h"
#include "common/core/files.h"
#include "common/core/markup/html.h"
#include "common/core/markup/rtfreader.h"
#include "common/documents/memo/memofile.h"
#include "tarnel/core/exchange/documentexport.h"
#include "tarnel/core/exchange/memoimport.h"
#include "tarnel/core/exchange/rtfimport.h"
#include "tarnel/exchange/compareform.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

#include <QComboBox>

using namespace tarnel;

namespace
{

// Ten paragraphs, 2 kB in all.
const QString unitText
    = (QString("La marée monte sur la grève, et les pêcheurs rentrent au port. ").repeated(3) + '\n')
          .repeated(10);

int depthOf(int node)
{
    return node % 100 == 0 ? 0 : node % 10 == 1 ? 1 : 2;
}

std::vector<NewNiveau> outlineOf(int nodes)
{
    const QByteArray unit = writeRtf(QTextDocument(unitText));
    std::vector<NewNiveau> outline;
    for (int node = 0; node < nodes; ++node)
        outline.push_back({ "Titre " + QString::number(node), NodeKind::Noeud, unit, depthOf(node) });
    return outline;
}

ExportSource sourceOf(TestBase &base)
{
    return { base, base.document, must(base.niveaux().tree(base.document)) };
}

struct Discard : RtfReceiver {
    void paragraph(const RtfParagraph &) override { }
};

double secondsOf(const std::function<void()> &work)
{
    QElapsedTimer timer;
    timer.start();
    work();
    return double(timer.nsecsElapsed()) / 1e9;
}

void compare(benchmark::State &state, const std::function<void()> &work, const std::function<void()> &bare)
{
    for (auto _ : state) {
        const double seconds = secondsOf(work);
        state.SetIterationTime(seconds);
        state.counters["ratio"] = seconds / secondsOf(bare);
        state.counters["us/node"] = seconds * 1e6 / double(state.range(0));
    }
}

void importMemo(benchmark::State &state)
{
    const TestHost host;
    const std::vector<NewNiveau> outline = outlineOf(int(state.range(0)));
    MemoContent memo;
    for (const NewNiveau &node : outline)
        memo.branches.push_back(
            { node.depth + 1, { .nom = node.titre, .feuille = true, .texte = unitText } });
    TestBase base, bareBase;
    const QString path = base.folder.filePath("MESURE.MMO");
    must(writeFile(path, writeMemo(memo)));
    compare(
        state,
        [&] {
            must(ImporteAncienMemo(base, { base.document, path }));
        },
        [&] {
            must(readMemo(must(readFile(path))));
            must(bareBase.niveaux().addOutline(bareBase.document, noNode, outline));
        });
}

void importRtf(benchmark::State &state)
{
    const TestHost host;
    const std::vector<NewNiveau> outline = outlineOf(int(state.range(0)));
    TestBase source, base, bareBase;
    const QString path = source.folder.filePath("mesure.rtf");
    must(source.niveaux().addOutline(source.document, noNode, outline));
    must(writeExport(must(documentAsRtf(sourceOf(source), path)), FormatExport::Rtf));
    compare(
        state, [&] { must(ImportRtfDocument(base, path)); },
        [&] {
            Discard discard;
            readRtf(must(readFile(path)), discard);
            must(bareBase.niveaux().addOutline(bareBase.document, noNode, outline));
        });
}

void exportDocument(benchmark::State &state, FormatExport format,
    Result<ExportFiles> (*content)(const ExportSource &, const QString &))
{
    const TestHost host;
    TestBase base;
    const auto nodes = must(base.niveaux().addOutline(base.document, noNode, outlineOf(int(state.range(0)))));
    const QString path = base.folder.filePath("mesure");
    compare(
        state, [&] { must(writeExport(must(content(sourceOf(base), path)), format)); },
        [&] {
            Discard discard;
            for (const RecordId node : nodes)
                readRtf(must(base.niveaux().unit(base.document, node)), discard);
            must(writeFile(path + "-nu", QByteArray(QFileInfo(path).size(), 'x')));
        });
}

Result<ExportFiles> exportPage(const ExportSource &source, const QString &path)
{
    return documentAsHtml(source, {}, path);
}

// The whole command, with its tree unfolded in the window.
void importMemoInWindow(benchmark::State &state)
{
    MemoContent memo{ {}, { { 1, { "Racine" } } } };
    for (const NewNiveau &node : outlineOf(int(state.range(0))))
        memo.branches.push_back(
            { node.depth + 2, { .nom = node.titre, .feuille = true, .texte = unitText } });
    Composer program;
    program.newBase();
    must(writeFile(program.path("MESURE.MMO"), writeMemo(memo)));
    program.host.files << program.path("MESURE.MMO");
    measure(state,
        [&] { state.counters["freeze ms"] = longestFreeze([&] { program.click("MenuDomaineImportMMO"); }); });
}

void comparison(benchmark::State &state)
{
    Composer program;
    program.newBase();
    Labels documents;
    for (const char *title : { "Un", "Deux", "Trois" }) {
        documents.push_back({ must(program.base().documents().add({ .titre = title })), title });
        must(
            program.base().niveaux().addOutline(documents.back().id, noNode, outlineOf(int(state.range(0)))));
    }
    CompareForm window(program.workspace(), documents, nullptr);
    window.show();
    for (int column = 0; column < Comparison::columnCount; ++column) {
        auto *list = window.findChild<QComboBox *>(QString("ListeDocument_%1").arg(column));
        state.counters[column == 0 ? "first ms" : "join ms"] = 1e3 * secondsOf([&] {
            list->setCurrentIndex(column);
            QApplication::processEvents();
        });
    }
    auto *tree = window.findChild<QTreeView *>("StructureView");
    measure(state, [&] { tree->setCurrentIndex(tree->indexBelow(tree->currentIndex())); });
}

void once(benchmark::internal::Benchmark *run)
{
    run->Arg(1'000)->Arg(10'000)->Arg(100'000)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK(importMemo)->Apply(once);
BENCHMARK(importRtf)->Apply(once);
BENCHMARK_CAPTURE(exportDocument, text, FormatExport::Texte, documentAsText)->Apply(once);
BENCHMARK_CAPTURE(exportDocument, rtf, FormatExport::Rtf, documentAsRtf)->Apply(once);
BENCHMARK_CAPTURE(exportDocument, html, FormatExport::Html, exportPage)->Apply(once);
BENCHMARK(importMemoInWindow)->Apply(once);
BENCHMARK(comparison)->Arg(10'000)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
