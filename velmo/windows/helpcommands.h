#pragma once

namespace velmo
{

void AfficheAPropos();

// What the three kinds of document are for. The program goes on beside it.
void showGeneralHelp();

} // namespace velmo
