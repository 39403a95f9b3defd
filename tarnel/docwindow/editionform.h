#pragma once

#include "tarnel/core/documentsession.h"
#include "tarnel/docwindow/domaintab.h"
#include "tarnel/docwindow/tree/treeview.h"

#include <array>
#include <memory>

class RichTextEdit;

namespace tarnel
{

namespace Ui
{
class EditionForm;
}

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
    RichTextEdit &editor() const;

    Domain domain() const; // of the tab in front
    void showDomain(Domain domain);
    // Null for Zozi.
    DomainTab *tab(Domain domain) const { return m_tabs[size_t(domain)]; }
    DomainTab *currentTab() const { return tab(domain()); }
    QString tabCaption(Domain domain) const;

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

private:
    void setUpTree();
    void setUpEditor();
    void addTabs();
    void showTitle();
    void showUnit();
    void selectCurrentNode();
    void followSelection();

    std::unique_ptr<Ui::EditionForm> m_ui;
    DocumentSession &m_document;
    std::array<DomainTab *, domainCount> m_tabs{};
};

} // namespace tarnel
