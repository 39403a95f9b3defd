#pragma once

#include "velmo/windows/documentwindow.h"

#include <QPointer>

class QModelIndex;

namespace Ui
{
class MemoForm;
}

namespace velmo
{

class ConsultFeuilleMemo;
class FoundModel;
class MemoModel;

// The window of the open memo: its tree, the fields of one item, and what a search found.
class MemoForm : public DocumentWindow
{
    Q_OBJECT

public:
    explicit MemoForm(Session &session, QWidget *parent = nullptr);
    ~MemoForm() override;

    bool hasPendingEntry() const override;
    bool applyPendingEntry() override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    MemoDocument &memo() const { return *session().memo(); }
    // There is always one: the root stays.
    MemoNode *selected() const;
    // Loads the item into the fields. Whoever calls has seen to what was typed there.
    void select(MemoNode *node);
    void reveal(MemoNode *node);
    void loadFields();
    void updateCommands();

    void connectTree();
    void connectToolButtons();
    void connectFields();
    void serveMenus();

    bool AjouteElementArbre();
    bool ModifieElementArbre();
    void SupprimeElementArbre();
    void takeOut(void (MemoDocument::*how)(MemoNode *));
    void editSheetData();
    void move(MemoNode *(MemoDocument::*how)(MemoNode *));
    void convert();

    void openItem();
    MemoItem selectedSheet() const;
    void CopierFeuille();
    void cutSheet();
    void CollerFeuille();

    void RechercheChaineMemo();
    void connectFound();
    bool goToFound(const QModelIndex &hit);
    void expandAbove(const std::vector<MemoNode *> &nodes);
    void showFound(const std::vector<MemoNode *> &found);

    std::unique_ptr<Ui::MemoForm> m_ui;
    MemoModel *m_model;
    FoundModel *m_found;
    std::optional<MemoItem> m_copiedSheet;
    QPointer<ConsultFeuilleMemo> m_viewer;
};

} // namespace velmo
