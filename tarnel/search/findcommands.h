#pragma once

#include "tarnel/core/text/unitsearch.h"

namespace tarnel
{

class Workspace;

// What the buttons of the find window do, in the Document window in front. Each reports its own failure.

struct SearchOrder {
    TextQuery query;
    SearchScope scope = SearchScope::Unit;
    QString replacement;
};

enum class Search { Found, NotFound, Failed };

// Selects the next occurrence, in whichever node and window it stands.
Search bFindString(Workspace &workspace, const SearchOrder &order);
// The same, and replaces it.
Search replaceNext(Workspace &workspace, const SearchOrder &order);
// From the selection on, or throughout the base. Through a Document, the last node that was changed becomes
// current.
void replaceEverywhere(Workspace &workspace, const SearchOrder &order);

} // namespace tarnel
