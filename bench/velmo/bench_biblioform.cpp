// The bibliography window as its user feels it: from the click to the painted window, with all references
// in one theme.

#include "bench/velmo/desk.h"
#include "common/documents/bibliography/bibliofile.h"
#include "common/gui/widgets/recordview.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QLineEdit>

using namespace velmo;

namespace
{

QByteArray references(int count)
{
    std::vector<ReferenceBiblio> made;
    for (int i = 0; i < count; ++i) {
        ReferenceBiblio reference;
        const int mixed = int(qint64(i) * 7919 % count);
        reference.theme = "Océanographie";
        reference.auteurs = QString("Auteur%1, Émile").arg(mixed / 3);
        reference.annee = QString::number(1950 + mixed % 60);
        reference.reference = QString("[Auteur%1 %2]").arg(mixed).arg(mixed % 60, 2, 10, QChar('0'));
        reference.titre = QString("Étude n° %1 des courants, des marées et des fonds").arg(mixed);
        reference.revue = QString("Revue %1").arg(mixed % 200);
        reference.edition = QString("Éditeur %1").arg(mixed % 500);
        reference.description = QString("Ce que l'ouvrage dit des côtes. ").repeated(5);
        made.push_back(reference);
    }
    return writeBibliographie(made);
}

void openBibliography(benchmark::State &state)
{
    Desk desk(Kind::Biblio, references(int(state.range(0))));
    measure(
        state, [&] { desk.open(); }, [&] { desk.close(); });
}

void selectReference(benchmark::State &state)
{
    Desk desk(Kind::Biblio, references(int(state.range(0))));
    desk.open();
    auto *list = desk.find<RecordView>("ListBibliographique");
    int row = 0;
    measure(state, [&] {
        row = (row + 7919) % list->count();
        list->setCurrentIndex(list->model()->index(row, 0));
    });
}

void addReference(benchmark::State &state)
{
    Desk desk(Kind::Biblio, references(int(state.range(0))));
    desk.open();
    int added = 0;
    measure(state, [&] {
        desk.find<QComboBox>("TextAuteur")->setEditText("Martin");
        desk.find<QLineEdit>("TextTitre")->setText(QString("Titre %1").arg(++added));
        desk.find<QLineEdit>("MaskedAnnee")->setText(QString::number(added));
        desk.find<QAbstractButton>("AjoutBiblio")->click();
    });
}

void showAuthors(benchmark::State &state)
{
    Desk desk(Kind::Biblio, references(int(state.range(0))));
    desk.open();
    auto *authors = desk.find<QComboBox>("TextAuteur");
    measure(state, [&] {
        authors->showPopup();
        QApplication::processEvents();
        authors->hidePopup();
    });
}

// From the click to the results: every reference is found.
void searchReferences(benchmark::State &state)
{
    Desk desk(Kind::Biblio, references(int(state.range(0))));
    desk.open();
    desk.click("MenuBiblioRechercheRef");
    auto *search = desk.find<QWidget>("ChercherBiblio");
    search->findChild<QAbstractButton *>("CheckTitre")->setChecked(true);
    search->findChild<QLineEdit *>("TextTitre")->setText("COURANTS");
    measure(state, [&] { search->findChild<QAbstractButton *>("Rechercher")->click(); });
    if (search->findChild<RecordView *>("ListeReference")->count() != state.range(0))
        state.SkipWithError("not all references were found");
}

void saving(benchmark::State &state)
{
    Desk desk(Kind::Biblio, references(int(state.range(0))));
    desk.measureSave(state);
}
BENCHMARK(saving)->Arg(100000)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK(openBibliography)->Arg(1000)->Arg(20000)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(selectReference)->Arg(1000)->Arg(20000)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(addReference)->Arg(1000)->Arg(20000)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(searchReferences)->Arg(1000)->Arg(20000)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(showAuthors)->Arg(1000)->Arg(20000)->UseManualTime()->Unit(benchmark::kMillisecond);

int main(int argc, char *argv[])
{
    return runWithWindows(argc, argv);
}
