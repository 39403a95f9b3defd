#pragma once

struct sqlite3;

namespace tarnel
{

// Makes the engine refuse a page of the base that reads as zeros. Its cipher verifies all others, but takes
// such a page for one that was never written. A base has none: the disk has lost what was there.
void refuseLostPages(sqlite3 *engine);

} // namespace tarnel
