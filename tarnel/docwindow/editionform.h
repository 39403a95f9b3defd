#pragma once

#include "tarnel/core/documentsession.h"
#include "tarnel/docwindow/tree/treeview.h"
#include "tarnel/shared/themedtab.h"

#include <QPointer>
#include <memory>
#include <vector>

namespace tarnel
{

namespace Ui
{
class EditionForm;
}

class UnitEditor;

// The window of one Document: its tree and the text of the current node on the first tab, then a tab for
// each other domain. It shows its DocumentSession and holds nothing that a store needs.
class EditionForm : public QWidget
{
    Q_OBJECT

public:
    explicit EditionForm(DocumentSession &document);
    ~EditionForm() override;

    DocumentSession &document() const { return m_document; }
    TreeView &treeView() const;
    UnitEditor &editor() const;

    Domain domain() const; // of the tab in front
    void showDomain(Domain domain);
    // Every tab but the first, so these two are null for Zozi.
    ThemedTab *tab(Domain domain) const;
    ThemedTab *currentTab() const { return tab(domain()); }
    const std::vector<ThemedTab *> &tabs() const { return m_tabs; }
    QString tabCaption(Domain domain) const;

    // To where it was when the user left the window, if its frame is the active one. Qt forgets that after a
    // change of tabs, and with a title that was being typed, and then chooses another control.
    void restoreFocus();
    // Whether the tab stops at the cursor are others than at the last call, for whichever window that was: a
    // ruler shared by all of them has to be drawn anew.
    bool TabsChanged();

signals:
    // Which commands apply, or which buttons are pressed, may have changed.
    void commandsChanged();
    void closeRequested();
    // The right button, at this place of the screen.
    void treeMenuRequested(const QPoint &place);
    void textMenuRequested(const QPoint &place);
    void elementMenuRequested(const QPoint &place);

protected:
    void closeEvent(QCloseEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    void setUpTree();
    void setUpEditor();
    void addTabs();
    void showTitle();
    void showUnit();
    void selectCurrentNode();
    void followSelection();
    void refuseText();
    void clearHint();

    std::unique_ptr<Ui::EditionForm> m_ui;
    DocumentSession &m_document;
    std::vector<ThemedTab *> m_tabs;
    QPointer<QWidget> m_lastFocus;
    bool m_isChangingState = false;
    bool m_isHintShown = false;
};

} // namespace tarnel
