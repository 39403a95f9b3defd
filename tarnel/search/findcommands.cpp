#include "tarnel/search/findcommands.h"

#include "common/core/host.h"
#include "tarnel/docwindow/text/uniteditor.h"
#include "tarnel/docwindow/workspace.h"

namespace tarnel
{

namespace
{

// Null when there is nothing to search for, or no place to begin.
EditionForm *startOf(Workspace &workspace, const SearchOrder &order)
{
    EditionForm *window = workspace.activeWindow();
    return window && window->document().currentNode() != noNode && !order.query.text.isEmpty() ? window
                                                                                               : nullptr;
}

bool selectHit(Workspace &workspace, EditionForm &window, const TextQuery &query, int from)
{
    QTextCursor cursor(&window.document().text());
    const std::optional<int> start = query.findIn(*cursor.document(), from);
    if (!start)
        return false;
    cursor.setPosition(*start);
    cursor.setPosition(*start + int(query.text.size()), QTextCursor::KeepAnchor);
    workspace.activate(window); // it may be minimised
    window.showDomain(Domain::Zozi);
    window.editor().setTextCursor(cursor);
    window.editor().setResting(false); // the user asked for this place, and may type over the hit
    window.editor().setFocus();
    return true;
}

bool storeUnitsOnTheWay(Workspace &workspace, EditionForm &window, SearchScope scope)
{
    return scope == SearchScope::Base ? workspace.saveTextUnits() : window.document().SaveTextUnit();
}

Search findInOtherUnits(Workspace &workspace, EditionForm &start, const SearchOrder &order)
{
    if (!storeUnitsOnTheWay(workspace, start, order.scope))
        return Search::Failed;
    const Result<UnitSearch> search = findNextUnit(start.document(), order.scope, order.query);
    if (!search || (!search->hit && !search->unreadable.isEmpty())) {
        ErrorReport(search ? search->unreadable : search.reason());
        return Search::Failed;
    }
    if (!search->hit)
        return Search::NotFound;
    EditionForm *window = workspace.OuvreFenetreDocument(search->hit->document);
    if (!window || !window->document().ChangeNodeCourant(search->hit->node))
        return Search::Failed;
    return selectHit(workspace, *window, order.query, 0) ? Search::Found : Search::Failed;
}

} // namespace

Search bFindString(Workspace &workspace, const SearchOrder &order)
{
    EditionForm *window = startOf(workspace, order);
    if (!window)
        return Search::NotFound;
    const QTextCursor caret = window->editor().textCursor();
    if (selectHit(workspace, *window, order.query,
            order.query.isSelectedBy(caret) ? caret.selectionEnd() : caret.selectionStart()))
        return Search::Found;
    return order.scope == SearchScope::Unit ? Search::NotFound : findInOtherUnits(workspace, *window, order);
}

Search replaceNext(Workspace &workspace, const SearchOrder &order)
{
    const Search search = bFindString(workspace, order);
    if (search == Search::Found) {
        QTextEdit &editor = workspace.activeWindow()->editor();
        QTextCursor hit = editor.textCursor();
        replaceSelection(hit, order.replacement);
        editor.setTextCursor(hit);
    }
    return search;
}

void replaceEverywhere(Workspace &workspace, const SearchOrder &order)
{
    EditionForm *window = startOf(workspace, order);
    if (!window)
        return;
    const BusyScope busy;
    const int from = window->editor().textCursor().selectionStart();
    if (order.scope == SearchScope::Unit) {
        replaceAll(window->document().text(), order.query, order.replacement, from);
        return;
    }
    if (!storeUnitsOnTheWay(workspace, *window, order.scope))
        return;
    const Result<UnitSearch> replaced
        = replaceInUnits(window->document(), from, order.scope, order.query, order.replacement);
    if (!replaced)
        return ErrorReport("Remplacement impossible, aucun texte n'a été modifié.", replaced.reason());
    if (order.scope == SearchScope::Document && replaced->hit)
        window->document().ChangeNodeCourant(replaced->hit->node);
    if (!replaced->unreadable.isEmpty())
        ErrorReport(replaced->unreadable);
}

} // namespace tarnel
