#include "common/gui/bibliography/exporterbibform.h"

#include "common/core/host.h"
#include "common/core/markup/html.h"
#include "common/gui/application/guihost.h"
#include "common/gui/bibliography/importerbiblio.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/choices.h"
#include "common/gui/widgets/groupchoice.h"
#include "common/gui/widgets/palelist.h"
#include "common/gui/widgets/pictures.h"
#include "common/gui/windows/htmloptions.h"
#include "ui_exporterbibform.h"

#include <QDialog>
#include <numeric>
#include <optional>

namespace
{

using Scope = BiblioExportOptions::Scope;

class ExporterBibForm : public QDialog
{
public:
    // With `results` the user chooses no references.
    ExporterBibForm(const BiblioSource &source, const BiblioExportContext &context,
        const std::vector<RecordId> *results = nullptr);

    void run();

private:
    void setUpThemes();
    void setUpModeles();
    void setUpButtons();
    std::vector<RecordId> listTheme(const QString &theme);
    void refillModeles();
    void refresh();

    BiblioExportOptions options() const;
    Result<std::vector<ThemeSelection>> read(Scope scope) const;
    QString failureText(const BiblioExportOptions &options) const;
    void exportAs(const BiblioExportOptions &options);
    void exportSeparatedResults();

    const BiblioSource &m_source;
    const BiblioExportContext &m_context;
    const std::vector<RecordId> *m_results;
    Ui::ExporterBibForm m_ui;
    std::optional<FormatChoice> m_format;
    std::optional<GroupChoice> m_oneTheme; // none for results
    ListedReferences m_listed; // the list's records are indexes into this
};

ExporterBibForm::ExporterBibForm(
    const BiblioSource &source, const BiblioExportContext &context, const std::vector<RecordId> *results)
    : QDialog(dialogParent())
    , m_source(source)
    , m_context(context)
    , m_results(results)
{
    m_ui.setupUi(this);
    applyWording(*this, context.wording);
    setPicture(m_ui.Image1, "bibliography");
    for (QWidget *list :
        std::initializer_list<QWidget *>{ m_ui.ListeTheme, m_ui.ListDesReferences, m_ui.ListeModele })
        makePale(*list);
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "Exportation Bibliographie");
    m_format.emplace(*this, context.files);
    if (!results)
        setUpThemes();
    setUpModeles();
    setUpButtons();
    refresh();
}

void ExporterBibForm::setUpThemes()
{
    connect(m_ui.ListeTheme, &QComboBox::currentTextChanged, this, [this](const QString &theme) {
        m_ui.ListDesReferences->setStatusTip("Liste des références du thème : " + theme);
    });
    m_ui.ListDesReferences->setOrder(
        [this](RecordId index) { return m_listed[size_t(index)].text; }, std::less<RecordId>());
    const Result<QStringList> themes = m_source.themes();
    if (!themes)
        ErrorReport(themes.reason());
    m_oneTheme.emplace(*m_ui.ListeTheme, *m_ui.ListDesReferences, *m_ui.OptionTout,
        themes ? *themes : QStringList(), [this](const QString &theme) { return listTheme(theme); });
}

std::vector<RecordId> ExporterBibForm::listTheme(const QString &theme)
{
    m_ui.ListDesReferences->setRecords({}); // it paints while the theme is being read
    auto listed = whileWaiting({}, [&] { return m_source.listedReferences(theme); });
    m_listed = listed ? std::move(*listed) : ListedReferences();
    if (!listed)
        ErrorReport(listed.reason());
    std::vector<RecordId> indexes(m_listed.size());
    std::iota(indexes.begin(), indexes.end(), 0);
    return indexes;
}

void ExporterBibForm::setUpModeles()
{
    refillModeles();
    if (m_context.lastModele > 0 && m_context.lastModele < m_ui.ListeModele->count())
        m_ui.ListeModele->setCurrentIndex(m_context.lastModele);
    connect(m_ui.ListeModele, &QComboBox::activated, this, [this] { m_ui.OptionUnModele->setChecked(true); });
    connect(m_ui.Modele, &QPushButton::clicked, this, [this] {
        const auto editor = m_context.newModeleEditor();
        connect(editor.get(), &ModeleBiblio::modelesChanged, this, &ExporterBibForm::refillModeles);
        if (const QString chosen = m_ui.ListeModele->currentText(); chosen != modeleNonDefini)
            editor->showModele(chosen);
        editor->exec();
    });
    if (m_context.keepModele)
        connect(this, &QDialog::finished, this,
            [this] { m_context.keepModele(m_ui.ListeModele->currentIndex()); });
}

void ExporterBibForm::refillModeles()
{
    const Result<ModelesReference> modeles = m_context.modeles();
    if (!modeles)
        return ErrorReport(modeles.reason());
    QStringList names = modeles->names();
    if (m_context.offersNoModele)
        names += modeleNonDefini;
    refillChoices(*m_ui.ListeModele, names);
}

void ExporterBibForm::setUpButtons()
{
    if (m_results) {
        m_ui.Exporter->hide();
        m_ui.Valider->show();
        m_ui.Valider->setDefault(true);
        m_ui.Annuler->setText("Annuler");
    }
    connect(m_ui.Valider, &QPushButton::clicked, this, &QDialog::accept);
    connect(m_ui.Exporter, &QPushButton::clicked, this, &ExporterBibForm::run);

    QSizePolicy keepsItsPlace = m_ui.OptionTrie->sizePolicy();
    keepsItsPlace.setRetainSizeWhenHidden(true);
    m_ui.OptionTrie->setSizePolicy(keepsItsPlace);
    for (QAbstractButton *button : std::initializer_list<QAbstractButton *>{
             m_ui.OptionSPV, m_ui.UneRef, m_ui.OptionIntituleTheme, m_ui.OptionTrie, m_ui.OptionModele })
        connect(button, &QAbstractButton::toggled, this, &ExporterBibForm::refresh);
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

BiblioExportOptions ExporterBibForm::options() const
{
    return {
        .format = m_format->format(),
        .typeRtf = m_format->typeRtf(),
        .scope = m_results             ? Scope::Results
            : m_ui.UneRef->isChecked() ? Scope::OneTheme
                                       : Scope::AllThemes,
        .withSummary = m_ui.OptionListeTheme->isChecked(),
        .withTitles = m_ui.OptionIntituleTheme->isChecked(),
        .sorted = m_ui.OptionTrie->isChecked(),
        .presentation = { .description = m_ui.OptionDescription->isChecked(),
            .modeles = m_ui.OptionModele->isChecked(),
            .singleModele = m_ui.OptionUnModele->isChecked() ? m_ui.ListeModele->currentText() : QString() },
        .style = m_context.style,
    };
}

Result<std::vector<ThemeSelection>> ExporterBibForm::read(Scope scope) const
{
    if (scope == Scope::AllThemes)
        return whileWaiting(biblioExportText, [this] { return m_source.everything(); });

    std::vector<RecordId> ids = m_results ? *m_results : m_oneTheme->chosen();
    if (!m_results)
        for (RecordId &id : ids)
            id = m_listed[size_t(id)].id;
    auto references = whileWaiting(biblioExportText, [&] { return m_source.references(ids); });
    if (!references)
        return Result<std::vector<ThemeSelection>>::failed(references.reason());
    std::vector<ThemeSelection> themes;
    themes.push_back({ m_results ? QString() : m_oneTheme->group(), std::move(*references) });
    return themes;
}

void ExporterBibForm::run()
{
    if (!m_ui.OptionSPV->isChecked())
        exportAs(options());
    else if (m_results)
        exportSeparatedResults();
    else
        showSeparatedExport(m_source, m_context);
}

QString ExporterBibForm::failureText(const BiblioExportOptions &options) const
{
    if (m_results && !m_context.resultsFailureText.isEmpty())
        return m_context.resultsFailureText;
    return options.format == FormatExport::Rtf ? ExportOrder().failureText : biblioExportFailure;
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
    ExportOrder order{ .format = options.format,
        .typeRtf = options.typeRtf,
        .title = titleOf(options),
        .helpLine = biblioExportText,
        .failureText = failureText(options) };
    auto themes = read(options.scope);
    if (!themes)
        return ErrorReport(order.failureText, themes.reason());
    for (const QString &refusal : { biblioExportRefusal(*themes, options), m_source.refusal() })
        if (!refusal.isEmpty())
            return InfoMessage(refusal);
    const auto modeles = m_context.modeles();
    if (!modeles)
        return ErrorReport(order.failureText, modeles.reason());

    const QString extension = exportExtension(options.format);
    order.proposed = options.scope == Scope::OneTheme ? exportNameOfSubject(m_oneTheme->group(), extension)
                                                      : m_context.files.name + extension;
    if (options.format == FormatExport::Html)
        order.busyText = "Exportation d'une Bibliographie au format HTML, en cours...";
    else if (options.format == FormatExport::Rtf && options.typeRtf == TypeRtf::Word)
        order.busyText = "Exportation d'une Bibliographie au format RTF Word, en cours...";
    else if (options.format == FormatExport::Rtf && !m_results && !m_context.helpFailureText.isEmpty())
        order.failureText = m_context.helpFailureText;
    order.content = [&, html = currentHtmlOptions()](const QString &path) {
        const auto taken = std::move(*themes); // freeing many takes long, so the worker does that too
        return exportBiblio(taken, options, *modeles, html, path);
    };
    exportFile(m_context.files, order, m_results ? nullptr : this);
}

// Search results go out with the fields that other programs expect, without another question.
void ExporterBibForm::exportSeparatedResults()
{
    const QString failure = failureText({ .format = FormatExport::Texte });
    const auto themes = read(Scope::Results);
    if (!themes)
        return ErrorReport(failure, themes.reason());
    exportFile(m_context.files,
        { .title = "Exportation de références bibliographiques",
            .proposed = m_context.files.name + ".txt",
            .busyText = biblioExportText,
            .failureText = failure,
            .content
            = [&, fields = tickedFields(m_context.columns, &SeparatedColumn::exported)](const QString &path) {
                  return ExportFiles{ { path,
                      ExporteReferencesSeparees(
                          themes->front().references, fields, ";", m_context.style.references) } };
              } });
}

} // namespace

void showBiblioExport(const BiblioSource &source, const BiblioExportContext &context)
{
    ExporterBibForm(source, context).exec();
}

void exportBiblioResults(
    const BiblioSource &source, const BiblioExportContext &context, const std::vector<RecordId> &results)
{
    ExporterBibForm window(source, context, &results);
    if (window.exec() == QDialog::Accepted)
        window.run();
}
