#include "velmo/exchange/exporterbibform.h"

#include "common/core/host.h"
#include "common/core/markup/html.h"
#include "common/documents/biblio/referenceexport.h"
#include "common/gui/guihost.h"
#include "common/gui/helpline.h"
#include "common/gui/helpwindow.h"
#include "common/gui/widgets/choices.h"
#include "common/gui/widgets/groupchoice.h"
#include "ui_exporterbibform.h"
#include "velmo/exchange/exportcontext.h"
#include "velmo/exchange/importerbiblio.h"
#include "velmo/refmodels/modelebiblio.h"

#include <QDialog>
#include <optional>

namespace velmo
{

namespace
{

using Scope = BiblioExportOptions::Scope;

class ExporterBibForm : public QDialog
{
public:
    // With `results` the user chooses no references.
    ExporterBibForm(Session &session, const std::vector<RecordId> *results = nullptr);

    void run();

private:
    void refresh();
    void keepChoices() const;

    BiblioExportOptions options() const;
    std::vector<ThemeSelection> themes(const BiblioExportOptions &options) const;
    void exportAs(const BiblioExportOptions &options);
    void exportSeparated();

    Session &m_session;
    const BiblioDocument &m_biblio;
    const std::vector<RecordId> *m_results;
    Ui::ExporterBibForm m_ui;
    std::optional<FormatChoice> m_format;
    std::optional<GroupChoice> m_oneTheme;
};

ExporterBibForm::ExporterBibForm(Session &session, const std::vector<RecordId> *results)
    : QDialog(dialogParent())
    , m_session(session)
    , m_biblio(*session.biblio())
    , m_results(results)
{
    m_ui.setupUi(this);
    m_ui.PanelAide->setVisible(session.options().afficherAide);
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "Exportation Bibliographie");
    m_format.emplace(*this, exportContext(session, Kind::Biblio));
    const auto describeList = [this](const QString &theme) {
        m_ui.ListDesReferences->setStatusTip("Liste des références du thème : " + theme);
    };
    connect(m_ui.ListeTheme, &QComboBox::currentTextChanged, this, describeList);
    m_oneTheme.emplace(
        referenceChoice(*m_ui.ListeTheme, *m_ui.ListDesReferences, *m_ui.OptionTout, m_biblio));

    m_ui.ListeModele->addItems(session.modeles().names());
    const int stored = session.options().indexExport;
    m_ui.ListeModele->setCurrentIndex(stored > 0 && stored < m_ui.ListeModele->count() ? stored : 0);
    connect(m_ui.ListeModele, &QComboBox::activated, m_ui.OptionUnModele,
        [this] { m_ui.OptionUnModele->setChecked(true); });
    connect(m_ui.Modele, &QPushButton::clicked, this, [this] { EditeModelesBiblio(m_session); });
    connect(&session, &Session::modelesChanged, this,
        [this] { refillChoices(*m_ui.ListeModele, m_session.modeles().names()); });

    if (results) {
        m_ui.Exporter->hide();
        m_ui.Valider->show();
        m_ui.Valider->setDefault(true);
        m_ui.Annuler->setText("Annuler");
        connect(m_ui.Valider, &QPushButton::clicked, this, &QDialog::accept);
    } else {
        connect(m_ui.Exporter, &QPushButton::clicked, this, [this] { run(); });
    }
    connect(this, &QDialog::finished, this, [this] { keepChoices(); });

    QSizePolicy keepsItsPlace = m_ui.OptionTrie->sizePolicy();
    keepsItsPlace.setRetainSizeWhenHidden(true);
    m_ui.OptionTrie->setSizePolicy(keepsItsPlace);
    for (QAbstractButton *button : std::initializer_list<QAbstractButton *>{
             m_ui.OptionSPV, m_ui.UneRef, m_ui.OptionIntituleTheme, m_ui.OptionTrie, m_ui.OptionModele })
        connect(button, &QAbstractButton::toggled, this, [this] { refresh(); });
    refresh();
}

// What counts for the chosen format and extent is enabled.
void ExporterBibForm::refresh()
{
    const bool isSeparated = m_ui.OptionSPV->isChecked();
    const bool isOneTheme = m_ui.UneRef->isChecked();
    m_ui.ZoneOptions->setEnabled(!isSeparated);
    m_ui.ZoneModele->setEnabled(!isSeparated && m_ui.OptionModele->isChecked());
    m_ui.ZoneListe->setEnabled(!isSeparated && !m_results && isOneTheme);

    for (QWidget *choice : std::initializer_list<QWidget *>{
             m_ui.LesRef, m_ui.UneRef, m_ui.OptionIntituleTheme, m_ui.OptionTrie, m_ui.OptionListeTheme })
        choice->setEnabled(!m_results);
    if (m_results)
        return;
    m_ui.OptionTrie->setVisible(!isOneTheme);
    m_ui.OptionTrie->setEnabled(!m_ui.OptionIntituleTheme->isChecked());
    const bool isSorted = m_ui.OptionTrie->isEnabledTo(this) && m_ui.OptionTrie->isChecked();
    m_ui.OptionListeTheme->setEnabled(!isOneTheme && !isSorted);
}

void ExporterBibForm::keepChoices() const
{
    Options options = m_session.options();
    options.indexExport = m_ui.ListeModele->currentIndex();
    m_session.setOptions(options);
}

BiblioExportOptions ExporterBibForm::options() const
{
    return {
        .format = m_format->format(),
        .typeRtf = m_format->typeRtf(),
        .scope = m_results             ? Scope::Results
            : m_ui.UneRef->isChecked() ? Scope::OneTheme
                                       : Scope::AllThemes,
        .listeTheme = m_ui.OptionListeTheme->isChecked(),
        .intituleTheme = m_ui.OptionIntituleTheme->isChecked(),
        .sorted = m_ui.OptionTrie->isChecked(),
        .presentation = { .description = m_ui.OptionDescription->isChecked(),
            .modeles = m_ui.OptionModele->isChecked(),
            .singleModele = m_ui.OptionUnModele->isChecked() ? m_ui.ListeModele->currentText() : QString() },
    };
}

std::vector<ThemeSelection> ExporterBibForm::themes(const BiblioExportOptions &options) const
{
    switch (options.scope) {
    case Scope::AllThemes:
        return allThemes(m_biblio);
    case Scope::OneTheme:
        return { { m_oneTheme->group(), chosenReferences(m_biblio, m_oneTheme->chosen()) } };
    case Scope::Results:
        break;
    }
    return { { {}, chosenReferences(m_biblio, *m_results) } };
}

void ExporterBibForm::run()
{
    if (!m_ui.OptionSPV->isChecked())
        exportAs(options());
    else if (m_results)
        exportSeparated();
    else
        showSeparatedExport(m_session);
}

QString titleOf(const BiblioExportOptions &options)
{
    const bool isOneTheme = options.scope == Scope::OneTheme;
    if (options.scope == Scope::Results && options.format != FormatExport::Html)
        return "Exportation de références bibliographiques";
    if (options.format == FormatExport::Rtf)
        return isOneTheme ? "Exporter un thème de la Bibliographie" : "Exporter une Bibliographie";
    return isOneTheme ? "Exportation d'un thème de la Bibliographie."
                      : "Exportation de références bibliographiques.";
}

void ExporterBibForm::exportAs(const BiblioExportOptions &options)
{
    const std::vector<ThemeSelection> themes = this->themes(options);
    if (const QString refusal = biblioExportRefusal(themes, options); !refusal.isEmpty())
        return InfoMessage(refusal);

    ExportOrder order{ .format = options.format, .typeRtf = options.typeRtf, .title = titleOf(options) };
    const QString extension = exportExtension(options.format);
    order.proposed = options.scope == Scope::OneTheme ? exportNameOfSubject(themes.front().theme, extension)
                                                      : exportName(m_biblio.path(), extension);
    if (options.format == FormatExport::Html)
        order.busyText = "Exportation d'une Bibliographie au format HTML, en cours...";
    else if (options.format == FormatExport::Rtf && options.typeRtf == TypeRtf::Word)
        order.busyText = "Exportation d'une Bibliographie au format RTF Word, en cours...";
    order.content = [&, modeles = m_session.modeles(), html = HtmlOptions::load(m_session.settings())](
                        const QString &path) { return exportBiblio(themes, options, modeles, html, path); };
    exportFile(exportContext(m_session, Kind::Biblio), order, m_results ? nullptr : this);
}

// Search results go out with the fields that other programs expect, without another question.
void ExporterBibForm::exportSeparated()
{
    exportFile(exportContext(m_session, Kind::Biblio),
        { .title = "Exportation de références bibliographiques",
            .proposed = exportName(m_biblio.path(), ".txt"),
            .content = [references = chosenReferences(m_biblio, *m_results)](const QString &path) {
                return ExportFiles{ { path,
                    ExporteReferencesSeparees(references, defaultSeparatedFields(), ";") } };
            } });
}

} // namespace

void showBiblioExport(Session &session)
{
    ExporterBibForm(session).exec();
}

void exportBiblioResults(Session &session, const std::vector<RecordId> &results)
{
    ExporterBibForm window(session, &results);
    if (window.exec() == QDialog::Accepted)
        window.run();
}

} // namespace velmo
