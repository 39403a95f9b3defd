#include "velmo/searchprint/chercherbiblio.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/documents/biblio/referenceexport.h"
#include "common/documents/biblio/referenceprint.h"
#include "common/documents/biblio/referencesearch.h"
#include "common/documents/lookup.h"
#include "common/gui/helpline.h"
#include "common/gui/helpwindow.h"
#include "common/gui/modeless.h"
#include "common/gui/printing.h"
#include "common/gui/widgets/choices.h"
#include "ui_chercherbiblio.h"
#include "velmo/core/session.h"
#include "velmo/exchange/exporterbibform.h"

#include <QDialog>
#include <QListView>
#include <array>

namespace velmo
{

namespace
{

class ChercherBiblio : public QDialog
{
public:
    ChercherBiblio(Session &session, QWidget &owner, std::function<void(RecordId)> onChosen);

protected:
    bool event(QEvent *event) override;

private:
    void connectCriteria();
    void connectDocument();
    void remember(size_t criterion, bool checked);

    std::optional<QString> chosenTheme() const; // none for all of them
    void refillThemes();
    void refillAnneesIsbn();

    BiblioCriteria criteria() const;
    void search();
    void showResults(std::vector<RecordId> results);
    void countResults();
    void resultChosen();
    void showReference(std::optional<RecordId> id);
    void referenceChanged(RecordId id);

    void print();
    void exportResults();

    Session &m_session;
    const BiblioDocument &m_biblio;
    std::function<void(RecordId)> m_onChosen;
    Ui::ChercherBiblio m_ui;
    struct Criterion {
        QCheckBox *check;
        QWidget *field;
    };
    std::array<Criterion, 9> m_criteria; // in the order of the stored choices
    int m_tous = 0; // where "Tous..." stands among the themes
    bool m_isStale = true; // the years and ISBNs may have changed
    std::optional<RecordId> m_shown;
};

ChercherBiblio::ChercherBiblio(Session &session, QWidget &owner, std::function<void(RecordId)> onChosen)
    : QDialog(owner.window())
    , m_session(session)
    , m_biblio(*session.biblio())
    , m_onChosen(std::move(onChosen))
{
    setAttribute(Qt::WA_DeleteOnClose);
    connect(&owner, &QObject::destroyed, this, [this] { delete this; });
    m_ui.setupUi(this);
    m_ui.PanelAide->setVisible(session.options().afficherAide);
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "RechercheBiblio");
    QPalette darkBlue = m_ui.NombreRef->palette();
    darkBlue.setColor(QPalette::WindowText, Qt::darkBlue);
    m_ui.NombreRef->setPalette(darkBlue);

    m_ui.ListeReference->setOrder([this](RecordId id) { return resultTitle(m_biblio.reference(id)); },
        [this](RecordId one, RecordId other) {
            return frenchLess(resultTitle(m_biblio.reference(one)), resultTitle(m_biblio.reference(other)));
        });
    connect(m_ui.ListeReference, &RecordView::chosen, this, &ChercherBiblio::resultChosen);
    connect(m_ui.Rechercher, &QPushButton::clicked, this, &ChercherBiblio::search);
    connect(m_ui.Imprimer, &QPushButton::clicked, this, &ChercherBiblio::print);
    connect(m_ui.Exporter, &QPushButton::clicked, this, &ChercherBiblio::exportResults);
    connectCriteria();
    connectDocument();
    refillThemes();
    refillAnneesIsbn();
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
        check->setChecked(m_session.options().rechercheBiblio[i]);
        field->setEnabled(check->isChecked());
        connect(check, &QCheckBox::toggled, field, &QWidget::setEnabled);
        connect(check, &QCheckBox::toggled, this, [this, i](bool checked) { remember(i, checked); });
        if (check != m_ui.CheckTheme)
            connect(check, &QCheckBox::clicked, field, [field = field](bool checked) {
                if (checked)
                    field->setFocus();
            });
        if (auto *text = qobject_cast<QLineEdit *>(field))
            connect(text, &QLineEdit::returnPressed, this, &ChercherBiblio::search);
    }
    connect(m_ui.LesThemes, &QComboBox::currentIndexChanged, this, &ChercherBiblio::refillAnneesIsbn);
    for (QComboBox *values : { m_ui.LesISBN, m_ui.LesAnnees })
        if (auto *list = qobject_cast<QListView *>(values->view()))
            list->setUniformItemSizes(true); // there may be thousands
}

void ChercherBiblio::connectDocument()
{
    connect(&m_biblio, &BiblioDocument::themesChanged, this, &ChercherBiblio::refillThemes);
    connect(&m_biblio, &BiblioDocument::referenceAdded, this, [this] { m_isStale = true; });
    connect(&m_biblio, &BiblioDocument::referenceChanged, this, &ChercherBiblio::referenceChanged);
    connect(&m_biblio, &BiblioDocument::referenceRemoved, this, &ChercherBiblio::referenceChanged);
    connect(&m_biblio, &BiblioDocument::reset, this, [this] {
        m_isStale = true;
        refillThemes();
        const auto shown = m_shown;
        showResults(sortResults(m_biblio, m_ui.ListeReference->records()));
        if (shown && m_biblio.contains(*shown)) {
            m_ui.ListeReference->select(shown);
            showReference(shown);
        }
    });
}

void ChercherBiblio::remember(size_t criterion, bool checked)
{
    Options options = m_session.options();
    options.rechercheBiblio[criterion] = checked;
    m_session.setOptions(options);
}

// --- The lists to choose from

bool ChercherBiblio::event(QEvent *event)
{
    // The user comes back from the bibliography's window.
    if (event->type() == QEvent::WindowActivate && m_isStale)
        refillAnneesIsbn();
    return QDialog::event(event);
}

std::optional<QString> ChercherBiblio::chosenTheme() const
{
    return m_ui.LesThemes->currentIndex() == m_tous ? std::nullopt
                                                    : std::optional(m_ui.LesThemes->currentText());
}

void ChercherBiblio::refillThemes()
{
    const QString tous = "Tous...";
    QStringList themes = m_biblio.themes();
    const auto place = std::upper_bound(themes.begin(), themes.end(), tous, frenchLess);
    m_tous = int(place - themes.begin());
    themes.insert(place, tous);
    refillChoices(*m_ui.LesThemes, themes);
}

void ChercherBiblio::refillAnneesIsbn()
{
    const BusyScope busy;
    const YearsAndIsbns values
        = RemplitListesAnneeISBN(m_biblio, m_ui.CheckTheme->isChecked() ? chosenTheme() : std::nullopt);
    const auto refill = [](QComboBox *box, QCheckBox *check, const QStringList &entries) {
        refillChoices(*box, entries);
        check->setEnabled(!entries.isEmpty());
        if (entries.isEmpty())
            check->setChecked(false);
    };
    refill(m_ui.LesAnnees, m_ui.CheckAnnee, values.annees);
    refill(m_ui.LesISBN, m_ui.CheckISBN, values.isbn);
    m_isStale = false;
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

void ChercherBiblio::search()
{
    if (m_isStale)
        refillAnneesIsbn();
    for (const auto &[check, field] : m_criteria) {
        auto *typed = qobject_cast<QLineEdit *>(field);
        if (!typed)
            continue;
        typed->setText(trimBlanks(typed->text()));
        if (typed->text().isEmpty())
            check->setChecked(false);
    }

    const BiblioCriteria criteria = this->criteria();
    if (criteria.isThemeOnly()
        && !confirmed("Votre requête revient à lister l'ensemble des références du thème sélectionné ! "
                      "Souhaitez-vous continuer ?"))
        return;
    {
        const BusyScope busy(criteria.isThemeOnly() ? "Affichage des références en cours, patientez s.v.p..."
                                                    : "Recherche en cours, patientez s.v.p...");
        showResults(findReferences(m_biblio, criteria));
    }
    m_ui.PanelAide->setText("Recherche terminée.");
    if (m_ui.ListeReference->count() == 0)
        InfoMessage("Aucune référence bibliographique, de la base en cours, ne correspond aux critères de "
                    "recherche donnés.");
}

void ChercherBiblio::showResults(std::vector<RecordId> results)
{
    m_ui.ListeReference->setRecords(std::move(results));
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
    if (id)
        m_onChosen(*id);
}

void ChercherBiblio::showReference(std::optional<RecordId> id)
{
    m_shown = id;
    m_ui.TextReference->setPlainText(id ? AfficheReferenceDansTexte(m_biblio.reference(*id)) : QString());
    m_ui.Imprimer->setEnabled(id.has_value());
}

void ChercherBiblio::referenceChanged(RecordId id)
{
    m_isStale = true;
    const bool exists = m_biblio.contains(id);
    if (exists) {
        m_ui.ListeReference->refresh(id);
    } else {
        m_ui.ListeReference->remove(id);
        countResults();
    }
    if (id == m_shown)
        showReference(exists ? m_shown : std::nullopt);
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
        printText(sWrapText(shown, 75) + '\n', windowTitle(), this);
        return;
    }
    printPassages(
        [references = chosenReferences(m_biblio, m_ui.ListeReference->records())] {
            return Impression{ { printedReferences(references) } };
        },
        windowTitle(), this);
}

void ChercherBiblio::exportResults()
{
    exportBiblioResults(m_session, m_ui.ListeReference->records());
}

} // namespace

void showBiblioSearch(Session &session, QWidget &owner, std::function<void(RecordId)> onChosen)
{
    if (session.biblio()->isEmpty())
        return InfoMessage("Recherche impossible aucune référence dans la base");
    const BusyScope busy("Affichage de la fenêtre de recherche...");
    auto *window = owner.window()->findChild<QDialog *>("ChercherBiblio");
    showModeless(window ? window : new ChercherBiblio(session, owner, std::move(onChosen)));
}

} // namespace velmo
