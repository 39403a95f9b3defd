// RTF against Qt's own HTML, and a unit of 1 MB in the real window.

#include "bench/measure.h"
#include "bench/ratio.h"
#include "common/core/markup/rtfcomposer.h"
#include "common/core/markup/rtfpicture.h"
#include "common/core/markup/rtfreader.h"
#include "tarnel/core/text/unitformat.h"
#include "tests/support/tarnelprogram.h"

#include <QRandomGenerator>

namespace
{

constexpr int megabyte = 1'000'000;

// About this many characters, in paragraphs of 400 that change their look every few words.
QByteArray formattedUnit(qint64 characters)
{
    const QString sentence = "Le chat de la voisine traverse le jardin en été, ";
    RichText unit = tarnel::unitOfPlainText(QString(characters / 400 - 1, '\n'));
    int count = 0;
    for (RtfParagraph &paragraph : unit) {
        for (int piece = 0; piece < 8; ++piece, ++count)
            paragraph.append(
                sentence, { count % 5 ? "Arial" : "Courier", 20, {}, count % 2 == 0, count % 3 == 0 });
        paragraph.layout.alignment = count % 7 ? Qt::AlignLeft : Qt::AlignHCenter;
    }
    return writeRtf(unit);
}

void readingToSetHtml(benchmark::State &state)
{
    const QByteArray rtf = formattedUnit(state.range(0));
    QTextDocument document;
    std::ignore = loadRtf(rtf, document);
    const QString html = document.toHtml();
    compareWith(
        state, [&] { std::ignore = loadRtf(rtf, document); }, [&] { document.setHtml(html); });
}

void writingToToHtml(benchmark::State &state)
{
    QTextDocument document;
    std::ignore = loadRtf(formattedUnit(state.range(0)), document);
    compareWith(
        state, [&] { writeRtf(document); }, [&] { document.toHtml(); });
}

void writingAPictureToReadingIt(benchmark::State &state)
{
    QImage noise(1581, 1581, QImage::Format_ARGB32); // 10 MB, since it cannot be compressed
    QRandomGenerator(1).fillRange(reinterpret_cast<quint32 *>(noise.bits()), noise.sizeInBytes() / 4);
    // Shown as a frame, it is read without being decoded.
    RtfPicture picture = storedPicture(noise);
    picture.kind = state.range(0) == 1 ? "pngblip" : "wmetafile8";
    const QByteArray rtf = writeRtf(RichText{ { .runs = { { RtfRun::Picture, {}, {}, picture } } } });
    QTextDocument document;
    std::ignore = loadRtf(rtf, document);
    compareWith(
        state, [&] { writeRtf(document); }, [&] { std::ignore = loadRtf(rtf, document); });
}

void joiningUnitsToReadingThem(benchmark::State &state)
{
    struct Nothing : RtfReceiver {
        void paragraph(const RtfParagraph &) override { }
    } nothing;
    const QByteArray unit = formattedUnit(2000);
    const auto readAll = [&](RtfReceiver &receiver) {
        for (int i = 0; i < state.range(0); ++i)
            readRtf(unit, receiver);
    };
    const auto join = [&] {
        RtfComposer composer;
        readAll(composer);
        composer.finish();
    };
    compareWith(state, join, [&] { readAll(nothing); });
}

struct LargeUnit : Composer {
    LargeUnit()
    {
        newBase();
        small = addNode("Petit", "texte");
        large = *document().tree().add(
            { .titre = "Grand", .rtf = formattedUnit(megabyte) }, tarnel::Place::LastChild, tarnel::noNode);
        selectNode(large);
    }

    RecordId small, large;
};

void showLargeUnit(benchmark::State &state)
{
    LargeUnit program;
    program.selectNode(program.small);
    measure(
        state, [&] { program.selectNode(program.large); }, [&] { program.selectNode(program.small); });
}

void storeLargeUnit(benchmark::State &state)
{
    LargeUnit program;
    measure(state, [&] {
        program.document().text().setModified();
        program.document().SaveTextUnit();
    });
}

// At this percentage of the text.
void typeInLargeUnit(benchmark::State &state)
{
    LargeUnit program;
    QTextCursor caret(&program.document().text());
    caret.setPosition(int((caret.document()->characterCount() - 1) * state.range(0) / 100));
    program.window().editor().setTextCursor(caret);
    QTest::qWait(3000); // Qt lays the rest out in the background
    measure(state, [&] { QTest::keyClick(&program.window().editor(), 'a'); });
}

void selectLargeUnit(benchmark::State &state)
{
    LargeUnit program;
    RichTextEdit &editor = program.window().editor();
    QTest::qWait(3000);
    measure(
        state, [&] { editor.selectAll(); }, [&] { editor.moveCursor(QTextCursor::End); });
}

void formatLargeUnit(benchmark::State &state)
{
    LargeUnit program;
    program.window().editor().selectAll();
    measure(state, [&] { program.click("gras"); });
}

void fewTimes(benchmark::internal::Benchmark *measurement)
{
    measurement->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK(readingToSetHtml)->Arg(5000)->Arg(megabyte)->Apply(fewTimes);
BENCHMARK(writingToToHtml)->Arg(5000)->Arg(megabyte)->Apply(fewTimes);
BENCHMARK(writingAPictureToReadingIt)->Arg(1)->Arg(2)->Apply(fewTimes);
BENCHMARK(joiningUnitsToReadingThem)
    ->Arg(100'000)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(showLargeUnit)->Apply(fewTimes);
BENCHMARK(storeLargeUnit)->Apply(fewTimes);
BENCHMARK(typeInLargeUnit)->Arg(0)->Arg(50)->Arg(100)->Apply(fewTimes);
BENCHMARK(selectLargeUnit)->Apply(fewTimes);
BENCHMARK(formatLargeUnit)->Apply(fewTimes);

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
