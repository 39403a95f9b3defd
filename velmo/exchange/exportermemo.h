#pragma once

namespace velmo
{

class Session;

// Asks how the open memo is exported, and exports it.
void ExporteMemo(Session &session);

} // namespace velmo
