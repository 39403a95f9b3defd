#include "tarnel/shell/dialogs/preferencesform.h"

#include "common/core/desktop/volumes.h"
#include "common/core/text.h"
#include "common/gui/application/guihost.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/stylesample.h"
#include "common/gui/windows/htmloptions.h"
#include "common/gui/windows/styleform.h"
#include "tarnel/core/session.h"
#include "ui_preferencesform.h"

#include <QDialog>
#include <QKeyEvent>

namespace tarnel
{

namespace
{

using Controls = Ui::PreferencesForm;

constexpr std::pair<QCheckBox * Controls::*, bool Options::*> switches[] = {
    { &Controls::CheckPosition, &Options::restorePlace },
    { &Controls::CheckOuverture, &Options::openLastBase },
    { &Controls::CheckDomaine, &Options::restoreDomain },
    { &Controls::CheckFindMemo, &Options::foundTextInViewer },
    { &Controls::CheckVideo, &Options::internalPlayer },
    { &Controls::CheckStyleRef, &Options::styleReferences },
    { &Controls::CheckCrochet, &Options::styleBrackets },
};
constexpr std::pair<QLineEdit * Controls::*, QString Options::*> paths[] = {
    { &Controls::TextDirDefault, &Options::basesFolder },
    { &Controls::BaseDeReference, &Options::referenceBase },
};

// A cancelled chooser leaves the field as it is.
void takeChoice(QLineEdit *field, const QString &path)
{
    if (!path.isEmpty())
        field->setText(path);
    field->setFocus();
}

class PreferencesForm : public QDialog
{
public:
    explicit PreferencesForm(const Options &options);

    Options options() const;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void connectButtons();
    void enableDependents();
    void setReferenceStyle(const TextStyle &style);
    void addMediaFolder(const QString &typed);

    Controls m_ui;
    Options m_options;
};

PreferencesForm::PreferencesForm(const Options &options)
    : QDialog(dialogParent())
    , m_options(options)
{
    m_ui.setupUi(this);
    showHelpLines(this, m_ui.Msg);
    setHelpTopic(this, "Préférences");
    for (const auto &[box, member] : switches) {
        (m_ui.*box)->setChecked(options.*member);
        connect(m_ui.*box, &QCheckBox::toggled, this, &PreferencesForm::enableDependents);
    }
    for (const auto &[field, member] : paths)
        (m_ui.*field)->setText(options.*member);
    m_ui.ListeLecteur->addItems(options.mediaFolders);
    if (options.mediaFolders.isEmpty())
        addMediaFolder(sGetCDRomDrive());
    setReferenceStyle(options.referenceStyle);
    enableDependents();

    connectButtons();
    m_ui.TextLecteur->installEventFilter(this);
    m_ui.ListeLecteur->installEventFilter(this);
}

Options PreferencesForm::options() const
{
    Options options = m_options;
    for (const auto &[box, member] : switches)
        options.*member = (m_ui.*box)->isChecked();
    for (const auto &[field, member] : paths)
        options.*member = trimBlanks((m_ui.*field)->text());
    options.mediaFolders.clear();
    for (int row = 0; row < m_ui.ListeLecteur->count(); ++row)
        options.mediaFolders << m_ui.ListeLecteur->item(row)->text();
    return options;
}

void PreferencesForm::connectButtons()
{
    const auto onClick = [this](QAbstractButton *button, auto run) {
        connect(button, &QAbstractButton::clicked, this, run);
    };
    const auto choosesFolder = [&](QAbstractButton *button, QLineEdit *field, const QString &prompt) {
        onClick(button, [=] { takeChoice(field, sGetDialogDirectory(prompt, field->text())); });
    };
    choosesFolder(m_ui.SourceCD_0, m_ui.TextDirDefault,
        "Sélectionnez un répertoire par défaut pour l'ouverture des bases Tarnel");
    choosesFolder(m_ui.SourceCD_1, m_ui.TextLecteur,
        "Sélectionnez un répertoire ou une lecteur de recherche par défaut des Vidéos ou Images");
    onClick(m_ui.SourceBaseRef, [this] {
        takeChoice(m_ui.BaseDeReference,
            sGetDialogOpenFile("Tarnel.mdl", "Indiquez le modèle de référence de la base Velmo",
                "Modèle de référence (*.mdl)|*.mdl", ".mdl"));
    });
    onClick(m_ui.CommandStyle, [this] {
        if (const std::optional<TextStyle> style = bEditStyle(m_options.referenceStyle))
            setReferenceStyle(*style);
    });
    onClick(m_ui.StyleParDefaut, [this] { setReferenceStyle(defaultReferenceStyle()); });
    onClick(m_ui.OptHTML, [this] { editHtmlOptions(this, HtmlGroup::Frames | HtmlGroup::StartImage); });
}

void PreferencesForm::enableDependents()
{
    m_ui.CheckDomaine->setEnabled(m_ui.CheckOuverture->isChecked());
    const QList<QWidget *> ofStyle{ m_ui.CommandStyle, m_ui.StyleParDefaut, m_ui.CheckCrochet,
        m_ui.RefStyle };
    for (QWidget *control : ofStyle)
        control->setEnabled(m_ui.CheckStyleRef->isChecked());
}

void PreferencesForm::setReferenceStyle(const TextStyle &style)
{
    m_options.referenceStyle = style;
    m_options.referenceStyle.alignement = defaultReferenceStyle().alignement;
    showInStyle(*m_ui.RefStyle, m_options.referenceStyle);
}

void PreferencesForm::addMediaFolder(const QString &typed)
{
    QString folder = trimBlanks(typed);
    if (folder.isEmpty())
        return;
    if (!folder.endsWith('/'))
        folder += '/';
    if (m_ui.ListeLecteur->findItems(folder, Qt::MatchExactly).isEmpty())
        m_ui.ListeLecteur->addItem(folder);
}

bool PreferencesForm::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::KeyPress)
        return QDialog::eventFilter(watched, event);
    const int key = static_cast<QKeyEvent *>(event)->key();
    if (watched == m_ui.TextLecteur && (key == Qt::Key_Return || key == Qt::Key_Enter)) {
        addMediaFolder(m_ui.TextLecteur->text());
        m_ui.TextLecteur->clear();
        return true;
    }
    if (watched == m_ui.ListeLecteur
        && (key == Qt::Key_Delete || key == Qt::Key_Backspace || key == Qt::Key_Clear)) {
        qDeleteAll(m_ui.ListeLecteur->selectedItems());
        m_ui.TextLecteur->setFocus();
        return true;
    }
    return QDialog::eventFilter(watched, event);
}

} // namespace

void AffichePreferences(Session &session)
{
    const BusyScope busy("Affichage de la fenêtre des préférences...");
    PreferencesForm window(session.options());
    {
        const DialogPause pause;
        window.exec();
    }
    session.setOptions(window.options());
}

} // namespace tarnel
