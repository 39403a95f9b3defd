#pragma once

#include "tarnel/database/domain.h"

#include <QWidget>

class QPlainTextEdit;

namespace tarnel
{

// A page of the Document window that keeps elements by theme: every tab but the first. The toolbar and the
// Edition menu run these commands on the tab in front. Each asks its own questions and reports its own
// failures.
class DomainTab : public QWidget
{
    Q_OBJECT

public:
    explicit DomainTab(Domain domain)
        : m_domain(domain)
    {
    }

    Domain domain() const { return m_domain; }

    virtual void addElement() = 0;
    virtual void modifyElement() = 0;
    virtual void deleteElement() = 0;
    virtual void clearFields() = 0;
    virtual void search() = 0;
    virtual void RenommeTheme() = 0;
    virtual void SupprimeTheme() = 0;

    // The tab has come to the front. By default the focus goes where it last was in it.
    virtual void takeFocus() { }

    virtual bool hasSelection() const = 0;
    // The fields hold something that the base does not: closing the window would lose it.
    virtual bool hasTypedChanges() const = 0;

signals:
    // Which commands apply may have changed.
    void commandsChanged();
    // The user asks for the menu of the element list, at this place of the screen.
    void contextMenuRequested(const QPoint &place);
    // A double-click in a description, at this position of its text.
    void descriptionDoubleClicked(QPlainTextEdit *field, int position);

private:
    Domain m_domain;
};

} // namespace tarnel
