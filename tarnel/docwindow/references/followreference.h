#pragma once

#include "tarnel/database/records.h"

#include <QTextCursor>

namespace tarnel
{

class EditionForm;
class Workspace;

// What a double-click in a text asks for: the reference around it, or else the word under it.
struct Citation {
    QString text; // empty when there is neither
    QString wholeWord; // the one that a word is a piece of: "arc-boutant" for "arc"
    bool isReference = false;
};

// Selects the citation at this position of the cursor's document; a reference without its brackets.
Citation selectCitation(QTextCursor &cursor, int position);

// The same in an editor of either kind.
template <class Field> Citation selectCitation(Field *field, int position)
{
    QTextCursor cursor = field->textCursor();
    const Citation citation = selectCitation(cursor, position);
    field->setTextCursor(cursor);
    return citation;
}

// Shows what a text of this Document cites: a media element in its tab or in the player, the description of
// a bibliography key, the definition of a word. Key and term are also selected in the tabs of `window`, when
// there is one. False when it has shown nothing.
bool SuitReference(Workspace &workspace, RecordId document, const Citation &citation, EditionForm *window);

// Makes a double-click follow references in a window's unit and in the descriptions of its tabs.
void followReferencesOf(EditionForm &window, Workspace &workspace);

} // namespace tarnel
