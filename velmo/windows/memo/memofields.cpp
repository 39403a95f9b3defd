#include "velmo/windows/memo/memofields.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/core/unattended.h"
#include "common/documents/memo/memolinks.h"
#include "common/gui/application/afterevent.h"
#include "common/gui/widgets/doubleclick.h"
#include "common/gui/widgets/palelist.h"
#include "ui_memofields.h"

#include <QKeyEvent>
#include <limits>

namespace velmo
{

namespace
{

// Takes over all that only sheets have.
void copySheetData(const MemoItem &from, MemoItem &to)
{
    to.auteur = from.auteur;
    to.reference = from.reference;
    to.image = from.image;
    to.son = from.son;
    to.video = from.video;
    to.texte = from.texte;
}

Answer askKeywordChange(const QListWidgetItem &keyword)
{
    return AskQuestion("Confirmez-vous la modification du mot <" + keyword.text() + "> ?");
}

bool sameSheetData(const MemoItem &one, const MemoItem &other)
{
    return one.auteur == other.auteur && one.reference == other.reference && one.image == other.image
        && one.son == other.son && one.video == other.video && one.texte == other.texte;
}

} // namespace

MemoFields::MemoFields(QWidget *parent)
    : QWidget(parent)
    , m_ui(std::make_unique<Ui::MemoFields>())
{
    m_ui->setupUi(this);
    makePale(*m_ui->ListMotsCles);
    QSizePolicy policy = m_ui->TexteFeuille->sizePolicy();
    policy.setRetainSizeWhenHidden(true); // the fields below stay where they are
    m_ui->TexteFeuille->setSizePolicy(policy);

    connect(m_ui->OptionNoeud, &QAbstractButton::clicked, this, [this] { changeKind(false); });
    connect(m_ui->OptionFeuille, &QAbstractButton::clicked, this, [this] { changeKind(true); });
    for (QLineEdit *nom : { m_ui->NomNoeud, m_ui->NomFeuille }) {
        nom->setMaxLength(std::numeric_limits<int>::max()); // a name from a file is shown whole
        connect(nom, &QLineEdit::textEdited, this, &MemoFields::noteChange);
        connect(nom, &QLineEdit::returnPressed, this, &MemoFields::addClicked);
    }
    takeDoubleClickAsOne(m_ui->Ajouter);
    connect(m_ui->Ajouter, &QAbstractButton::clicked, this, [this] {
        emit addClicked();
        if (typedKeyword().isEmpty()) // else the user has cancelled its question, and goes on with it
            focusName();
    });
    connect(m_ui->Modifier, &QAbstractButton::clicked, this, &MemoFields::modifyClicked);
    connect(m_ui->Supprimer, &QAbstractButton::clicked, this, &MemoFields::removeClicked);
    connect(m_ui->TexteFeuille, &QAbstractButton::clicked, this, [this] {
        emit sheetDataClicked();
        if (nameBox()->text().isEmpty()) // else Enter would add a second sheet
            focusName();
    });
    connectKeywords();
    load({}, false);
}

MemoFields::~MemoFields() = default;

void MemoFields::load(const MemoItem &item, bool isRoot)
{
    if (hasChanges()) // the reminder to confirm them, or the note that a save left them out
        MainMsg({});
    m_loaded = item;
    if (isRoot)
        m_loaded.nom.clear();
    m_feuille = item.feuille;
    showKeywords(item.motsCles);
    fill(unchanged());
}

// What the fields hold as long as nobody types: the loaded item, or as much of it as fits the other kind.
MemoItem MemoFields::unchanged() const
{
    MemoItem entry;
    entry.feuille = m_feuille;
    entry.motsCles = m_loaded.motsCles;
    if (m_feuille == m_loaded.feuille)
        entry.nom = m_loaded.nom;
    if (m_loaded.feuille)
        copySheetData(m_loaded, entry);
    return entry;
}

void MemoFields::fill(const MemoItem &entry)
{
    const bool naming = m_ui->NomNoeud->hasFocus() || m_ui->NomFeuille->hasFocus();
    m_sheetData = entry;
    (m_feuille ? m_ui->OptionFeuille : m_ui->OptionNoeud)->setChecked(true);
    m_ui->NomNoeud->setText(m_feuille ? QString() : entry.nom);
    m_ui->NomFeuille->setText(m_feuille ? entry.nom : QString());
    for (QWidget *widget : QList<QWidget *>{ m_ui->LabelNoeud, m_ui->NomNoeud })
        widget->setVisible(!m_feuille);
    for (QWidget *widget : QList<QWidget *>{ m_ui->LabelFeuille, m_ui->NomFeuille, m_ui->TexteFeuille })
        widget->setVisible(m_feuille);
    if (naming) // the next name can be typed at once
        nameBox()->setFocus();
    updateHelpLines();
    noteChange();
}

MemoItem MemoFields::entry() const
{
    MemoItem entry;
    entry.feuille = m_feuille;
    entry.nom = oneLine(nameBox()->text());
    // A keyword that was typed and never put into the list is meant to be there, in place of a corrected one.
    const QString typed = typedKeyword();
    const int corrected = typed.isEmpty() ? -1 : m_shownKeyword.row();
    for (int row = 0; row < m_ui->ListMotsCles->count(); ++row)
        if (row != corrected)
            entry.motsCles << m_ui->ListMotsCles->item(row)->text();
    if (!typed.isEmpty() && !entry.motsCles.contains(typed))
        entry.motsCles << typed;
    if (m_feuille)
        copySheetData(m_sheetData, entry);
    return entry;
}

bool MemoFields::hasChanges() const
{
    const MemoItem now = entry();
    const MemoItem before = unchanged();
    return now.nom != before.nom || now.motsCles != before.motsCles || !sameSheetData(m_sheetData, before);
}

bool MemoFields::hasHiddenSheetData() const
{
    return !m_feuille && !sameSheetData(m_sheetData, unchanged());
}

void MemoFields::setDeletable(bool deletable)
{
    m_ui->Supprimer->setEnabled(deletable);
}

QLineEdit *MemoFields::nameBox() const
{
    return m_feuille ? m_ui->NomFeuille : m_ui->NomNoeud;
}

void MemoFields::focusName()
{
    if (nameBox()->isVisible())
        nameBox()->setFocus();
}

void MemoFields::setName(const QString &nom)
{
    nameBox()->setText(nom);
    noteChange();
}

void MemoFields::followName(const QString &nom)
{
    const bool isTyped = entry().nom != unchanged().nom;
    m_loaded.nom = nom;
    if (!isTyped)
        nameBox()->setText(unchanged().nom);
    noteChange();
}

void MemoFields::setSheetData(const MemoItem &sheet)
{
    copySheetData(sheet, m_sheetData);
    noteChange();
}

void MemoFields::anchorLinks(LinkAnchor &anchor)
{
    anchor.apply(m_loaded);
    anchor.apply(m_sheetData);
}

// What was typed goes over to the other kind. Both have the same keywords.
void MemoFields::changeKind(bool feuille)
{
    if (feuille != m_feuille) {
        const QString before = unchanged().nom;
        const QString typed = entry().nom;
        m_feuille = feuille;
        MemoItem now = unchanged();
        if (typed != before)
            now.nom = typed;
        copySheetData(m_sheetData, now);
        fill(now);
    }
    nameBox()->setFocus();
}

void MemoFields::returnToItem()
{
    const bool isForItem = m_loaded.feuille || sameSheetData(m_sheetData, unchanged());
    if (m_feuille != m_loaded.feuille && trimBlanks(nameBox()->text()).isEmpty() && isForItem)
        changeKind(m_loaded.feuille);
    else if (isUnattended() && hasHiddenSheetData())
        changeKind(true); // a node would lose it, and nobody can be asked
}

void MemoFields::noteChange()
{
    const bool changes = hasChanges();
    m_ui->LabelMsgSauve->setVisible(changes && m_feuille);
    m_ui->LabelMsg2Sauve->setVisible(changes && !m_feuille);
    emit changed();
}

void MemoFields::updateHelpLines()
{
    struct Line {
        QWidget *widget;
        const char *noeud, *feuille;
    };
    const Line lines[] = {
        { m_ui->Ajouter, "Ajoute à l'arbre au niveau de l'arborescence sélectionnée, le noeud saisie.",
            "Ajoute à l'arbre au niveau de l'arborescence sélectionnée, la feuille saisie." },
        { m_ui->Modifier,
            "Permet de prendre en compte les modifications effectuées sur le noeud sélectionné.",
            "Permet de prendre en compte les modifications effectuées sur la feuille sélectionnée." },
        { m_ui->Supprimer, "Permet de supprimer le noeud sélectionné.",
            "Permet de supprimer à la feuille sélectionnée." },
        { m_ui->ListMotsCles, "La liste des mots clés associés au Noeud sélectionné.",
            "La liste des mots clés associés à la Feuille sélectionnée." },
        { m_ui->MotCles, "Champ de saisie des mots clés associés au Noeud sélectionné.",
            "Champ de saisie des mots clés associés à la Feuille sélectionnée." },
    };
    for (const Line &line : lines)
        line.widget->setStatusTip(m_feuille ? line.feuille : line.noeud);
}

// --- Keywords

void MemoFields::connectKeywords()
{
    connect(m_ui->MotCles, &QLineEdit::textChanged, this, &MemoFields::updateKeywordButtons);
    connect(m_ui->MotCles, &QLineEdit::textEdited, this, &MemoFields::noteChange);
    connect(m_ui->MotCles, &QLineEdit::returnPressed, this, &MemoFields::addKeyword);
    connect(m_ui->AjouterMotCle, &QAbstractButton::clicked, this, &MemoFields::addKeyword);
    connect(m_ui->ModifierMotCle, &QAbstractButton::clicked, this, &MemoFields::modifyKeyword);
    connect(m_ui->EffacerMotCle, &QAbstractButton::clicked, this, &MemoFields::removeKeyword);
    connect(m_ui->VideListe, &QAbstractButton::clicked, this, &MemoFields::clearKeywords);
    connect(m_ui->ListMotsCles, &QListWidget::itemSelectionChanged, this, &MemoFields::showChosenKeyword);
    m_ui->ListMotsCles->installEventFilter(this);
}

bool MemoFields::eventFilter(QObject *, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || static_cast<QKeyEvent *>(event)->key() != Qt::Key_Delete)
        return false;
    removeKeyword();
    return true;
}

void MemoFields::showKeywords(const QStringList &keywords)
{
    m_ui->ListMotsCles->clear();
    m_ui->ListMotsCles->addItems(keywords);
    m_ui->MotCles->clear();
    updateKeywordButtons();
}

void MemoFields::showChosenKeyword()
{
    updateKeywordButtons();
    const QModelIndex chosen = m_ui->ListMotsCles->selectionModel()->selectedIndexes().value(0);
    if (chosen == m_shownKeyword)
        return;
    if (chosen.isValid() && !typedKeyword().isEmpty()) // a question and a change of the list have to wait
        return runAfterEvent(this, [this] { leaveTypedKeyword(); });
    m_shownKeyword = chosen;
    if (chosen.isValid())
        m_ui->MotCles->setText(chosen.data().toString());
}

// The user has chosen another keyword in the list.
void MemoFields::leaveTypedKeyword()
{
    QListWidget *list = m_ui->ListMotsCles;
    const QPersistentModelIndex chosen = list->selectionModel()->selectedIndexes().value(0);
    if (!chosen.isValid() || typedKeyword().isEmpty())
        return;
    if (settleKeyword()) {
        list->setCurrentIndex(chosen);
        noteKeywordChange();
    } else {
        list->setCurrentIndex(m_shownKeyword);
        m_ui->MotCles->setFocus(); // a letter in the list would choose again
    }
}

// What stands in the field and not in the list; empty when there is no such word.
QString MemoFields::typedKeyword() const
{
    const QString typed = trimBlanks(m_ui->MotCles->text());
    return m_ui->MotCles->isModified() && typed != m_shownKeyword.data().toString() ? typed : QString();
}

void MemoFields::updateKeywordButtons()
{
    const bool typed = !trimBlanks(m_ui->MotCles->text()).isEmpty();
    const bool chosen = !m_ui->ListMotsCles->selectedItems().isEmpty();
    m_ui->AjouterMotCle->setEnabled(typed);
    m_ui->ModifierMotCle->setEnabled(chosen);
    m_ui->EffacerMotCle->setEnabled(chosen);
    m_ui->VideListe->setEnabled(m_ui->ListMotsCles->count() > 0);
}

void MemoFields::noteKeywordChange()
{
    MainMsg("N'oubliez pas de valider votre saisie avec le bouton Ajouter ou Modifier.");
    updateKeywordButtons();
    if (!m_ui->ListMotsCles->hasFocus()) // from a button that is now disabled, Qt goes on to "Vider"
        m_ui->MotCles->setFocus();
    noteChange();
}

void MemoFields::addKeyword()
{
    const QString keyword = trimBlanks(m_ui->MotCles->text());
    if (keyword.isEmpty()) {
        InfoMessage("Ajout de mot clé nul impossible.");
        return;
    }
    m_ui->ListMotsCles->addItem(keyword);
    m_ui->ListMotsCles->clearSelection();
    m_ui->MotCles->clear();
    noteKeywordChange();
}

void MemoFields::modifyKeyword()
{
    const auto chosen = m_ui->ListMotsCles->selectedItems();
    if (chosen.isEmpty() || trimBlanks(m_ui->MotCles->text()).isEmpty()
        || askKeywordChange(*chosen.first()) != Answer::Yes)
        return;
    replaceKeyword(chosen.first());
    noteKeywordChange();
}

void MemoFields::replaceKeyword(QListWidgetItem *keyword)
{
    const QString typed = trimBlanks(m_ui->MotCles->text());
    takeKeyword(keyword);
    if (m_ui->ListMotsCles->findItems(typed, Qt::MatchExactly).isEmpty())
        m_ui->ListMotsCles->addItem(typed);
    updateKeywordButtons();
}

bool MemoFields::settleKeyword()
{
    if (typedKeyword().isEmpty())
        return true;
    QListWidgetItem *corrected = m_ui->ListMotsCles->itemFromIndex(m_shownKeyword);
    // Both words stay where nobody can answer.
    const Answer answer = corrected && !isUnattended() ? askKeywordChange(*corrected) : Answer::No;
    if (answer != Answer::Cancel)
        replaceKeyword(answer == Answer::Yes ? corrected : nullptr);
    return answer != Answer::Cancel;
}

void MemoFields::removeKeyword()
{
    const auto chosen = m_ui->ListMotsCles->selectedItems();
    if (chosen.isEmpty()
        || !confirmed("Confirmez-vous la suppression  du mot <" + chosen.first()->text() + "> ?", Answer::No))
        return;
    takeKeyword(chosen.first());
    noteKeywordChange();
}

void MemoFields::takeKeyword(QListWidgetItem *keyword)
{
    m_ui->MotCles->clear(); // else the choice that follows would ask about what was typed
    delete keyword;
    m_ui->ListMotsCles->clearSelection(); // the list chooses another by itself, which nobody asked for
    m_ui->MotCles->clear();
}

void MemoFields::clearKeywords()
{
    if (!confirmed("Confirmez-vous la suppression  de la liste des mots clés ?", Answer::No))
        return;
    m_ui->ListMotsCles->clear();
    noteKeywordChange();
}

} // namespace velmo
