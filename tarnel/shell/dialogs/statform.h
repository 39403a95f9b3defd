#pragma once

namespace tarnel
{

class Workspace;

// Counts the records of the open base and shows the numbers in `StatForm`.
void AfficheStatistiques(Workspace &workspace);

} // namespace tarnel
