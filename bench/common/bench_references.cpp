// What it costs to export, import and search references, as a ratio to writing, reading or scanning the
// same bytes in the same run. The time per record should not grow with their number.

#include "bench/ratio.h"
#include "common/core/files.h"
#include "common/core/markup/html.h"
#include "common/core/textencoding.h"
#include "common/documents/bibliography/referenceexport.h"
#include "common/documents/bibliography/referenceimport.h"
#include "common/documents/bibliography/referencesearch.h"

#include <QTemporaryDir>

namespace
{

std::vector<ReferenceBiblio> referencesOf(int count)
{
    const QStringList modeles = ModelesReference().names() + QStringList(modeleNonDefini);
    std::vector<ReferenceBiblio> references;
    for (int i = 0; i < count; ++i) {
        ReferenceBiblio reference;
        reference.theme = "Thème " + QString::number(i % 50);
        reference.auteurs = "Auteur" + QString::number(i) + " J.-P., Dupré É.";
        reference.titre = "L'été où l'on a mesuré les hauteurs du fleuve, volume " + QString::number(i);
        reference.revue = "Revue générale des eaux";
        reference.edition = "Éditions du Pont";
        reference.pays = "Genève";
        reference.volume = QString::number(i % 30);
        reference.date = "mai";
        reference.pages = "12-15";
        reference.annee = QString::number(1900 + i % 100);
        reference.motsCles = "eau, fleuve, mesure";
        reference.description
            = "Relevés, croquis et adresses, à reprendre avec les chiffres de chaque semaine.";
        reference.modele = modeles[i % modeles.size()];
        references.push_back(reference);
    }
    return references;
}

void write(const ExportFiles &files, FormatExport format = FormatExport::Texte)
{
    if (!writeExport(files, format))
        std::abort();
}

void exportAs(benchmark::State &state, FormatExport format, TypeRtf type)
{
    const QTemporaryDir folder;
    BiblioDocument document;
    document.replaceAll(referencesOf(int(state.range(0))));
    const ModelesReference modeles;
    const auto files = [&] {
        return exportBiblio(allThemes(document),
            { .format = format, .typeRtf = type, .presentation = { .description = true } }, modeles, {},
            folder.filePath("refs.x"));
    };
    const ExportFiles finished = files();
    compareWith(
        state, [&] { write(files(), format); }, [&] { write(finished, format); });
}

void separatedOut(benchmark::State &state)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("refs.txt");
    const auto references = referencesOf(int(state.range(0)));
    const QString finished = ExporteReferencesSeparees(references, defaultSeparatedFields(), ";");
    compareWith(
        state,
        [&] {
            write({ { path, ExporteReferencesSeparees(references, defaultSeparatedFields(), ";") } });
        },
        [&] {
            write({ { path, finished } });
        });
}

void separatedIn(benchmark::State &state)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("refs.txt");
    write({ { path,
        ExporteReferencesSeparees(referencesOf(int(state.range(0))), defaultSeparatedFields(), ";") } });
    compareWith(
        state,
        [&] {
            if (ImporteReferencesSeparees(path, {})->size() != size_t(state.range(0)))
                std::abort();
        },
        [&] { benchmark::DoNotOptimize(decodeText(*readFile(path))); });
}

void search(benchmark::State &state, const BiblioCriteria &criteres)
{
    const auto references = referencesOf(int(state.range(0)));
    BiblioDocument document;
    document.replaceAll(references);
    QString all;
    for (const ReferenceBiblio &reference : references)
        all += reference.titre;
    compareWith(
        state, [&] { benchmark::DoNotOptimize(findReferences(document, criteres)); },
        [&] { benchmark::DoNotOptimize(all.contains("introuvable", Qt::CaseInsensitive)); });
}

#define SIZES ->Arg(1000)->Arg(10000)->Arg(100000)->UseManualTime()->Unit(benchmark::kMillisecond)

BENCHMARK_CAPTURE(exportAs, text, FormatExport::Texte, TypeRtf::Word) SIZES;
BENCHMARK_CAPTURE(exportAs, word, FormatExport::Rtf, TypeRtf::Word) SIZES;
BENCHMARK_CAPTURE(exportAs, help, FormatExport::Rtf, TypeRtf::AideEdit) SIZES;
BENCHMARK_CAPTURE(exportAs, html, FormatExport::Html, TypeRtf::Word) SIZES;
BENCHMARK(separatedOut) SIZES;
BENCHMARK(separatedIn) SIZES;
BENCHMARK_CAPTURE(search, none, BiblioCriteria{ .titre = "introuvable" }) SIZES;
BENCHMARK_CAPTURE(search, all, BiblioCriteria{ .titre = "fleuve" }) SIZES;

} // namespace

BENCHMARK_MAIN();
