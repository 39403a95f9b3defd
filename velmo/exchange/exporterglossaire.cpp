#include "velmo/exchange/exporterglossaire.h"

#include "common/core/host.h"
#include "common/core/markup/html.h"
#include "common/documents/glossaire/glossaireexport.h"
#include "common/gui/guihost.h"
#include "common/gui/helpline.h"
#include "common/gui/helpwindow.h"
#include "common/gui/widgets/groupchoice.h"
#include "ui_exporterglossaire.h"
#include "velmo/exchange/exportfile.h"

#include <QDialog>

namespace velmo
{

namespace
{

class ExporterGlossaire : public QDialog
{
public:
    explicit ExporterGlossaire(Session &session);

private:
    void keepChoices() const;
    GlossaireExportOptions options() const;
    void exportAs(const GlossaireExportOptions &options);

    Session &m_session;
    const GlossaireDocument &m_glossaire;
    Ui::ExporterGlossaire m_ui;
    std::optional<FormatChoice> m_format;
    std::optional<GroupChoice> m_unSujet;
};

ExporterGlossaire::ExporterGlossaire(Session &session)
    : QDialog(dialogParent())
    , m_session(session)
    , m_glossaire(*session.glossaire())
{
    m_ui.setupUi(this);
    m_ui.PanelAide->setVisible(session.options().afficherAide);
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "Exportation Glossaire");
    m_format.emplace(*this);
    m_format->select(session.options());
    connect(m_ui.ListeSujet, &QComboBox::currentTextChanged, this, [this](const QString &sujet) {
        m_ui.ListDesTermes->setStatusTip("Liste des termes du sujet : " + sujet);
    });
    m_unSujet.emplace(termeChoice(*m_ui.ListeSujet, *m_ui.ListDesTermes, *m_ui.OptionTout, m_glossaire));

    m_ui.ZoneListe->setEnabled(false);
    connect(m_ui.UnSujet, &QRadioButton::toggled, m_ui.ZoneListe, &QWidget::setEnabled);
    connect(m_ui.UnSujet, &QRadioButton::toggled, m_ui.OptionListeSujet, &QWidget::setDisabled);
    connect(m_ui.Exporter, &QPushButton::clicked, this, [this] { exportAs(options()); });
    connect(this, &QDialog::finished, this, [this] { keepChoices(); });
}

void ExporterGlossaire::keepChoices() const
{
    Options options = m_session.options();
    m_format->store(options);
    m_session.setOptions(options);
}

GlossaireExportOptions ExporterGlossaire::options() const
{
    return {
        .format = m_format->format(),
        .typeRtf = m_format->typeRtf(),
        .oneSujet = m_ui.UnSujet->isChecked(),
        .withSummary = m_ui.OptionListeSujet->isChecked(),
        .withTitles = m_ui.OptionIntituleSujet->isChecked(),
    };
}

QString titleOf(const GlossaireExportOptions &options)
{
    if (options.format == FormatExport::Rtf)
        return options.oneSujet ? "Exporter un sujet du Glossaire" : "Exporter un Glossaire";
    if (options.oneSujet)
        return "Exportation d'un sujet du Glossaire.";
    return options.format == FormatExport::Html ? "Exportation du Glossaire." : "Exporter un Glossaire.";
}

QString busyTextOf(const GlossaireExportOptions &options)
{
    if (options.format == FormatExport::Texte)
        return "Exportation d'un Glossaire en cours...";
    if (options.format == FormatExport::Html)
        return "Exportation du Glossaire, patientez s.v.p...";
    switch (options.typeRtf) {
    case TypeRtf::ForeHelp:
        return "Exportation d'un Glossaire au format RTF pour ForeHelp 1.x, en cours...";
    case TypeRtf::AideEdit:
        return "Exportation d'un Glossaire au format projet AideEdit 4.x, en cours...";
    case TypeRtf::Word:
        break;
    }
    return "Exportation d'un Glossaire au format RTF Word, en cours...";
}

void ExporterGlossaire::exportAs(const GlossaireExportOptions &options)
{
    const std::vector<ChosenSujet> sujets = options.oneSujet
        ? std::vector<ChosenSujet>{ { m_unSujet->group(), chosenTermes(m_glossaire, m_unSujet->chosen()) } }
        : allSujets(m_glossaire, options.format == FormatExport::Texte);
    if (const QString refusal = glossaireExportRefusal(sujets, options); !refusal.isEmpty())
        return InfoMessage(refusal);

    const QString extension = exportExtension(options.format);
    exportFile(m_session, Kind::Glossaire,
        { .format = options.format,
            .typeRtf = options.typeRtf,
            .title = titleOf(options),
            .proposed = options.oneSujet ? exportNameOfSubject(m_unSujet->group(), extension)
                                         : exportName(m_glossaire.path(), extension),
            .busyText = busyTextOf(options),
            .content = [&, html = HtmlOptions::load(m_session.settings())](
                           const QString &path) { return exportGlossaire(sujets, options, html, path); } },
        this);
}

} // namespace

void showGlossaireExport(Session &session)
{
    ExporterGlossaire(session).exec();
}

} // namespace velmo
