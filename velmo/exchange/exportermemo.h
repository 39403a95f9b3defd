#pragma once

namespace velmo
{

class Session;

// Asks how the open memo is exported, and exports it.
void showMemoExport(Session &session);

} // namespace velmo
