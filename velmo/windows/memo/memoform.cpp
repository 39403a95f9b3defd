#include "velmo/windows/memo/memoform.h"

#include "common/core/text.h"
#include "common/core/unattended.h"
#include "common/documents/memo/memolinks.h"
#include "common/documents/memo/memosearch.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/widgets/palelist.h"
#include "ui_memoform.h"
#include "velmo/exchange/exportermemo.h"
#include "velmo/searchprint/printmemo.h"
#include "velmo/windows/memo/consultfeuillememo.h"
#include "velmo/windows/memo/foundmodel.h"
#include "velmo/windows/memo/memomodel.h"
#include "velmo/windows/memo/textfeuillememo.h"

#include <QApplication>
#include <QItemSelectionModel>
#include <QKeyEvent>
#include <QSet>

namespace velmo
{

namespace
{

// The selection of the tree: always the current item, which is left only when `mayLeave` says so.
class TreeSelection : public QItemSelectionModel
{
public:
    using QItemSelectionModel::QItemSelectionModel;

    std::function<bool()> mayLeave;

    void setCurrentIndex(const QModelIndex &index, SelectionFlags) override
    {
        if (!index.isValid() || (index != currentIndex() && !mayLeave()))
            return;
        QItemSelectionModel::setCurrentIndex(index, NoUpdate);
        selectCurrent();
    }
    // A click also selects what it hit, allowed or not.
    void select(const QItemSelection &, SelectionFlags) override { selectCurrent(); }
    void select(const QModelIndex &, SelectionFlags) override { selectCurrent(); }

private:
    void selectCurrent()
    {
        const QModelIndex current = currentIndex();
        QItemSelectionModel::select(QItemSelection(current, current), ClearAndSelect);
    }
};

// The text last searched in a memo, for as long as the program runs.
QString sChaineRecherchee;

} // namespace

MemoForm::MemoForm(Session &session, QWidget *parent)
    : DocumentWindow(session, Kind::Memo, parent)
    , m_ui(std::make_unique<Ui::MemoForm>())
    , m_model(new MemoModel(memo(), this))
    , m_found(new FoundModel(memo(), this))
{
    m_ui->setupUi(this);
    m_ui->Image2->setPixmap(windowIcon().pixmap(32));
    m_ui->Separation->setStretchFactor(0, 1); // a larger window shows more of the tree

    connectTree();
    connectToolButtons();
    connectFields();
    connectFound();
    serveMenus();

    showPath(*m_ui->TitreMemo);
    const auto applyOptions
        = [this] { m_ui->LabelNbMemo->setVisible(this->session().options().showMemoCount); };
    connect(&session, &Session::optionsChanged, this, applyOptions);
    applyOptions();
    select(memo().root());
    m_ui->ArbreMemo->expand(m_ui->ArbreMemo->currentIndex());
}

MemoForm::~MemoForm()
{
    delete m_viewer;
}

// --- The selected item

void MemoForm::connectTree()
{
    MemoTree *tree = m_ui->ArbreMemo;
    auto *selection = new TreeSelection(m_model, this);
    selection->mayLeave = [this] { return mayDropEntry(); };
    tree->setModel(m_model);
    tree->setSelectionModel(selection);
    tree->installEventFilter(this);
    setFocusProxy(tree);

    connect(selection, &QItemSelectionModel::currentChanged, this, &MemoForm::loadFields);
    connect(m_model, &QAbstractItemModel::modelReset, this, [this] { select(memo().root()); });
    // Opening or closing a node chooses it, unless something typed would be asked about.
    const auto choose = [this](const QModelIndex &node) {
        if (!hasPendingEntry())
            m_ui->ArbreMemo->setCurrentIndex(node);
    };
    connect(tree, &QTreeView::expanded, this, choose);
    connect(tree, &QTreeView::collapsed, this, choose);
    connect(tree, &MemoTree::clickedAnother, this, [this] {
        if (!selected()->isRoot()) // the keys, which choose as well, leave the focus in the tree
            m_ui->ZoneSaisie->focusName();
    });
    connect(tree, &QAbstractItemView::doubleClicked, this, &MemoForm::openItem);
    connect(tree, &QWidget::customContextMenuRequested, this, [this, tree](const QPoint &place) {
        // After "Non" another item is still chosen, and the commands would take that one.
        const QModelIndex clicked = tree->indexAt(place);
        if (!clicked.isValid() || clicked == tree->currentIndex())
            emit editMenuRequested(tree->viewport()->mapToGlobal(place));
    });
}

bool MemoForm::eventFilter(QObject *, QEvent *event)
{
    if (event->type() != QEvent::KeyPress)
        return false;
    switch (static_cast<QKeyEvent *>(event)->key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Delete:
        SupprimeElementArbre();
        return true;
    case Qt::Key_Space: // what a double click does
        openItem();
        return true;
    case Qt::Key_Asterisk: { // opens all that is below, and the item stays chosen
        const QSignalBlocker quiet(m_ui->ArbreMemo);
        m_ui->ArbreMemo->expandRecursively(m_ui->ArbreMemo->currentIndex());
        return true;
    }
    }
    return false;
}

MemoNode *MemoForm::selected() const
{
    const QModelIndex current = m_ui->ArbreMemo->currentIndex();
    return current.isValid() ? m_model->node(current) : memo().root();
}

void MemoForm::select(MemoNode *node)
{
    m_ui->ZoneSaisie->load(node->item(), node->isRoot()); // nothing is left to ask about
    m_ui->ArbreMemo->setCurrentIndex(m_model->index(node));
    loadFields();
}

// Expands what is above the item and scrolls to it.
void MemoForm::reveal(MemoNode *node)
{
    const QSignalBlocker quiet(m_ui->ArbreMemo);
    for (const MemoNode *above = node->parent(); above; above = above->parent())
        m_ui->ArbreMemo->expand(m_model->index(above));
    m_ui->ArbreMemo->scrollTo(m_model->index(node));
}

void MemoForm::loadFields()
{
    const BusyScope busy("Sélection d'un élément de l'arbre");
    const MemoNode *node = selected();
    m_ui->ZoneSaisie->load(node->item(), node->isRoot());
    updateCommands();
}

void MemoForm::updateCommands()
{
    const MemoNode *node = selected();
    const MemoDocument &memo = this->memo();
    m_ui->LabelNbMemo->setText(QString::number(memo.count()));
    m_ui->ZoneSaisie->setDeletable(!node->isRoot());
    m_ui->ChangeMemo->setEnabled(memo.canConvert(node));
    m_ui->LeftMemo->setEnabled(memo.canRaise(node));
    m_ui->RightMemo->setEnabled(memo.canLower(node));
    m_ui->UpMemo->setEnabled(memo.canMoveUp(node));
    m_ui->DownMemo->setEnabled(memo.canMoveDown(node));
    emit commandsChanged();
}

// --- What was typed and not yet applied

bool MemoForm::hasPendingEntry() const
{
    return m_ui->ZoneSaisie->hasChanges();
}

// What the user would have clicked: Modifier while kind and name are those of the item, else Ajouter.
bool MemoForm::applyPendingEntry()
{
    m_ui->ZoneSaisie->returnToItem();
    const MemoItem entry = m_ui->ZoneSaisie->entry();
    const MemoNode *node = selected();
    const QString loadedName = node->isRoot() ? QString() : node->item().nom;
    const bool isSameKind = entry.feuille == node->item().feuille;
    bool isNew = !isSameKind || trimBlanks(entry.nom) != loadedName;
    // Without a name it would be refused, and nobody is there to give it one. Its text may be long.
    if (isNew && isUnattended() && trimBlanks(entry.nom).isEmpty()) {
        isNew = !isSameKind;
        m_ui->ZoneSaisie->setName(isNew ? "sans titre" : loadedName);
    }
    return isNew ? AjouteElementArbre() : ModifieElementArbre();
}

// --- The commands on an item

void MemoForm::connectFields()
{
    MemoFields *fields = m_ui->ZoneSaisie;
    connect(fields, &MemoFields::addClicked, this, &MemoForm::AjouteElementArbre);
    connect(fields, &MemoFields::modifyClicked, this, &MemoForm::ModifieElementArbre);
    connect(fields, &MemoFields::removeClicked, this, &MemoForm::SupprimeElementArbre);
    connect(fields, &MemoFields::sheetDataClicked, this, &MemoForm::editSheetData);
    connect(&memo(), &MemoDocument::linksAnchored, this, [this, fields] {
        LinkAnchor anchor(memo().path());
        fields->anchorLinks(anchor);
        if (m_copiedSheet)
            anchor.apply(*m_copiedSheet);
    });
}

bool MemoForm::AjouteElementArbre()
{
    if (!m_ui->ZoneSaisie->settleKeyword())
        return false;
    const MemoItem entry = m_ui->ZoneSaisie->entry();
    if (trimBlanks(entry.nom).isEmpty()) {
        InfoMessage(entry.feuille ? "Ajout d'une Feuille avec un libellé nul impossible."
                                  : "Ajout d'un Noeud avec un libellé nul impossible.");
        return false;
    }
    if (m_ui->ZoneSaisie->hasHiddenSheetData() && !mayDropEntry())
        return false;
    const BusyScope busy;
    MemoNode *added = memo().add(selected(), entry);
    select(memo().root());
    reveal(added);
    return true;
}

bool MemoForm::ModifieElementArbre()
{
    if (!m_ui->ZoneSaisie->settleKeyword())
        return false;
    const MemoItem entry = m_ui->ZoneSaisie->entry();
    MemoNode *node = selected();
    if (node->isRoot() && entry.feuille)
        return false;
    if (!node->isRoot() && entry.feuille != node->item().feuille) {
        InfoMessage(entry.feuille ? "Modification impossible l'élément sélectionné n'est pas une Feuille."
                                  : "Modification impossible l'élément sélectionné n'est pas un Noeud.");
        return false;
    }
    if (!node->isRoot() && trimBlanks(entry.nom).isEmpty()) {
        InfoMessage(entry.feuille ? "Modification d'une Feuille avec un libellé Null impossible"
                                  : "Modification d'un Noeud avec un libellé Null impossible.");
        return false;
    }
    if (m_ui->ZoneSaisie->hasHiddenSheetData() && !mayDropEntry())
        return false;
    const BusyScope busy("Modification en cours...");
    memo().replace(node, entry);
    loadFields();
    if (node->isRoot()) // whose own name is not entered here: this one is for an item to add
        m_ui->ZoneSaisie->setName(entry.nom);
    return true;
}

void MemoForm::SupprimeElementArbre()
{
    MemoNode *node = selected();
    if (node->isRoot())
        return;
    const QString question = node->item().feuille ? "Confirmez-vous la supression de la Feuille <"
                                                  : "Confirmez-vous la supression du Noeud <";
    if (!mayDropEntry() || !confirmed(question + node->item().nom + "> ?", Answer::No))
        return;
    takeOut(&MemoDocument::remove);
}

// Selects what stands beside the item that goes.
void MemoForm::takeOut(void (MemoDocument::*how)(MemoNode *))
{
    const BusyScope busy;
    MemoNode *node = selected();
    MemoNode *next = node->siblingAfter();
    if (!next)
        next = node->siblingBefore() ? node->siblingBefore() : node->parent();
    select(next);
    (memo().*how)(node);
    updateCommands();
}

void MemoForm::editSheetData()
{
    const MemoNode *node = selected();
    // Not a child of this window: the area of the documents would take Ctrl+Tab away from it.
    TextFeuilleMemo editor(m_ui->ZoneSaisie->entry(), node->item().feuille, session(), window());
    connect(&session(), &Session::collectingEntries, &editor,
        [&] { m_ui->ZoneSaisie->setSheetData(editor.item()); });
    const int ending = editor.exec();
    if (ending == TextFeuilleMemo::Annuler)
        return;
    m_ui->ZoneSaisie->setSheetData(editor.item());
    if (ending == TextFeuilleMemo::Modifier)
        ModifieElementArbre();
}

// --- The tool buttons under the tree

void MemoForm::connectToolButtons()
{
    connect(m_ui->UpMemo, &QAbstractButton::clicked, this, [this] { move(&MemoDocument::moveUp); });
    connect(m_ui->DownMemo, &QAbstractButton::clicked, this, [this] { move(&MemoDocument::moveDown); });
    connect(m_ui->LeftMemo, &QAbstractButton::clicked, this, [this] { move(&MemoDocument::raise); });
    connect(m_ui->RightMemo, &QAbstractButton::clicked, this, [this] { move(&MemoDocument::lower); });
    connect(m_ui->ChangeMemo, &QAbstractButton::clicked, this, &MemoForm::convert);
    connect(m_ui->ToutDevelopper, &QAbstractButton::clicked, this, [this] {
        const BusyScope busy;
        const QSignalBlocker quiet(m_ui->ArbreMemo);
        m_ui->ArbreMemo->expandAll();
        if (!hasPendingEntry())
            select(memo().root());
    });
}

void MemoForm::move(MemoNode *(MemoDocument::*how)(MemoNode *))
{
    MemoNode *moved = selected();
    MemoNode *next = (memo().*how)(moved);
    if (hasPendingEntry()) { // which belongs to the item that moved
        next = moved;
        m_ui->ZoneSaisie->followName(moved->item().nom);
        updateCommands();
    } else {
        select(next);
    }
    reveal(moved); // it may have gone into a closed node
    reveal(next);
}

void MemoForm::convert()
{
    MemoNode *node = selected();
    const MemoItem &item = node->item();
    QString question = item.feuille ? "Confirmez-vous la transformation de la Feuille en Noeud."
                                    : "Confirmez-vous la transformation du Noeud en Feuille.";
    const bool losesText = item.feuille && !item.texte.isEmpty();
    const bool losesMore
        = item.feuille && !(item.auteur + item.reference + item.image + item.son + item.video).isEmpty();
    if (losesText)
        question += "\nLe texte de la Feuille ne sera pas sauvegardé.";
    if (losesMore)
        question += "\nL'auteur, les références et les fichiers liés ne seront pas sauvegardés.";
    if (!mayDropEntry() || !confirmed(question, losesText || losesMore ? Answer::No : Answer::Yes))
        return;
    memo().convert(node);
    loadFields();
}

// --- Viewing, copying, searching

void MemoForm::openItem()
{
    const MemoNode *node = selected();
    if (!node->item().feuille) {
        m_ui->ArbreMemo->expand(m_model->index(node));
        return;
    }
    if (!m_viewer) {
        m_viewer = new ConsultFeuilleMemo(session());
        connect(m_viewer, &ConsultFeuilleMemo::referenceFound, this, &DocumentWindow::referenceFound);
    }
    m_viewer->showFeuille(selectedSheet(), sChaineRecherchee);
}

void MemoForm::serveMenus()
{
    const auto isSheet = [this] { return selected()->item().feuille; };
    serve(
        Command::MenueditionCouper, [this] { cutSheet(); }, isSheet);
    serve(
        Command::MenuEditionCopier, [this] { CopierFeuille(); }, isSheet);
    serve(
        Command::MenuEditionColler, [this] { CollerFeuille(); },
        [this] { return m_copiedSheet.has_value(); });
    serve(
        Command::MenuMemoChercher, [this] { RechercheChaineMemo(); }, [this] { return !memo().isEmpty(); });
    serve(Command::PushSearch, [this] { RechercheChaineMemo(); });
    serve(Command::MenuBaseImprimer, [this] {
        m_ui->ArbreMemo->expand(m_ui->ArbreMemo->currentIndex()); // the user sees what goes on paper
        showMemoPrint(session(), *selected());
    });
    serve(Command::MenuBaseExporter, [this] { showMemoExport(session()); });
}

// With what the user has typed into its data.
MemoItem MemoForm::selectedSheet() const
{
    MemoItem sheet = m_ui->ZoneSaisie->entry();
    if (!sheet.feuille) // the fields are for a node to add
        return selected()->item();
    sheet.nom = selected()->item().nom;
    return sheet;
}

void MemoForm::CopierFeuille()
{
    if (!session().mayGiveUpCutSheet())
        return;
    memo().forgetCutSheet();
    m_copiedSheet = selectedSheet();
    emit commandsChanged();
}

// The stored sheet moves: what was typed over it has been given up.
void MemoForm::cutSheet()
{
    if (!mayDropEntry() || !session().mayGiveUpCutSheet())
        return;
    m_copiedSheet = selected()->item();
    takeOut(&MemoDocument::cut);
}

void MemoForm::CollerFeuille()
{
    if (!mayDropEntry())
        return;
    MemoNode *added = memo().add(selected(), *m_copiedSheet);
    memo().forgetCutSheet();
    select(memo().root());
    reveal(added);
}

void MemoForm::connectFound()
{
    m_ui->ZoneListeTrouver->hide();
    makePale(*m_ui->ListeMemoTrouver);
    m_ui->ListeMemoTrouver->setModel(m_found);
    connect(m_ui->ListeMemoTrouver->selectionModel(), &QItemSelectionModel::selectionChanged, this,
        [this](const QItemSelection &chosen) {
            if (!chosen.isEmpty() && QApplication::mouseButtons() == Qt::NoButton)
                goToFound(chosen.indexes().first());
        });
    // Also on the entry that is selected already: the tree may have gone elsewhere since.
    connect(m_ui->ListeMemoTrouver, &QAbstractItemView::clicked, this, &MemoForm::goToFound);
    connect(m_ui->ListeMemoTrouver, &QAbstractItemView::doubleClicked, this, [this](const QModelIndex &hit) {
        if (goToFound(hit))
            openItem();
    });
    connect(m_ui->FermerTrouver, &QAbstractButton::clicked, this, [this] {
        sChaineRecherchee.clear();
        m_ui->ZoneListeTrouver->hide();
        m_found->setFound({});
        m_ui->ZoneSaisie->show();
    });
}

// False when the item has been deleted, or the user prefers to go on typing.
bool MemoForm::goToFound(const QModelIndex &hit)
{
    MemoNode *node = m_found->node(hit);
    if (!node)
        return false;
    reveal(node); // a node that opens by itself would take the selection
    m_ui->ArbreMemo->setCurrentIndex(m_model->index(node));
    return selected() == node;
}

void MemoForm::expandAbove(const std::vector<MemoNode *> &nodes)
{
    QTreeView *tree = m_ui->ArbreMemo;
    const QSignalBlocker quiet(tree);
    // This schedules a new layout. Until it runs, expand() only notes a node instead of laying rows out.
    tree->setRootIndex(tree->rootIndex());
    QSet<const MemoNode *> expanded;
    for (const MemoNode *node : nodes)
        for (const MemoNode *above = node->parent(); above && !expanded.contains(above);
             above = above->parent()) {
            expanded.insert(above);
            tree->expand(m_model->index(above));
        }
}

void MemoForm::showFound(const std::vector<MemoNode *> &found)
{
    m_found->setFound(found);
    expandAbove(found);
    if (!hasPendingEntry())
        select(memo().root());
    m_ui->ZoneSaisie->hide();
    m_ui->ZoneListeTrouver->show();
    m_ui->ListeMemoTrouver->setFocus();
}

void MemoForm::RechercheChaineMemo()
{
    const auto typed = GetDialogSaisie("Saisissez le Terme à rechercher :", sChaineRecherchee);
    if (!typed)
        return;
    sChaineRecherchee = *typed;
    if (typed->isEmpty())
        return;
    const BusyScope busy;
    const auto found = findInMemo(memo(), *typed, session().options().ignoreCase);
    if (found.empty()) {
        m_found->setFound({});
        InfoMessage("Chaine de caractères <" + *typed + "> non trouvée dans l'arbre.");
        return;
    }
    showFound(found);
}

} // namespace velmo
