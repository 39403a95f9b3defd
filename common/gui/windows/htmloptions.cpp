#include "common/gui/windows/htmloptions.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/settings.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/windows/colourpicker.h"
#include "ui_htmloptions.h"

#include <QDialog>
#include <QHash>

namespace
{

// As the window was left, by settings file. That file knows neither the text of a cleared box nor a checked
// box without a text.
QHash<QString, HtmlOptions> editedOptions;

class OptionsWindow : public QDialog
{
public:
    OptionsWindow(const HtmlOptions &options, HtmlGroups groups, QWidget *parent);

    HtmlOptions options() const;

private:
    void refresh();
    void showGroups(HtmlGroups groups);
    void connectChoosers();

    Ui::Lib_OptionsHTML m_ui;
};

void fill(QCheckBox *box, QLineEdit *field, const HtmlOptions::Choice &choice)
{
    box->setChecked(choice.checked);
    field->setText(choice.text);
}

HtmlOptions::Choice choiceIn(const QCheckBox *box, const QLineEdit *field)
{
    return { box->isChecked(), field->text() };
}

OptionsWindow::OptionsWindow(const HtmlOptions &options, HtmlGroups groups, QWidget *parent)
    : QDialog(parent)
{
    m_ui.setupUi(this);
    m_ui.CheckEntete->setChecked(options.entete);
    m_ui.CheckFin->setChecked(options.fin);
    m_ui.CheckFrame->setChecked(options.frame);
    m_ui.CheckCR->setChecked(options.cr);
    (options.car == 0 ? m_ui.OptionTag_0 : m_ui.OptionTag_1)->setChecked(true);
    fill(m_ui.CheckTitre, m_ui.TextTitre, options.titre);
    fill(m_ui.CheckFond, m_ui.CouleurRGB, options.couleur);
    fill(m_ui.CheckBack, m_ui.ImageBack, options.back);
    fill(m_ui.CheckImage, m_ui.ImageDebut, options.image);
    fill(m_ui.CheckSuffixe, m_ui.TextSuffixe, options.prefixe);
    fill(m_ui.CheckRef, m_ui.RefHTML, options.ref);
    showGroups(groups);
    refresh();
    for (const QCheckBox *box : findChildren<QCheckBox *>())
        connect(box, &QCheckBox::toggled, this, &OptionsWindow::refresh);
    connectChoosers();
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "Options HTML");
}

HtmlOptions OptionsWindow::options() const
{
    HtmlOptions options;
    options.entete = m_ui.CheckEntete->isChecked();
    options.fin = m_ui.CheckFin->isChecked();
    options.frame = m_ui.CheckFrame->isChecked();
    options.cr = m_ui.CheckCR->isChecked();
    options.car = m_ui.OptionTag_0->isChecked() ? 0 : 1;
    options.titre = choiceIn(m_ui.CheckTitre, m_ui.TextTitre);
    options.couleur = choiceIn(m_ui.CheckFond, m_ui.CouleurRGB);
    options.back = choiceIn(m_ui.CheckBack, m_ui.ImageBack);
    options.image = choiceIn(m_ui.CheckImage, m_ui.ImageDebut);
    options.prefixe = choiceIn(m_ui.CheckSuffixe, m_ui.TextSuffixe);
    options.ref = choiceIn(m_ui.CheckRef, m_ui.RefHTML);
    return options;
}

// What a box governs can be used while it is checked; the buttons "..." show only then.
void OptionsWindow::refresh()
{
    const auto govern
        = [](const QCheckBox *box, std::initializer_list<QWidget *> widgets, QWidget *chooser = nullptr) {
              for (QWidget *widget : widgets)
                  widget->setEnabled(box->isChecked());
              if (chooser)
                  chooser->setVisible(box->isChecked() && !box->isHidden());
          };
    govern(m_ui.CheckCR, { m_ui.OptionTag_0, m_ui.OptionTag_1 });
    govern(m_ui.CheckTitre, { m_ui.TextTitre });
    govern(m_ui.CheckFond, { m_ui.CouleurRGB, m_ui.LaCouleur });
    govern(m_ui.CheckBack, { m_ui.LabelNom_0, m_ui.ImageBack }, m_ui.Limage);
    govern(m_ui.CheckImage, { m_ui.ImageDebut }, m_ui.LeFichier);
    govern(m_ui.CheckSuffixe, { m_ui.TextSuffixe });
    govern(m_ui.CheckSuffixe->isHidden() ? m_ui.CheckImage : m_ui.CheckSuffixe, { m_ui.LabelNom_1 });
    govern(m_ui.CheckRef, { m_ui.LabelFichier, m_ui.RefHTML }, m_ui.FichierHTML);
}

void OptionsWindow::showGroups(HtmlGroups groups)
{
    const auto showGroup = [](bool shown, std::initializer_list<QWidget *> widgets) {
        for (QWidget *widget : widgets)
            widget->setVisible(shown);
    };
    const bool prefix = groups.testFlag(HtmlGroup::ImagePrefix);
    const bool image = groups.testFlag(HtmlGroup::StartImage) && !prefix;
    const bool references = groups.testFlag(HtmlGroup::References);
    showGroup(groups.testFlag(HtmlGroup::Frames), { m_ui.CheckFrame });
    showGroup(groups.testFlag(HtmlGroup::LineBreaks), { m_ui.CheckCR, m_ui.OptionTag_0, m_ui.OptionTag_1 });
    showGroup(image, { m_ui.CheckImage, m_ui.ImageDebut });
    showGroup(prefix, { m_ui.CheckSuffixe, m_ui.TextSuffixe });
    showGroup(image || prefix, { m_ui.LabelNom_1 });
    showGroup(references, { m_ui.CheckRef, m_ui.LabelFichier, m_ui.RefHTML });
    showGroup(image || prefix || references, { m_ui.Line1_0 });
    m_ui.LabelNom_1->setBuddy(prefix ? m_ui.TextSuffixe : m_ui.ImageDebut);

    // The fields keep their width when a button beside them comes and goes.
    const auto keepRoom = [](QWidget *button) {
        QSizePolicy policy = button->sizePolicy();
        policy.setRetainSizeWhenHidden(true);
        button->setSizePolicy(policy);
    };
    keepRoom(m_ui.Limage);
    if (image)
        keepRoom(m_ui.LeFichier);
    if (references)
        keepRoom(m_ui.FichierHTML);
}

void OptionsWindow::connectChoosers()
{
    const auto chooseImage = [](QLineEdit *field) {
        const QString path = sGetDialogOpenFile(field->text(), "Sélection d'une image GIF.",
            "Compuserve GIF (*.gif)|*.gif|" + allFilesFilter, ".GIF");
        if (!path.isEmpty())
            field->setText(path);
    };
    connect(m_ui.Limage, &QToolButton::clicked, this, [=, this] { chooseImage(m_ui.ImageBack); });
    connect(m_ui.LeFichier, &QToolButton::clicked, this, [=, this] { chooseImage(m_ui.ImageDebut); });
    connect(m_ui.FichierHTML, &QToolButton::clicked, this, [this] {
        const QString path = sGetDialogSaveFile(m_ui.RefHTML->text(), "Sélection d'un nom de fichier HTML.",
            "Fichiers HTML (*.htm)|*.htm|" + allFilesFilter, ".htm");
        if (!path.isEmpty())
            m_ui.RefHTML->setText(path);
    });
    connect(m_ui.LaCouleur, &QPushButton::clicked, this, [this] {
        if (const auto colour = sGetDialogRGBbyString(m_ui.CouleurRGB->text(), this))
            m_ui.CouleurRGB->setText('#' + *colour);
    });
}

} // namespace

HtmlOptions currentHtmlOptions()
{
    const IniFile &settings = Host::current().settings();
    return editedOptions.value(settings.path(), HtmlOptions::load(settings));
}

void editHtmlOptions(QWidget *parent, HtmlGroups groups)
{
    IniFile &settings = Host::current().settings();
    OptionsWindow window(currentHtmlOptions(), groups, parent);
    window.exec();
    editedOptions[settings.path()] = window.options();
    window.options().store(settings);
    if (const Outcome saved = settings.save(); !saved)
        MsgErreurFichier(settings.path(), FileTrouble::NotWritten, saved.reason());
}
