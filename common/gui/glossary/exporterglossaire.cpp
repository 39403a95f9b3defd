#include "common/gui/glossary/exporterglossaire.h"

#include "common/core/host.h"
#include "common/core/markup/html.h"
#include "common/documents/glossary/glossaireexport.h"
#include "common/gui/application/guihost.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/pictures.h"
#include "common/gui/windows/htmloptions.h"
#include "ui_exporterglossaire.h"

#include <QDialog>

namespace
{

class ExporterGlossaire : public QDialog
{
public:
    ExporterGlossaire(const GlossaireSource &glossaire, const ExportContext &context,
        GlossaireExportStyle style, const TermeChoiceNames &names);

private:
    GlossaireExportOptions options() const;
    void exportAs(const GlossaireExportOptions &options);

    const ExportContext &m_context;
    GlossaireExportStyle m_style;
    Ui::ExporterGlossaire m_ui;
    std::optional<FormatChoice> m_format;
    std::optional<TermeChoice> m_termes;
};

ExporterGlossaire::ExporterGlossaire(const GlossaireSource &glossaire, const ExportContext &context,
    GlossaireExportStyle style, const TermeChoiceNames &names)
    : QDialog(dialogParent())
    , m_context(context)
    , m_style(style)
{
    m_ui.setupUi(this);
    setPicture(m_ui.Image3, "glossary");
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "Exportation Glossaire");
    m_format.emplace(*this, context);
    connect(m_ui.ListeSujet, &QComboBox::currentTextChanged, this, [this](const QString &sujet) {
        m_ui.ListDesTermes->setStatusTip("Liste des termes du sujet : " + sujet);
    });
    m_termes.emplace(*m_ui.ListeSujet, *m_ui.ListDesTermes, *m_ui.OptionTout, glossaire, names);

    m_ui.ZoneListe->setEnabled(false);
    connect(m_ui.UnSujet, &QRadioButton::toggled, m_ui.ZoneListe, &QWidget::setEnabled);
    connect(m_ui.UnSujet, &QRadioButton::toggled, m_ui.OptionListeSujet, &QWidget::setDisabled);
    connect(m_ui.Exporter, &QPushButton::clicked, this, [this] { exportAs(options()); });
}

GlossaireExportOptions ExporterGlossaire::options() const
{
    return {
        .format = m_format->format(),
        .typeRtf = m_format->typeRtf(),
        .oneSujet = m_ui.UnSujet->isChecked(),
        .withSummary = m_ui.OptionListeSujet->isChecked(),
        .withTitles = m_ui.OptionIntituleSujet->isChecked(),
        .style = m_style,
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

QString failureTextOf(const GlossaireExportOptions &options)
{
    return options.format == FormatExport::Rtf
        ? "Erreur de récupération des données, exportation impossible"
        : "Erreur d'écriture ou de récupération de données, exportation impossible.";
}

void ExporterGlossaire::exportAs(const GlossaireExportOptions &options)
{
    const auto sujets = m_termes->read(options.oneSujet, options.format == FormatExport::Texte);
    if (!sujets)
        return ErrorReport(failureTextOf(options), sujets.reason());
    if (const QString refusal = glossaireExportRefusal(*sujets, options); !refusal.isEmpty())
        return InfoMessage(refusal);

    const QString extension = exportExtension(options.format);
    exportFile(m_context,
        { .format = options.format,
            .typeRtf = options.typeRtf,
            .title = titleOf(options),
            .proposed = options.oneSujet ? exportNameOfSubject(m_termes->sujet(), extension)
                                         : m_context.name + extension,
            .busyText = busyTextOf(options),
            .failureText = failureTextOf(options),
            .content = [&, html = currentHtmlOptions()](
                           const QString &path) { return exportGlossaire(*sujets, options, html, path); } },
        this);
}

} // namespace

void showGlossaireExport(const GlossaireSource &glossaire, const ExportContext &context,
    GlossaireExportStyle style, const TermeChoiceNames &names)
{
    ExporterGlossaire(glossaire, context, style, names).exec();
}
