#pragma once

#include "tarnel/core/session.h"
#include "tarnel/core/tree/hierarchyclipboard.h"
#include "tarnel/core/tree/treeclipboard.h"
#include "tarnel/docwindow/editionform.h"

class QMdiArea;
class QMdiSubWindow;

namespace tarnel
{

// The windows of the session's open Documents, one each, known by their Documents' ids.
class Workspace : public QObject
{
    Q_OBJECT

public:
    Workspace(Session &session, QMdiArea &area);
    ~Workspace() override;

    Session &session() const { return m_session; }
    TreeClipboard &treeClipboard() { return m_treeClipboard; }
    HierarchyClipboard &hierarchyClipboard() { return m_hierarchyClipboard; }

    // The one in front, also while a dialog has the keyboard. Null only when there is none at all.
    EditionForm *activeWindow() const { return m_active; }
    EditionForm *windowOf(RecordId document) const;
    const std::vector<EditionForm *> &windows() const { return m_windows; }

    // Brings a Document's window to the front, opening it when there is none. Null after a failure, which
    // is reported.
    EditionForm *OuvreFenetreDocument(RecordId document);
    void activate(EditionForm &window);

    // Stores the title being typed and the unit, and asks about whatever else closing would lose. False when
    // the user keeps the window, or the title was refused.
    bool mayClose(EditionForm &window);
    bool mayCloseAll();
    bool FermeFenetreEdition(EditionForm &window); // after mayClose
    // Stores every changed unit; false after a failure, which is reported.
    bool saveTextUnits();

    std::optional<LastPlace> lastPlace() const;

    void cascade();
    void tileHorizontally();
    void arrangeIcons();

signals:
    void windowOpened(tarnel::EditionForm &window);
    // The window in front is another one, or the last has closed.
    void activeWindowChanged();
    void commandsChanged();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void addWindow(DocumentSession &document);
    void removeWindow(DocumentSession &document);
    EditionForm *nextWindow() const;
    void leaveMinimized();
    void setActive(EditionForm *window);

    Session &m_session;
    QMdiArea &m_area;
    TreeClipboard m_treeClipboard{ m_session };
    HierarchyClipboard m_hierarchyClipboard{ m_session };
    std::vector<EditionForm *> m_windows;
    EditionForm *m_active = nullptr;
};

} // namespace tarnel
