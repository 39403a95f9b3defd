#pragma once

class MemoNode;

namespace velmo
{

class Session;

// Prints an item of the open memo: a sheet with its text, anything else with the outline below it.
void showMemoPrint(Session &session, const MemoNode &node);

} // namespace velmo
