// Glossaries and bibliographies of 1,000 to 100,000 records of some 300 characters. Opening and saving are
// told as ratios to reading and decoding, or encoding and writing, the same bytes in the same run; what is
// done to one record should cost the same at every size.

#include "bench/ratio.h"
#include "common/core/files.h"
#include "common/core/textencoding.h"
#include "common/documents/bibliography/bibliofile.h"
#include "common/documents/glossary/glossairefile.h"
#include "common/documents/lookup.h"

#include <QTemporaryDir>

namespace
{

const QString lorem
    = "L'œuvre a été éditée à Genève, puis à Paris ; elle traite des arbres et de leurs noms. ";

TermeGlossaire recordOf(int i, const TermeGlossaire *)
{
    return { QString("terme %1").arg(i), lorem.repeated(3).left(225), QString("sujet %1").arg(i % 100) };
}

ReferenceBiblio recordOf(int i, const ReferenceBiblio *)
{
    ReferenceBiblio reference;
    reference.theme = QString("thème %1").arg(i % 100);
    reference.reference = QString("[Auteur%1 98]").arg(i / 3);
    reference.auteurs = QString("Auteur%1, Jean").arg(i / 3);
    reference.annee = "1998";
    reference.titre = QString("Titre %1").arg(i);
    reference.description = lorem.left(20);
    return reference;
}

QByteArray write(const std::vector<TermeGlossaire> &records)
{
    return writeGlossaire(records);
}
QByteArray write(const std::vector<ReferenceBiblio> &records)
{
    return writeBibliographie(records);
}

QTemporaryDir &folder()
{
    static QTemporaryDir folder;
    return folder;
}

template <class Record> QString fileOf(int count)
{
    const QString path = folder().filePath(QString::number(count) + typeid(Record).name());
    if (!FileExists(path)) {
        std::vector<Record> records;
        for (int i = 0; i < count; ++i)
            records.push_back(recordOf(i, static_cast<const Record *>(nullptr)));
        if (!writeFile(path, write(records)))
            abort();
    }
    return path;
}

void read(const QString &path, const TermeGlossaire *)
{
    benchmark::DoNotOptimize(readGlossaire(*readFile(path)));
}
void read(const QString &path, const ReferenceBiblio *)
{
    benchmark::DoNotOptimize(readBibliographie(*readFile(path)));
}

template <class Record> void reading(benchmark::State &state)
{
    const QString path = fileOf<Record>(int(state.range(0)));
    compareWith(
        state, [&] { read(path, static_cast<const Record *>(nullptr)); },
        [&] { benchmark::DoNotOptimize(decodeText(*readFile(path))); });
}

template <class Document, class Record> void opening(benchmark::State &state)
{
    const QString path = fileOf<Record>(int(state.range(0)));
    std::unique_ptr<Document> document;
    compareWith(
        state,
        [&] {
            if (!document->load(path))
                abort();
        },
        [&] { benchmark::DoNotOptimize(decodeText(*readFile(path))); },
        [&] { document = std::make_unique<Document>(); });
}

template <class Document, class Record> void saving(benchmark::State &state)
{
    const QString path = fileOf<Record>(int(state.range(0)));
    const QString text = decodeText(*readFile(path));
    const QString copy = path + ".copy";
    Document document;
    if (!document.load(path))
        abort();
    compareWith(
        state,
        [&] {
            if (!document.saveAs(copy))
                abort();
        },
        [&] {
            if (!writeFile(copy, encodeText(text, TextKind::Keywords)))
                abort();
        });
}

template <class Document, class Record> void addingAndRemoving(benchmark::State &state)
{
    Document document;
    if (!document.load(fileOf<Record>(int(state.range(0)))))
        abort();
    int i = 1000000;
    for (auto _ : state)
        document.remove(*document.add(recordOf(i++, static_cast<const Record *>(nullptr))));
}

void findingATerm(benchmark::State &state)
{
    GlossaireDocument glossaire;
    if (!glossaire.load(fileOf<TermeGlossaire>(int(state.range(0)))))
        abort();
    for (auto _ : state)
        benchmark::DoNotOptimize(glossaire.find("terme 707", "sujet 7"));
}

void lookingUpASelectedWord(benchmark::State &state)
{
    GlossaireDocument glossaire;
    if (!glossaire.load(fileOf<TermeGlossaire>(int(state.range(0)))))
        abort();
    const QString text = "voir (Terme 707), là";
    for (auto _ : state)
        benchmark::DoNotOptimize(RechercheDefinitionSelection(text, 5, 17, &glossaire, nullptr, true));
}

void findingAReference(benchmark::State &state)
{
    BiblioDocument bibliographie;
    if (!bibliographie.load(fileOf<ReferenceBiblio>(int(state.range(0)))))
        abort();
    for (auto _ : state)
        benchmark::DoNotOptimize(bibliographie.find("[Auteur2 98]", "thème 7"));
}

// What a window lists when a theme is chosen; here all references stand in one.
void listingATheme(benchmark::State &state)
{
    BiblioDocument bibliographie;
    if (!bibliographie.load(fileOf<ReferenceBiblio>(int(state.range(0)))))
        abort();
    for (const QString &theme : bibliographie.themes())
        bibliographie.renameTheme(theme, "tout");
    for (auto _ : state)
        benchmark::DoNotOptimize(bibliographie.referencesOfTheme("tout"));
}

} // namespace

#define SIZES RangeMultiplier(10)->Range(1000, 100000)
BENCHMARK(reading<TermeGlossaire>)->SIZES->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(reading<ReferenceBiblio>)->SIZES->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(opening<GlossaireDocument, TermeGlossaire>)->SIZES->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(opening<BiblioDocument, ReferenceBiblio>)->SIZES->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(saving<GlossaireDocument, TermeGlossaire>)->SIZES->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(saving<BiblioDocument, ReferenceBiblio>)->SIZES->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(addingAndRemoving<GlossaireDocument, TermeGlossaire>)->SIZES;
BENCHMARK(addingAndRemoving<BiblioDocument, ReferenceBiblio>)->SIZES;
BENCHMARK(findingATerm)->SIZES;
BENCHMARK(findingAReference)->SIZES;
BENCHMARK(lookingUpASelectedWord)->SIZES;
BENCHMARK(listingATheme)->SIZES->Unit(benchmark::kMillisecond);
BENCHMARK_MAIN();
