#pragma once

namespace velmo
{

class Session;

// Prints references of the open bibliography, on paper or into a text file.
void showBiblioPrint(Session &session);

} // namespace velmo
