// What it costs to export, import and search documents, as a ratio to writing, reading or scanning the same
// bytes in the same run. The time per record should not grow with their number.

#include "bench/ratio.h"
#include "common/core/files.h"
#include "common/core/markup/html.h"
#include "common/core/textencoding.h"
#include "common/documents/glossary/glossaireexport.h"
#include "common/documents/glossary/glossaireimport.h"
#include "common/documents/glossary/glossairesearch.h"
#include "common/documents/memo/memoexport.h"
#include "common/documents/memo/memoimport.h"
#include "common/documents/memo/memosearch.h"
#include "tests/support/corehost.h"

#include <QTemporaryDir>

namespace
{

QString paragraph(int number)
{
    return QString("La fiche %1 décrit l'été où l'on a mesuré, noté et comparé les hauteurs d'eau du fleuve. "
                   "Elle cite [Dupont 98] et garde les chiffres de chaque semaine.\nUne seconde ligne la "
                   "complète : relevés, croquis, adresses et questions restées ouvertes, à reprendre.")
        .arg(number);
}

void write(const ExportFiles &files, FormatExport format)
{
    if (!writeExport(files, format))
        std::abort();
}

// --- Memos: sheets in nodes of a hundred

MemoContent memoOf(int sheets)
{
    MemoContent memo;
    memo.branches.push_back({ 1, { "NOTES.MMO" } });
    for (int i = 0; i < sheets; ++i) {
        if (i % 100 == 0)
            memo.branches.push_back({ 2, { "Chapitre " + QString::number(i / 100) } });
        MemoItem sheet{ "Fiche " + QString::number(i), true };
        sheet.texte = paragraph(i);
        memo.branches.push_back({ 3, sheet });
    }
    return memo;
}

void exportMemoAs(benchmark::State &state, FormatExport format, TypeRtf type)
{
    const QTemporaryDir folder;
    const MemoContent memo = memoOf(int(state.range(0)));
    const auto files = [&] { return exportMemo(memo, { format, type }, {}, folder.filePath("notes.x")); };
    const ExportFiles finished = files();
    compareWith(
        state, [&] { write(files(), format); }, [&] { write(finished, format); });
}

void importMemo(benchmark::State &state, Result<MemoContent> (*import)(const QString &), bool asRtf)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("notes.x");
    QString text;
    if (asRtf) {
        text = exportMemo(memoOf(int(state.range(0))), { FormatExport::Rtf, TypeRtf::Word }, {}, path)
                   .front()
                   .text;
    } else {
        for (int i = 0; i < state.range(0); ++i)
            text += QString("%1.%2 Fiche\n").arg(i / 100 + 1).arg(i % 100 + 1) + paragraph(i) + "\n\n";
    }
    write({ { path, text } }, asRtf ? FormatExport::Rtf : FormatExport::Texte);
    compareWith(
        state,
        [&] {
            if (import(path)->branches.size() < size_t(state.range(0)))
                std::abort();
        },
        [&] { benchmark::DoNotOptimize(decodeText(*readFile(path))); });
}

void searchMemo(benchmark::State &state)
{
    const MemoContent contenu = memoOf(int(state.range(0)));
    MemoDocument memo;
    memo.replaceAll(contenu);
    QString all;
    for (const MemoBranche &branche : contenu.branches)
        all += branche.item.nom + branche.item.texte.text();
    const QString sought = "Introuvable";
    compareWith(
        state, [&] { benchmark::DoNotOptimize(findInMemo(memo, sought, true)); },
        [&] { benchmark::DoNotOptimize(all.contains(sought, Qt::CaseInsensitive)); });
}

// --- Glossaries: ten subjects

std::vector<TermeGlossaire> termesOf(int count)
{
    std::vector<TermeGlossaire> termes;
    for (int i = 0; i < count; ++i)
        termes.push_back({ "Terme " + QString::number(i), paragraph(i), "Sujet " + QString::number(i % 10) });
    return termes;
}

void exportGlossaireAs(benchmark::State &state, FormatExport format, TypeRtf type)
{
    const QTemporaryDir folder;
    GlossaireDocument glossaire;
    glossaire.replaceAll(termesOf(int(state.range(0))));
    const auto files = [&] {
        return exportGlossaire(allSujets(glossaire, format == FormatExport::Texte), { format, type }, {},
            folder.filePath("gloss.x"));
    };
    const ExportFiles finished = files();
    compareWith(
        state, [&] { write(files(), format); }, [&] { write(finished, format); });
}

void importGlossaire(benchmark::State &state)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("gloss.txt");
    GlossaireDocument glossaire;
    glossaire.replaceAll(termesOf(int(state.range(0))));
    const ExportFiles files = exportGlossaire(allSujets(glossaire, true), { FormatExport::Texte }, {}, path);
    write(files, FormatExport::Texte);
    compareWith(
        state,
        [&] {
            if (ImporteGlossaireLignesBlanches(path)->termes.size() != size_t(state.range(0)))
                std::abort();
        },
        [&] { benchmark::DoNotOptimize(decodeText(*readFile(path))); });
}

void searchGlossaire(benchmark::State &state, const char *definition)
{
    const std::vector<TermeGlossaire> termes = termesOf(int(state.range(0)));
    GlossaireDocument glossaire;
    glossaire.replaceAll(termes);
    QString all;
    for (const TermeGlossaire &terme : termes)
        all += terme.definition.text();
    GlossaireCriteria criteres;
    criteres.definition = definition;
    compareWith(
        state, [&] { benchmark::DoNotOptimize(findTermes(glossaire, criteres)); },
        [&] { benchmark::DoNotOptimize(all.contains("introuvable", Qt::CaseInsensitive)); });
}

#define SIZES ->Arg(1000)->Arg(10000)->Arg(100000)->UseManualTime()->Unit(benchmark::kMillisecond)

BENCHMARK_CAPTURE(exportMemoAs, text, FormatExport::Texte, TypeRtf::Word) SIZES;
BENCHMARK_CAPTURE(exportMemoAs, word, FormatExport::Rtf, TypeRtf::Word) SIZES;
BENCHMARK_CAPTURE(exportMemoAs, help, FormatExport::Rtf, TypeRtf::AideEdit) SIZES;
BENCHMARK_CAPTURE(exportMemoAs, html, FormatExport::Html, TypeRtf::Word) SIZES;
BENCHMARK_CAPTURE(importMemo, text, importMemoTXT, false) SIZES;
BENCHMARK_CAPTURE(importMemo, rtf, importMemoRTF, true) SIZES;
BENCHMARK(searchMemo) SIZES;

BENCHMARK_CAPTURE(exportGlossaireAs, text, FormatExport::Texte, TypeRtf::Word) SIZES;
BENCHMARK_CAPTURE(exportGlossaireAs, word, FormatExport::Rtf, TypeRtf::Word) SIZES;
BENCHMARK_CAPTURE(exportGlossaireAs, help, FormatExport::Rtf, TypeRtf::AideEdit) SIZES;
BENCHMARK_CAPTURE(exportGlossaireAs, html, FormatExport::Html, TypeRtf::Word) SIZES;
BENCHMARK(importGlossaire) SIZES;
BENCHMARK_CAPTURE(searchGlossaire, none, "introuvable") SIZES;
BENCHMARK_CAPTURE(searchGlossaire, all, "fiche") SIZES;

} // namespace
int main(int argc, char **argv)
{
    CoreHost host; // names the program in the pages
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
