#include "common/gui/bibliography/modelebiblio.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/application/guihost.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/palelist.h"
#include "common/gui/widgets/pictures.h"
#include "ui_modelebiblio.h"

#include <QShortcut>

namespace
{

// Empty when the user cancels.
QString askName(const QString &prompt, const QString &proposed)
{
    return trimBlanks(GetDialogSaisie(prompt, proposed).value_or(QString()));
}

} // namespace

ModeleBiblio::ModeleBiblio(const QStringList &itemTags, int maxLength)
    : QDialog(dialogParent())
    , m_ui(std::make_unique<Ui::ModeleBiblio>())
    , m_maxLength(maxLength)
{
    m_ui->setupUi(this);
    setPicture(m_ui->Image1, "bibliography");
    makePale(*m_ui->ListeModele);
    offerTags(m_ui->ListeItem, itemTags);
    offerTags(m_ui->ListeStyle, styleTags());
    QPalette navy = editor().palette();
    navy.setColor(QPalette::Base, Qt::white);
    navy.setColor(QPalette::Text, Qt::darkBlue);
    editor().setPalette(navy);
    showHelpLines(this, m_ui->PanelAide);
    setHelpTopic(this, "ModeleBiblio");

    connect(m_ui->ListeModele, &QComboBox::activated, this, &ModeleBiblio::modeleChosen);
    connect(m_ui->Enregistrer, &QPushButton::clicked, this, &ModeleBiblio::saveText);
    connect(m_ui->EnregistrerSous, &QPushButton::clicked, this, &ModeleBiblio::saveTextAs);
    connect(m_ui->Renommer, &QPushButton::clicked, this, &ModeleBiblio::renameModele);
    connect(m_ui->Supprimer, &QPushButton::clicked, this, &ModeleBiblio::removeModele);
    connect(m_ui->Aide, &QPushButton::clicked, this, [] { AfficheAide("Modèle"); });
}

ModeleBiblio::~ModeleBiblio() = default;

void ModeleBiblio::offerTags(QListWidget *list, const QStringList &tags)
{
    QStringList sorted = tags;
    // Without their closing bracket, so that <REF> stands before <REF3>.
    std::ranges::sort(sorted, {}, [](const QString &tag) { return tag.chopped(1); });
    list->addItems(sorted);
    makePale(*list, Qt::darkBlue);
    QFont bold = list->font();
    bold.setBold(true);
    list->setFont(bold);
    const auto insert = [this](const QListWidgetItem *tag) {
        if (tag)
            editor().insertPlainText(tag->text());
    };
    connect(list, &QListWidget::itemDoubleClicked, this, insert);
    connect(new QShortcut(Qt::Key_Return, list, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated,
        this, [=] { insert(list->currentItem()); });
}

QString ModeleBiblio::alreadyThere(const QString &name)
{
    return "Le nom du modèle <" + name + ">  est déjà présent.";
}

ModeleTexte &ModeleBiblio::editor() const
{
    return *m_ui->TexteModele;
}

QString ModeleBiblio::typedText() const
{
    return trimBlanks(editorText(*editor().document()));
}

bool ModeleBiblio::isTyped() const
{
    return typedText() != trimBlanks(modeles().text(m_current).value_or(QString()));
}

// Typing goes on in the text: in the list the next letter would choose again, and one behind it answer the
// question.
bool ModeleBiblio::mayReplaceText()
{
    if (!isTyped() || mayDropTypedText())
        return true;
    editor().setFocus();
    return false;
}

void ModeleBiblio::listModeles()
{
    const QStringList names = modeles().names();
    m_ui->ListeModele->clear();
    m_ui->ListeModele->addItems(names);
    m_ui->ListeModele->setCurrentIndex(int(names.indexOf(m_current)));
}

void ModeleBiblio::showModele(const QString &name)
{
    m_current = name;
    listModeles();
    editor().setPlainText(modeles().text(name).value_or(QString()));
}

void ModeleBiblio::modeleChosen()
{
    const QString name = m_ui->ListeModele->currentText();
    if (name == m_current)
        return;
    if (mayReplaceText())
        showModele(name);
    else
        listModeles();
}

bool ModeleBiblio::isLengthAllowed()
{
    if (typedText().size() <= m_maxLength)
        return true;
    InfoMessage(QString("Attention : la longueur de la définition du modèle ne doit pas être supérieure à %1 "
                        "caractères.")
                    .arg(m_maxLength));
    editor().setFocus();
    return false;
}

bool ModeleBiblio::isDone(const Outcome &change)
{
    if (change)
        emit modelesChanged();
    else
        ErrorReport(change.reason());
    return bool(change);
}

bool ModeleBiblio::saveText()
{
    return isLengthAllowed() && !m_current.isEmpty() && isDone(store(m_current, typedText()));
}

void ModeleBiblio::saveTextAs()
{
    if (!isLengthAllowed() || !acceptsNewText())
        return;
    const QString name = askName("Saisissez le nom du modèle : ", {});
    if (!name.isEmpty() && acceptsNewName(name) && isDone(store(name, typedText())))
        showModele(name);
}

void ModeleBiblio::renameModele()
{
    if (m_current.isEmpty())
        return;
    const QString name = askName("Saisissez le nouveau nom du modèle : ", m_current);
    if (name.isEmpty() || name == m_current || !acceptsRenaming(name) || !isDone(rename(m_current, name)))
        return;
    m_current = name;
    listModeles(); // the text stays as it is being typed
}

void ModeleBiblio::removeModele()
{
    if (!m_current.isEmpty() && confirmed("Confirmez-vous la suppresion du modèle : " + m_current, Answer::No)
        && isDone(remove(m_current)))
        showModele(modeles().names().value(0));
}
