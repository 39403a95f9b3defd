#include "common/gui/bibliography/chercherbiblio.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/bibliography/referenceprint.h"
#include "common/documents/lookup.h"
#include "common/gui/devices/printing.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/choices.h"
#include "common/gui/widgets/palelist.h"
#include "common/gui/widgets/pictures.h"
#include "ui_chercherbiblio.h"

#include <QDialog>
#include <QListView>

namespace
{

const QString searchFailure = "Erreur lors de la recherche";

class ChercherBiblio : public QDialog
{
public:
    ChercherBiblio(BiblioSearchContext context, QWidget &mainWindow);

protected:
    bool event(QEvent *event) override;

private:
    void decorate();
    void connectCriteria();
    void connectSource();
    void keepTick(size_t criterion, bool ticked);

    std::optional<QString> chosenTheme() const; // none for all of them, and while the box is not ticked
    void refillThemes();
    void refillYearsAndIsbns();
    void showYearsAndIsbns(const Result<YearsAndIsbns> &values);

    void tidyCriteria();
    BiblioCriteria criteria() const;
    void search();
    void showResults(const ListedReferences &results);
    void countResults();
    void resultChosen();
    void showReference(std::optional<RecordId> id);
    void followReference(RecordId id);
    void followReset();

    void print();
    void exportResults();

    BiblioSearchContext m_context;
    const BiblioSource &m_source;
    Ui::ChercherBiblio m_ui;
    struct Criterion {
        QCheckBox *check;
        QWidget *field;
    };
    std::array<Criterion, 9> m_criteria; // in the order of the ticks
    bool m_isStale = false; // the years and ISBNs may have changed
    QHash<RecordId, QString> m_titles; // of the results
    std::optional<RecordId> m_shown;
};

ChercherBiblio::ChercherBiblio(BiblioSearchContext context, QWidget &mainWindow)
    : QDialog(&mainWindow)
    , m_context(std::move(context))
    , m_source(*m_context.source)
{
    setAttribute(Qt::WA_DeleteOnClose);
    m_ui.setupUi(this);
    decorate();
    m_ui.ListeReference->setOrder([this](RecordId id) { return m_titles.value(id); },
        [this](
            RecordId one, RecordId other) { return frenchLess(m_titles.value(one), m_titles.value(other)); });
    connect(m_ui.ListeReference, &RecordView::chosen, this, &ChercherBiblio::resultChosen);
    connect(m_ui.ListeReference, &RecordView::chosenAgain, this, &ChercherBiblio::resultChosen);
    connect(m_ui.Rechercher, &QPushButton::clicked, this, &ChercherBiblio::search);
    connect(m_ui.Imprimer, &QPushButton::clicked, this, &ChercherBiblio::print);
    connect(m_ui.Exporter, &QPushButton::clicked, this, &ChercherBiblio::exportResults);
    connectCriteria();
    refillThemes();
    showYearsAndIsbns(whileWaiting("Mise à jour des listes : Thème, ISBN et Année...",
        [this, theme = chosenTheme()] { return m_source.yearsAndIsbns(theme); }));
    connectSource();
}

void ChercherBiblio::decorate()
{
    applyWording(*this, m_context.wording);
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "RechercheBiblio");
    setPicture(m_ui.Image1, "search");
    for (QWidget *list :
        std::initializer_list<QWidget *>{ m_ui.LesThemes, m_ui.LesISBN, m_ui.LesAnnees, m_ui.ListeReference })
        makePale(*list);
    QPalette darkBlue = m_ui.NombreRef->palette();
    darkBlue.setColor(QPalette::WindowText, Qt::darkBlue);
    m_ui.NombreRef->setPalette(darkBlue);
}

void ChercherBiblio::connectCriteria()
{
    m_criteria = { {
        { m_ui.CheckTheme, m_ui.LesThemes },
        { m_ui.CheckAuteur, m_ui.TextAuteur },
        { m_ui.CheckNorme, m_ui.TextNorme },
        { m_ui.CheckTitre, m_ui.TextTitre },
        { m_ui.CheckRevue, m_ui.TextRevue },
        { m_ui.CheckEdition, m_ui.TextEdition },
        { m_ui.CheckCles, m_ui.TextMotsCles },
        { m_ui.CheckISBN, m_ui.LesISBN },
        { m_ui.CheckAnnee, m_ui.LesAnnees },
    } };
    for (size_t i = 0; i < m_criteria.size(); ++i) {
        const auto [check, field] = m_criteria[i];
        check->setChecked(m_context.ticks[i]);
        field->setEnabled(check->isChecked());
        connect(check, &QCheckBox::toggled, field, &QWidget::setEnabled);
        connect(check, &QCheckBox::toggled, this, [this, i](bool checked) { keepTick(i, checked); });
        if (check != m_ui.CheckTheme)
            connect(check, &QCheckBox::clicked, field, [field = field](bool checked) {
                if (checked)
                    field->setFocus();
            });
        if (auto *text = qobject_cast<QLineEdit *>(field))
            connect(text, &QLineEdit::returnPressed, this, &ChercherBiblio::search);
    }
    connect(m_ui.CheckTheme, &QCheckBox::toggled, this, &ChercherBiblio::refillYearsAndIsbns);
    connect(m_ui.LesThemes, &QComboBox::currentIndexChanged, this, &ChercherBiblio::refillYearsAndIsbns);
    for (QComboBox *values : { m_ui.LesISBN, m_ui.LesAnnees })
        if (auto *list = qobject_cast<QListView *>(values->view()))
            list->setUniformItemSizes(true); // there may be thousands
}

void ChercherBiblio::connectSource()
{
    connect(&m_source, &BiblioSource::choicesChanged, this, [this] {
        refillThemes();
        refillYearsAndIsbns();
    });
    connect(&m_source, &BiblioSource::referenceChanged, this, &ChercherBiblio::followReference);
    connect(&m_source, &BiblioSource::reset, this, &ChercherBiblio::followReset);
}

void ChercherBiblio::keepTick(size_t criterion, bool ticked)
{
    m_context.ticks[criterion] = ticked;
    m_context.keepTicks(m_context.ticks);
}

// --- The lists to choose from

bool ChercherBiblio::event(QEvent *event)
{
    // The user comes back from the bibliography's window.
    if (event->type() == QEvent::WindowActivate && m_isStale && !isWorkRunning())
        refillYearsAndIsbns();
    return QDialog::event(event);
}

std::optional<QString> ChercherBiblio::chosenTheme() const
{
    return m_ui.CheckTheme->isChecked() ? searchedGroup(*m_ui.LesThemes) : std::nullopt;
}

void ChercherBiblio::refillThemes()
{
    const Result<QStringList> themes = m_source.themes();
    if (!themes)
        return ErrorReport(themes.reason());
    refillSearchedGroups(*m_ui.LesThemes, *themes);
}

void ChercherBiblio::refillYearsAndIsbns()
{
    const BusyScope busy;
    showYearsAndIsbns(m_source.yearsAndIsbns(chosenTheme()));
}

void ChercherBiblio::showYearsAndIsbns(const Result<YearsAndIsbns> &values)
{
    m_isStale = false;
    if (!values)
        return ErrorReport(values.reason());
    const auto refill = [](QComboBox *box, QCheckBox *check, const QStringList &entries) {
        refillChoices(*box, entries);
        check->setEnabled(!entries.isEmpty());
        if (entries.isEmpty())
            check->setChecked(false);
    };
    refill(m_ui.LesAnnees, m_ui.CheckAnnee, values->annees);
    refill(m_ui.LesISBN, m_ui.CheckISBN, values->isbn);
}

// --- Searching

BiblioCriteria ChercherBiblio::criteria() const
{
    const auto typed = [](const QCheckBox *check, const QLineEdit *field) {
        return check->isChecked() ? field->text() : QString();
    };
    const auto chosen = [](const QCheckBox *check, const QComboBox *field) {
        return check->isChecked() ? field->currentText() : QString();
    };
    return {
        .byTheme = m_ui.CheckTheme->isChecked(),
        .theme = chosenTheme(),
        .auteurs = typed(m_ui.CheckAuteur, m_ui.TextAuteur),
        .norme = typed(m_ui.CheckNorme, m_ui.TextNorme),
        .titre = typed(m_ui.CheckTitre, m_ui.TextTitre),
        .revue = typed(m_ui.CheckRevue, m_ui.TextRevue),
        .edition = typed(m_ui.CheckEdition, m_ui.TextEdition),
        .motsCles = typed(m_ui.CheckCles, m_ui.TextMotsCles),
        .isbn = chosen(m_ui.CheckISBN, m_ui.LesISBN),
        .annee = chosen(m_ui.CheckAnnee, m_ui.LesAnnees),
    };
}

void ChercherBiblio::tidyCriteria()
{
    if (m_isStale)
        refillYearsAndIsbns();
    for (const auto &[check, field] : m_criteria) {
        auto *typed = qobject_cast<QLineEdit *>(field);
        if (!typed)
            continue;
        typed->setText(trimBlanks(typed->text()));
        if (typed->text().isEmpty())
            check->setChecked(false);
    }
}

void ChercherBiblio::search()
{
    if (m_context.emptiesResultsFirst)
        showResults({});
    tidyCriteria();
    if (const QString refusal = m_source.refusal(); !refusal.isEmpty())
        return InfoMessage(refusal);
    const BiblioCriteria criteria = this->criteria();
    if (criteria.isThemeOnly()
        && !confirmed("Votre requête revient à lister l'ensemble des références du thème sélectionné ! "
                      "Souhaitez-vous continuer ?"))
        return;

    const QString busyText = criteria.isThemeOnly() ? "Affichage des références en cours, patientez s.v.p..."
                                                    : "Recherche en cours, patientez s.v.p...";
    m_ui.PanelAide->setText(busyText);
    const auto found = whileWaiting(busyText, [&] { return m_source.find(criteria); });
    m_ui.PanelAide->setText(found ? "Recherche terminée." : "");
    showResults(found ? *found : ListedReferences());
    if (!found)
        return ErrorReport(searchFailure, found.reason());
    if (found->empty())
        InfoMessage("Aucune référence bibliographique, de la base en cours, ne correspond aux critères de "
                    "recherche donnés.");
}

void ChercherBiblio::showResults(const ListedReferences &results)
{
    std::vector<RecordId> ids;
    m_titles.clear();
    m_titles.reserve(qsizetype(results.size()));
    for (const auto &[id, title] : results) {
        ids.push_back(id);
        m_titles.insert(id, title);
    }
    m_ui.ListeReference->setRecords(std::move(ids));
    showReference({});
    countResults();
}

void ChercherBiblio::countResults()
{
    const int count = m_ui.ListeReference->count();
    m_ui.NombreRef->setText(QString::number(count));
    m_ui.Exporter->setEnabled(count > 0);
}

void ChercherBiblio::resultChosen()
{
    const auto id = m_ui.ListeReference->selected();
    showReference(id);
    if (m_shown)
        m_context.resultChosen(*m_shown);
}

void ChercherBiblio::showReference(std::optional<RecordId> id)
{
    m_shown.reset();
    m_ui.TextReference->clear();
    m_ui.Imprimer->setEnabled(false);
    if (!id)
        return;
    const auto found = m_source.references({ *id });
    if (!found)
        return ErrorReport("Problème d'affichage d'une référence.", found.reason());
    if (found->empty())
        return;
    m_shown = id;
    m_ui.TextReference->setPlainText(
        AfficheReferenceDansTexte(found->front(), m_context.style.extendedFields));
    m_ui.Imprimer->setEnabled(true);
}

void ChercherBiblio::followReference(RecordId id)
{
    m_isStale = true;
    refillThemes();
    if (!m_titles.contains(id))
        return;
    const auto now = m_source.findAgain({ id });
    if (now && !now->empty()) {
        m_titles[id] = now->front().text;
        m_ui.ListeReference->refresh(id);
    } else {
        m_ui.ListeReference->remove(id);
        m_titles.remove(id);
        countResults();
    }
    if (id == m_shown)
        showReference(m_ui.ListeReference->selected());
}

void ChercherBiblio::followReset()
{
    m_isStale = true;
    refillThemes();
    const BusyScope busy;
    const auto shown = m_shown;
    const auto now = m_source.findAgain(m_ui.ListeReference->records());
    showResults(now ? *now : ListedReferences());
    if (!now)
        return ErrorReport(searchFailure, now.reason());
    m_ui.ListeReference->select(shown);
    showReference(m_ui.ListeReference->selected());
}

// --- On paper and into files

void ChercherBiblio::print()
{
    const QString shown = editorText(*m_ui.TextReference->document());
    if (trimBlanks(shown).isEmpty())
        return InfoMessage("Impression impossible car le champ de consultation est vide. Sélectionné une "
                           "référence pour afficher son contenu.");
    const Answer answer = AskQuestion("Souhaitez-vous imprimer tous les résultats de la recherche ?");
    if (answer == Answer::Cancel)
        return;
    if (answer == Answer::No) {
        printText(sWrapText(shown, wrappedLineWidth, {}, paperTabColumns) + '\n', windowTitle(), this);
        return;
    }
    const auto references
        = whileWaiting({}, [this, ids = m_ui.ListeReference->records()] { return m_source.references(ids); });
    if (!references)
        return ErrorReport(references.reason());
    printPassages([&] { return Impression{ { printedReferences(*references, m_context.style) } }; },
        windowTitle(), this);
}

void ChercherBiblio::exportResults()
{
    const std::vector<RecordId> results = m_ui.ListeReference->records();
    m_context.exportResults(m_source, results);
}

} // namespace

QDialog *findBiblioSearch(const QWidget &mainWindow)
{
    // One that was just closed waits to be deleted.
    for (QDialog *window : mainWindow.findChildren<QDialog *>("ChercherBiblio", Qt::FindDirectChildrenOnly))
        if (window->isVisible())
            return window;
    return nullptr;
}

QDialog *newBiblioSearch(BiblioSearchContext context, QWidget &mainWindow)
{
    const BusyScope busy("Affichage de la fenêtre de recherche...");
    return new ChercherBiblio(std::move(context), mainWindow);
}
