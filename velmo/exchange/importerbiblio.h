#pragma once

namespace velmo
{

class Session;

// References from a text of separated values become a new bibliography.
void showBiblioImport(Session &session);

// The same window the other way: the references of a theme become such a text.
void showSeparatedExport(Session &session);

} // namespace velmo
