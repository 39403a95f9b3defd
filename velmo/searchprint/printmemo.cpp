#include "velmo/searchprint/printmemo.h"

#include "common/documents/memo/memoprint.h"
#include "common/gui/application/guihost.h"
#include "common/gui/devices/printing.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/widgets/pictures.h"
#include "ui_printmemo.h"
#include "velmo/exchange/exportcontext.h"

#include <QDialog>

namespace velmo
{

namespace
{

// The window for a sheet (PrintMemoFeuille) and the one for a branch (PrintMemoNoeud).
class PrintMemo : public QDialog
{
public:
    PrintMemo(Session &session, const MemoNode &node);

private:
    void print();

    Session &m_session;
    const MemoNode &m_node;
    Ui::PrintMemo m_ui;
};

PrintMemo::PrintMemo(Session &session, const MemoNode &node)
    : QDialog(dialogParent())
    , m_session(session)
    , m_node(node)
{
    m_ui.setupUi(this);
    setPicture(m_ui.Image2, "print");
    m_ui.VersImprimante->setFocus();
    setHelpTopic(this, "Impression");
    const bool isSheet = node.item().feuille;
    setObjectName(isSheet ? "PrintMemoFeuille" : "PrintMemoNoeud");
    setWindowTitle(isSheet ? "Impression de la Feuille sélectionnée" : "Impression du Noeud sélectionné");
    m_ui.Selection->setObjectName(isSheet ? "FeuilleSelectionnee" : "NoeudSelectionne");
    m_ui.Selection->setPath(node.fullPath());
    connect(m_ui.Imprimer, &QAbstractButton::clicked, this, &PrintMemo::print);
}

void PrintMemo::print()
{
    const bool isSheet = m_node.item().feuille;
    if (m_ui.VersImprimante->isChecked()) {
        const QString title = m_node.isRoot() ? fileStem(m_session.memo()->path()) : m_node.item().nom;
        printPassages(isSheet ? printedSheet(m_node) : printedBranch(m_node), title, this);
        return;
    }
    const QString text = isSheet ? sheetAsText(m_node) : branchAsText(m_node);
    exportFile(exportContext(m_session, Kind::Memo),
        { .title
            = isSheet ? "Sauvegarde d'une Feuille de l'arbre Memo" : "Sauvegarde d'un Noeud de l'arbre Memo",
            .proposed = "Fichier.txt",
            .failureText = printFileFailure,
            .content = [&](const QString &path) {
                return ExportFiles{ { path, text } };
            } });
}

} // namespace

void showMemoPrint(Session &session, const MemoNode &node)
{
    PrintMemo(session, node).exec();
}

} // namespace velmo
