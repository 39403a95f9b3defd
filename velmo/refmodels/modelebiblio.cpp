#include "velmo/refmodels/modelebiblio.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/settings.h"
#include "common/core/text.h"
#include "common/gui/dialogs.h"
#include "common/gui/guihost.h"
#include "common/gui/helpline.h"
#include "common/gui/helpwindow.h"
#include "common/gui/widgets/palelist.h"
#include "ui_modelebiblio.h"
#include "velmo/core/session.h"

#include <QDialog>
#include <QShortcut>

namespace velmo
{

namespace
{

QString alreadyThere(const QString &name)
{
    return "Le nom du modèle <" + name + ">  est déjà présent.";
}

class ModeleBiblio : public QDialog
{
public:
    ModeleBiblio(Session &session, QWidget *parent);

    void reject() override; // "Fermer", Esc and the window's own button

private:
    void connectControls();
    void offerTags(QListWidget *list, const QStringList &tags);

    QString typedText() const { return trimBlanks(editorText(*m_ui.TexteModele->document())); }
    bool isTyped() const { return typedText() != m_session.modeles().text(m_current).value_or(QString()); }
    void showModele(const QString &name);
    void listModeles();
    void modeleChosen();
    void insertTag(const QListWidgetItem *tag);

    bool isTextAllowed();
    bool saveText();
    void saveTextAs();
    void renameModele();
    void removeModele();

    Session &m_session;
    Ui::ModeleBiblio m_ui;
    QString m_current;
};

ModeleBiblio::ModeleBiblio(Session &session, QWidget *parent)
    : QDialog(parent)
    , m_session(session)
{
    m_ui.setupUi(this);
    m_ui.Image1->setPixmap(QIcon(":/icons/bibliography.svg").pixmap(32));
    offerTags(m_ui.ListeItem, itemTags());
    offerTags(m_ui.ListeStyle, styleTags());
    QPalette navy = m_ui.TexteModele->palette();
    navy.setColor(QPalette::Base, Qt::white);
    navy.setColor(QPalette::Text, Qt::darkBlue);
    m_ui.TexteModele->setPalette(navy);
    connectControls();
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "ModeleBiblio");
    showModele(session.modeles().names().first());
}

void ModeleBiblio::offerTags(QListWidget *list, const QStringList &tags)
{
    list->addItems(tags);
    makePale(*list, Qt::darkBlue);
    QFont bold = list->font();
    bold.setBold(true);
    list->setFont(bold);
    connect(list, &QListWidget::itemDoubleClicked, this, &ModeleBiblio::insertTag);
    connect(new QShortcut(Qt::Key_Return, list, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated,
        this, [=, this] { insertTag(list->currentItem()); });
}

void ModeleBiblio::connectControls()
{
    connect(m_ui.ListeModele, &QComboBox::activated, this, &ModeleBiblio::modeleChosen);
    connect(m_ui.Enregistrer, &QPushButton::clicked, this, &ModeleBiblio::saveText);
    connect(m_ui.EnregistrerSous, &QPushButton::clicked, this, &ModeleBiblio::saveTextAs);
    connect(m_ui.Renommer, &QPushButton::clicked, this, &ModeleBiblio::renameModele);
    connect(m_ui.Supprimer, &QPushButton::clicked, this, &ModeleBiblio::removeModele);
    connect(m_ui.Aide, &QPushButton::clicked, this, [] { AfficheAide("Modèle"); });
}

void ModeleBiblio::listModeles()
{
    m_ui.ListeModele->clear();
    m_ui.ListeModele->addItems(m_session.modeles().names());
    m_ui.ListeModele->setCurrentIndex(m_ui.ListeModele->findText(m_current, Qt::MatchExactly));
}

void ModeleBiblio::showModele(const QString &name)
{
    m_current = name;
    listModeles();
    m_ui.TexteModele->setPlainText(m_session.modeles().text(name).value_or(QString()));
}

void ModeleBiblio::modeleChosen()
{
    const QString name = m_ui.ListeModele->currentText();
    if (name == m_current)
        return;
    if (isTyped() && !confirmed(saisieNonValidee, Answer::No))
        listModeles();
    else
        showModele(name);
}

void ModeleBiblio::insertTag(const QListWidgetItem *tag)
{
    if (tag)
        m_ui.TexteModele->insertPlainText(tag->text());
}

bool ModeleBiblio::isTextAllowed()
{
    if (typedText().size() <= maxModeleLength)
        return true;
    InfoMessage("Attention : la longueur de la définition du modèle ne doit pas être supérieure à 256 "
                "caractères.");
    m_ui.TexteModele->setFocus();
    return false;
}

bool ModeleBiblio::saveText()
{
    if (!isTextAllowed())
        return false;
    ModelesReference modeles = m_session.modeles();
    modeles.set(m_current, typedText());
    m_session.setModeles(modeles);
    return true;
}

// A name for a model, as the user types it; nothing when it is none.
std::optional<QString> askName(const QString &prompt, const QString &proposed)
{
    const auto answer = GetDialogSaisie(prompt, proposed);
    const QString name = trimBlanks(answer.value_or(QString()));
    if (name.isEmpty())
        return {};
    if (!ModelesReference::isNameAllowed(name)) {
        InfoMessage("Le nom <" + name + "> n'est pas permis : un modèle ne peut ni s'appeler \""
            + modeleNonDefini + "\", ni avoir le caractère \"|\" dans son nom.");
        return {};
    }
    return name;
}

void ModeleBiblio::saveTextAs()
{
    if (!isTextAllowed())
        return;
    if (typedText().isEmpty()) {
        InfoMessage("Texte du modèle vide, enregistrement impossible");
        return;
    }
    const auto name = askName("Saisissez le nom du modèle : ", {});
    if (!name)
        return;
    ModelesReference modeles = m_session.modeles();
    if (modeles.contains(*name)
        && !confirmed(alreadyThere(*name) + " Souhaitez-vous supprimez le modèle existant ?", Answer::No))
        return;
    modeles.set(*name, typedText());
    m_session.setModeles(modeles);
    showModele(*name);
}

void ModeleBiblio::renameModele()
{
    const auto name = askName("Saisissez le nouveau nom du modèle : ", m_current);
    if (!name || *name == m_current)
        return;
    ModelesReference modeles = m_session.modeles();
    if (!modeles.rename(m_current, *name)) {
        InfoMessage(alreadyThere(*name));
        return;
    }
    BusyScope busy;
    const QString before = std::exchange(m_current, *name);
    if (BiblioDocument *biblio = m_session.biblio())
        biblio->renameModele(before, *name);
    m_session.setModeles(modeles);
    listModeles(); // the text stays as it is being typed
}

void ModeleBiblio::removeModele()
{
    if (!confirmed("Confirmez-vous la suppresion du modèle : " + m_current, Answer::No))
        return;
    ModelesReference modeles = m_session.modeles();
    modeles.remove(m_current);
    m_session.setModeles(modeles);
    showModele(modeles.names().first());
}

void ModeleBiblio::reject()
{
    if (isTyped() && !saveText())
        return;
    QDialog::reject();
}

} // namespace

void EditeModelesBiblio(Session &session)
{
    ModeleBiblio(session, dialogParent()).exec();
    session.modeles().store(session.settings());
    if (const Outcome outcome = session.settings().save(); !outcome)
        MsgErreurFichier(session.settings().path(), FileTrouble::NotWritten, outcome.reason());
}

} // namespace velmo
