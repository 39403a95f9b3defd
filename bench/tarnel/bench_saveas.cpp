// Closing a base and saving it under another name, through the real windows, as ratios to a plain copy of
// its file. Saving as also closes the original, with its backup, and opens the copy.

#include "bench/measure.h"
#include "bench/ratio.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

#include <QFile>
#include <unistd.h>

using namespace tarnel;

namespace
{

class LargeBase : public Composer
{
public:
    explicit LargeBase(int nodes)
        : description(newBase())
    {
        const QByteArray rtf
            = writeRtf(QTextDocument(QString("Une phrase de trente lettres. ").repeated(62)));
        must(document().tree().addOutline(
            noNode, std::vector<NewNiveau>(nodes, { .titre = "Node", .rtf = rtf })));
        reopen();
    }

    void reopen()
    {
        click("MenuBaseFermer");
        OuvreAncienFichier(workspace(), description);
        std::ignore = session().base().niveaux().rename(1, 1, "Changed"); // else its backup is up to date
    }

    void copyPlainly() const
    {
        QFile copy(path("plain"));
        copy.remove();
        if (!QFile::copy(path("Notes/Notes_bdd.old"), copy.fileName()) || !copy.open(QIODevice::ReadWrite))
            qFatal("No copy");
        fsync(copy.handle());
    }

    const QString description;
};

void closeBase(benchmark::State &state)
{
    LargeBase program(int(state.range(0)));
    compareWith(
        state, [&] { program.click("MenuBaseFermer"); }, [&] { program.copyPlainly(); },
        [&] { program.reopen(); });
}

void saveAs(benchmark::State &state)
{
    LargeBase program(int(state.range(0)));
    const auto prepare = [&] {
        program.reopen();
        program.host.files = { program.path("Copie.tvq") };
        program.host.answers = { Answer::Yes };
    };
    compareWith(
        state, [&] { program.click("MenuBaseSauverSous"); }, [&] { program.copyPlainly(); }, prepare);
    if (program.session().descriptionPath() != program.path("Copie.tvq"))
        state.SkipWithError("The copy is not open");
}

void sizes(benchmark::internal::Benchmark *measurement)
{
    measurement->Arg(10'000)->Arg(100'000)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK(closeBase)->Apply(sizes);
BENCHMARK(saveAs)->Apply(sizes);

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
