#include "tarnel/docwindow/tree/treeviewstyle.h"

#include "common/gui/application/guihost.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/windows/fontdialog.h"
#include "tarnel/core/tree/nodeicons.h"
#include "ui_treeviewstyle.h"

#include <QDialog>
#include <QStandardItemModel>
#include <set>

namespace tarnel
{

namespace
{

class TreeViewStyle : public QDialog
{
public:
    explicit TreeViewStyle(const TreeAppearance &appearance);

    TreeAppearance appearance() const { return m_ui.StructureView->appearance(); }

private:
    void fillSample();
    void fillIndentations(double current);
    void tryChoices();
    void chooseFont();

    Ui::TreeViewStyle m_ui;
};

TreeViewStyle::TreeViewStyle(const TreeAppearance &appearance)
    : QDialog(dialogParent())
{
    m_ui.setupUi(this);
    fillSample();
    fillIndentations(appearance.indentation);
    m_ui.cboStyle->setCurrentIndex(appearance.style & 7);
    m_ui.cboLineStyle->setCurrentIndex(appearance.lineStyle == 1 ? 1 : 0);
    m_ui.StructureView->setAppearance(appearance);
    for (QComboBox *box : { m_ui.cboStyle, m_ui.cboLineStyle, m_ui.cboIndentation })
        connect(box, &QComboBox::currentIndexChanged, this, &TreeViewStyle::tryChoices);
    connect(m_ui.cmdPolice, &QPushButton::clicked, this, &TreeViewStyle::chooseFont);
    connect(m_ui.cmdOK, &QPushButton::clicked, this, &QDialog::accept);
    connect(m_ui.cmdCancel, &QPushButton::clicked, this, &QDialog::reject);
    showHelpLines(this, m_ui.PanelAide);
    setHelpTopic(this, "Arborescence");
}

void TreeViewStyle::fillSample()
{
    auto *sample = new QStandardItemModel(this);
    QStandardItem *parent = sample->invisibleRootItem();
    for (int number = 1; number <= 6; ++number) {
        auto *item
            = new QStandardItem(nodeIcon(NodeKind::Noeud, number == 1), "Node " + QString::number(number));
        item->setEditable(false);
        parent->appendRow(item);
        parent = item;
    }
    m_ui.StructureView->setModel(sample);
}

// The tree's own value is offered too when it is not one of the usual ones.
void TreeViewStyle::fillIndentations(double current)
{
    std::set<double> values = { current };
    for (int value = 0; value <= 50; value += 5)
        values.insert(value);
    for (const double value : values)
        m_ui.cboIndentation->addItem(QString::number(value), value);
    m_ui.cboIndentation->setCurrentIndex(m_ui.cboIndentation->findData(current));
}

void TreeViewStyle::tryChoices()
{
    m_ui.StructureView->setAppearance(
        { m_ui.cboStyle->currentIndex(), m_ui.cboIndentation->currentData().toDouble(),
            m_ui.cboLineStyle->currentIndex(), appearance().font });
}

void TreeViewStyle::chooseFont()
{
    TreeAppearance changed = appearance();
    const auto chosen = bGetDialogFont(changed.font);
    if (!chosen)
        return;
    // A tree's titles are neither struck out nor coloured.
    if (!chosen->police.isEmpty())
        changed.font.police = chosen->police;
    changed.font.taille = chosen->taille;
    changed.font.gras = chosen->gras;
    changed.font.italique = chosen->italique;
    changed.font.souligne = chosen->souligne;
    m_ui.StructureView->setAppearance(changed);
}

} // namespace

std::optional<TreeAppearance> bAfficheApparenceArborescence(const TreeAppearance &appearance)
{
    const BusyScope busy("Affichage de la fenêtre d'Apparence de l'arborescence...");
    TreeViewStyle dialog(appearance);
    const DialogPause pause;
    return dialog.exec() == QDialog::Accepted ? std::optional(dialog.appearance()) : std::nullopt;
}

} // namespace tarnel
