// The glossary window as its user feels it, with all terms in one subject.

#include "bench/velmo/desk.h"
#include "common/documents/glossary/glossairefile.h"
#include "common/gui/widgets/recordview.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QLineEdit>
#include <QPlainTextEdit>

using namespace velmo;

namespace
{

QByteArray termes(int count)
{
    std::vector<TermeGlossaire> made;
    for (int i = 0; i < count; ++i) {
        const int mixed = int(qint64(i) * 7919 % count);
        made.push_back({ QString("Étoile de mer n° %1").arg(mixed),
            QString("Animal marin de l'espèce %1. ").arg(mixed).repeated(8), "Océanographie" });
    }
    return writeGlossaire(made);
}

void openGlossary(benchmark::State &state)
{
    Desk desk(Kind::Glossaire, termes(int(state.range(0))));
    measure(
        state, [&] { desk.open(); }, [&] { desk.close(); });
}

void selectTerm(benchmark::State &state)
{
    Desk desk(Kind::Glossaire, termes(int(state.range(0))));
    desk.open();
    auto *list = desk.find<RecordView>("ListeGlossaire");
    int row = 0;
    measure(state, [&] {
        row = (row + 7919) % list->count();
        list->setCurrentIndex(list->model()->index(row, 0));
    });
}

void addTerm(benchmark::State &state)
{
    Desk desk(Kind::Glossaire, termes(int(state.range(0))));
    desk.open();
    int added = 0;
    measure(state, [&] {
        desk.find<QLineEdit>("TextMot")->setText(QString("Mot %1").arg(++added));
        desk.find<QPlainTextEdit>("TextDefinition")->setPlainText("Une définition");
        desk.find<QPlainTextEdit>("TextDefinition")->document()->setModified();
        desk.find<QAbstractButton>("AjoutGlossaire")->click();
    });
}

// From the click to the results: every definition is gone through, and every term found.
void searchTerms(benchmark::State &state)
{
    Desk desk(Kind::Glossaire, termes(int(state.range(0))));
    desk.open();
    desk.click("MenuGlossRechercheMot");
    desk.find<QAbstractButton>("CheckDefinition")->setChecked(true);
    desk.find<QLineEdit>("TextDef")->setText("MARIN");
    measure(state, [&] { desk.find<QAbstractButton>("Rechercher")->click(); });
}

void saving(benchmark::State &state)
{
    Desk desk(Kind::Glossaire, termes(int(state.range(0))));
    desk.measureSave(state);
}
BENCHMARK(saving)->Arg(100000)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK(openGlossary)->Arg(1000)->Arg(20000)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(selectTerm)->Arg(1000)->Arg(20000)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(addTerm)->Arg(1000)->Arg(20000)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(searchTerms)->Arg(1000)->Arg(20000)->UseManualTime()->Unit(benchmark::kMillisecond);

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
