#include "velmo/windows/preference.h"

#include "common/core/settings.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/windows/htmloptions.h"
#include "ui_preference.h"
#include "velmo/refmodels/modeleeditor.h"

#include <QStandardPaths>

namespace velmo
{

namespace
{

int lastPage = 0; // the window opens on the page that was shown last

// Each option with the control that shows it, for reading and for writing.
template <class Ui, class Values, class Visit> void eachOption(Ui &ui, Values &options, Visit visit)
{
    visit(ui.CheckSauvegarde, options.autosave);
    visit(ui.lesMinutes, options.minutes);
    visit(ui.CheckOuverture, options.reopenLastFiles);
    visit(ui.CheckAide, options.helpLines);
    visit(ui.CheckPosition, options.keepMainWindowPlace);
    visit(ui.CheckPosBase, options.keepDocumentPlaces);
    visit(ui.CheckTexteRam, options.textsInMemory);
    visit(ui.CheckFermeture, options.confirmClosing);
    visit(ui.CheckMajMin, options.ignoreCase);
    visit(ui.CheckNbMemo, options.showMemoCount);
    visit(ui.ViewerDefaut, options.imageViewer);
    visit(ui.PlayerSoundDefaut, options.soundPlayer);
    visit(ui.PlayerClipDefaut, options.videoPlayer);
    visit(ui.CheckNombreRef, options.showReferenceCount);
    visit(ui.CheckInitListe, options.fillChoiceLists);
    visit(ui.CheckMajuscule, options.termsInCapitals);
    visit(ui.CheckNombreMot, options.showTermCount);
}

struct Show {
    void operator()(QCheckBox *box, bool value) const { box->setChecked(value); }
    void operator()(QSpinBox *box, int value) const { box->setValue(value); }
    void operator()(QLineEdit *field, const QString &value) const { field->setText(value); }
};

struct Take {
    void operator()(const QCheckBox *box, bool &value) const { value = box->isChecked(); }
    void operator()(const QSpinBox *box, int &value) const { value = box->value(); }
    void operator()(const QLineEdit *field, QString &value) const { value = field->text().trimmed(); }
};

// A path may be longer than the window is wide: it can wrap behind each folder.
QString wrapping(const QString &path)
{
    return QString(path).replace('/', QString("/") + QChar(0x200B));
}

void chooseProgram(QLineEdit *field, const QString &title)
{
    const QString chosen = QStandardPaths::findExecutable(field->text().trimmed());
    const QString path = Host::current().chooseFile(
        { FileQuestion::Open, chosen.isEmpty() ? "/usr/bin" : chosen, title, "Exécutables|*", {} });
    if (!path.isEmpty())
        field->setText(path);
}

} // namespace

Preference::Preference(Session &session, QWidget *parent)
    : QDialog(parent)
    , m_ui(std::make_unique<Ui::Preference>())
    , m_session(session)
{
    m_ui->setupUi(this);
    m_ui->LabelINI_1->setText(
        "Ces options sont sauvées dans le fichier \"" + wrapping(session.settings().path()) + "\".");
    QPalette red = m_ui->LabelMemo->palette();
    red.setColor(QPalette::WindowText, QColor(0x80, 0, 0));
    m_ui->LabelMemo->setPalette(red);
    showHelpLines(this, m_ui->PanelAide);
    setHelpTopic(this, "Préférences");
    connect(m_ui->Aide, &QPushButton::clicked, this, [] { AfficheAide("Préférences"); });

    showOptions();
    showLinks();
    connectPages();
    connectChoosers();
    for (const QCheckBox *box : findChildren<QCheckBox *>())
        if (box != m_ui->FermetureArbre)
            connect(box, &QCheckBox::clicked, this, &Preference::keepOptions);
}

Preference::~Preference() = default;

void Preference::showMemoPage()
{
    m_ui->OptMemo->setChecked(true);
    m_ui->OptMemo->setFocus();
}

void Preference::showOptions()
{
    eachOption(*m_ui, m_session.options(), Show());
    m_ui->lesMinutes->setEnabled(m_ui->CheckSauvegarde->isChecked());
    connect(m_ui->CheckSauvegarde, &QCheckBox::toggled, m_ui->lesMinutes, &QWidget::setEnabled);
}

void Preference::showLinks()
{
    const MemoDocument *memo = m_session.memo();
    const MemoLinks links = memo ? memo->links() : MemoLinks();
    m_ui->LiaisonBiblio->setText(links.bibliographie);
    m_ui->LiaisonGlossaire->setText(links.glossaire);
    m_ui->FermetureArbre->setChecked(links.closeLinkedFiles);
    for (QWidget *control :
        QList<QWidget *>{ m_ui->LiaisonBiblio, m_ui->LiaisonGlossaire, m_ui->FermetureArbre })
        control->setEnabled(memo);
    for (QWidget *button : { m_ui->FichierBiblio, m_ui->FichierGlossaire })
        button->setVisible(memo);
}

void Preference::connectPages()
{
    QToolButton *const buttons[] = { m_ui->OptGeneral, m_ui->OptMemo, m_ui->OptBiblio, m_ui->OptGlossaire };
    for (int page = 0; page < int(std::size(buttons)); ++page)
        connect(buttons[page], &QToolButton::toggled, this, [this, page](bool chosen) {
            if (chosen)
                m_ui->Pages->setCurrentIndex(lastPage = page);
        });
    buttons[lastPage]->setChecked(true);
    buttons[lastPage]->setFocus();
}

void Preference::connectChoosers()
{
    const auto chooseLink = [this](QLineEdit *field, const KindTexts &kind, const QString &title) {
        const QString path = sGetDialogOpenFile(field->text().isEmpty() ? kind.newName : field->text(), title,
            kind.filter + '|' + textOrAllFilesFilter, kind.extension);
        if (path.isEmpty())
            return;
        field->setText(path);
        keepLinks();
        InfoMessage("N'oubliez pas de sauvegarder la base Zozi pour prendre en compte ces options.");
    };
    connect(m_ui->FichierBiblio, &QToolButton::clicked, this, [=, this] {
        chooseLink(m_ui->LiaisonBiblio, textsOf(Kind::Biblio), "Sélection du fichier Bibliographie à lier.");
    });
    connect(m_ui->FichierGlossaire, &QToolButton::clicked, this, [=, this] {
        chooseLink(
            m_ui->LiaisonGlossaire, textsOf(Kind::Glossaire), "Sélection du fichier Glossaire à lier.");
    });
    connect(m_ui->ViewerPicture, &QToolButton::clicked, this, [this] {
        chooseProgram(m_ui->ViewerDefaut, "Sélectionnez l'exécutable permettant de visualiser des images");
    });
    connect(m_ui->PlayerSound, &QToolButton::clicked, this, [this] {
        chooseProgram(m_ui->PlayerSoundDefaut, "Sélectionnez l'exécutable permettant d'écouter des sons.");
    });
    connect(m_ui->PlayerClip, &QToolButton::clicked, this, [this] {
        chooseProgram(
            m_ui->PlayerClipDefaut, "Sélectionnez l'exécutable permettant de jouer des séquences vidéo");
    });
    connect(m_ui->OptHTML, &QPushButton::clicked, this, [this] { editHtmlOptions(this); });
    connect(m_ui->ModeleExport, &QPushButton::clicked, this, [this] { EditeModelesBiblio(m_session); });
}

void Preference::keepOptions()
{
    Options options = m_session.options(); // some have no control here
    eachOption(*m_ui, options, Take());
    m_session.setOptions(options);
}

void Preference::keepLinks()
{
    if (MemoDocument *memo = m_session.memo())
        memo->setLinks({ .glossaire = m_ui->LiaisonGlossaire->text().trimmed(),
            .bibliographie = m_ui->LiaisonBiblio->text().trimmed(),
            .closeLinkedFiles = m_ui->FermetureArbre->isChecked() });
}

// Valider, Esc and the window's own button all come here.
void Preference::done(int result)
{
    keepOptions();
    keepLinks();
    m_session.saveSettings();
    QDialog::done(result);
}

} // namespace velmo
