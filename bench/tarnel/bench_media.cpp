// A media tab with a long theme, through the real window, and the inspection of very large files.

#include "bench/measure.h"
#include "bench/ratio.h"
#include "common/core/files.h"
#include "tarnel/core/media/inspection.h"
#include "tarnel/core/media/mediastore.h"
#include "tests/support/tabuser.h"

#include <QLineEdit>
#include <QtEndian>

using namespace tarnel;

namespace
{

// Its Film tab is in front and shows the theme "Long"; the theme "Court" has one film.
class LongTheme : public TabUser
{
public:
    explicit LongTheme(qint64 films)
    {
        std::ignore = writeFile(file, "film");
        std::ignore = base().transaction([&] {
            for (qint64 i = 0; i < films; ++i)
                last = *store("Long", QString("Séquence n° %1").arg(i));
            return store("Court", "Seul");
        });
        emit document().elementsChanged(Domain::Film);
        show(Domain::Film);
        tab().showElement(last);
        QApplication::processEvents();
    }

    Result<RecordId> store(const QString &theme, const QString &title)
    {
        return storeElement(
            base(), Domain::Film, { .document = document().id(), .libelle = title, .path = file }, theme);
    }
    void typeNewTitle() { control<QLineEdit>("TextTitre")->setText(QString("Neuf %1").arg(++m_titles)); }
    void confirm(const QString &key)
    {
        host.answers << Answer::Yes;
        command(key);
    }

    const QString file = path("film.avi");
    RecordId last = 0;

private:
    int m_titles = 0;
};

void showTheme(benchmark::State &state)
{
    LongTheme program(state.range(0));
    program.chooseTheme("Court");
    measureWithFreeze(
        state, [&] { program.chooseTheme("Long"); }, [&] { program.chooseTheme("Court"); });
}

void selectElement(benchmark::State &state)
{
    LongTheme program(state.range(0));
    RecordId id = program.last;
    measure(state, [&] { program.tab().showElement(id -= 97); });
}

void addElement(benchmark::State &state)
{
    LongTheme program(state.range(0));
    measure(state, [&] {
        program.typeNewTitle();
        program.command("ajouter");
    });
}

void modifyElement(benchmark::State &state)
{
    LongTheme program(state.range(0));
    measure(state, [&] {
        program.typeNewTitle();
        program.confirm("modifier");
    });
}

void deleteElement(benchmark::State &state)
{
    LongTheme program(state.range(0));
    measure(
        state, [&] { program.confirm("effacer"); }, [&] { program.tab().showElement(--program.last); });
}

// What the three above cannot go below.
void commitAlone(benchmark::State &state)
{
    LongTheme program(state.range(0));
    int count = 0;
    measure(state, [&] { std::ignore = program.store("Long", QString::number(++count)); });
}

QByteArray chunk(const char *id, const QByteArray &data, qint64 size = 0)
{
    const quint32 stated = qToLittleEndian(quint32(size ? size : data.size()));
    return id + QByteArray(reinterpret_cast<const char *>(&stated), sizeof stated) + data;
}

// A sparse file whose last chunk fills it.
QString riffFile(const QString &path, Domain domain, qint64 size)
{
    const QByteArray start = domain == Domain::Son
        ? "WAVE" + chunk("fmt ", QByteArray(16, 1)) + chunk("data", {}, size)
        : "AVI " + chunk("LIST", "hdrl" + chunk("avih", QByteArray(56, 1))) + chunk("LIST", "movi", size);
    std::ignore = writeFile(path, chunk("RIFF", start, size));
    QFile::resize(path, size);
    return path;
}

void inspectLargeFile(benchmark::State &state)
{
    const QTemporaryDir folder;
    const auto domain = Domain(state.range(0));
    const QString large = riffFile(folder.filePath("large"), domain, 2'000'000'000);
    const QString small = riffFile(folder.filePath("small"), domain, 20'000);
    const auto inspect = [&](const QString &path) {
        if (!inspectFile(domain, path, {}).description)
            state.SkipWithError("the header was not read");
    };
    compareWith(
        state, [&] { inspect(large); }, [&] { inspect(small); });
}

void atBothSizes(benchmark::internal::Benchmark *run)
{
    run->Arg(20'000)->Arg(100'000)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK(showTheme)->Apply(atBothSizes);
BENCHMARK(selectElement)->Apply(atBothSizes);
BENCHMARK(addElement)->Apply(atBothSizes);
BENCHMARK(modifyElement)->Apply(atBothSizes);
BENCHMARK(deleteElement)->Apply(atBothSizes);
BENCHMARK(commitAlone)->Apply(atBothSizes);
BENCHMARK(inspectLargeFile)->Arg(int(Domain::Son))->Arg(int(Domain::Film))->Iterations(500)->UseManualTime();

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
