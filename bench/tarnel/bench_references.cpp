// Following a reference into a large theme, and showing a unit full of references.

#include "bench/measure.h"
#include "common/core/files.h"
#include "tarnel/docwindow/references/followreference.h"
#include "tests/support/tarnelprogram.h"
#include "tests/support/testbase.h"

using namespace tarnel;

namespace
{

QString titleOf(int element)
{
    return "Titre" + QString::number(element);
}

void fillTheme(Composer &program, Domain domain, int elements)
{
    Base &base = program.base();
    const RecordId document = program.document().id();
    const RecordId theme = must(base.themes().add(document, domain, defaultTheme)).id;
    const QString path = program.path("photo.bmp");
    must(writeFile(path, "BM"));
    must(base.transaction([&] {
        for (int element = 0; element < elements; ++element) {
            if (domain == Domain::Image)
                must(base.media(domain).add(
                    { .document = document, .theme = theme, .libelle = titleOf(element), .path = path }));
            else if (domain == Domain::Glossaire)
                must(base.termes().add({ .document = document, .theme = theme, .terme = titleOf(element) }));
            else
                must(base.references().add(
                    { .document = document, .theme = theme, .reference = '[' + titleOf(element) + ']' }));
        }
        return Outcome::done();
    }));
    emit program.document().elementsChanged(domain);
}

void follow(benchmark::State &state, Domain domain, const QString &prefix)
{
    Composer program;
    program.newBase();
    const int elements = int(state.range(0));
    fillTheme(program, domain, elements);
    int element = 0;
    measure(
        state,
        [&] {
            element = (element + 7919) % elements;
            const QString text = prefix + titleOf(element);
            const Citation citation{ text, text, domain != Domain::Glossaire };
            SuitReference(program.workspace(), program.document().id(), citation, &program.window());
        },
        [&] { program.window().showDomain(Domain::Zozi); });
}

void styleReferences(Composer &program, bool styled)
{
    Options options = program.session().options();
    options.styleReferences = options.referenceStyle.gras = styled;
    program.session().setOptions(options);
}

// 1 MB with 19,000 references.
RecordId addFullUnit(Composer &program)
{
    return program.addNode(
        "Plein", QString("Le vent se lève sur la rade, [Image Divers/Photo].\n").repeated(19'000));
}

// The argument of these says whether the references are styled.
void showUnit(benchmark::State &state)
{
    Composer program;
    program.newBase();
    styleReferences(program, state.range(0) != 0);
    const RecordId empty = program.addNode("Vide"), full = addFullUnit(program);
    measure(
        state, [&] { program.selectNode(full); }, [&] { program.selectNode(empty); });
}

void type(benchmark::State &state)
{
    Composer program;
    program.newBase();
    styleReferences(program, state.range(0) != 0);
    program.selectNode(addFullUnit(program));
    RichTextEdit &editor = program.window().editor();
    editor.setTextCursor(QTextCursor(editor.document()->findBlockByNumber(9'000)));
    measure(state, [&] { QTest::keyClick(&editor, 'x'); });
}

void changeStyle(benchmark::State &state)
{
    Composer program;
    program.newBase();
    program.selectNode(addFullUnit(program));
    const bool styled = state.range(0) != 0;
    measure(
        state, [&] { styleReferences(program, styled); }, [&] { styleReferences(program, !styled); });
}

void bothSizes(benchmark::internal::Benchmark *run)
{
    run->Arg(20'000)->Arg(100'000)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK_CAPTURE(follow, image, Domain::Image, "Image Divers/")->Apply(bothSizes);
BENCHMARK_CAPTURE(follow, key, Domain::Bibliographie, "")->Apply(bothSizes);
BENCHMARK_CAPTURE(follow, term, Domain::Glossaire, "")->Apply(bothSizes);
BENCHMARK_CAPTURE(follow, unknownWord, Domain::Glossaire, "Inconnu")->Apply(bothSizes);
BENCHMARK(showUnit)->Arg(0)->Arg(1)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(type)->Arg(0)->Arg(1)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(changeStyle)->Arg(0)->Arg(1)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
