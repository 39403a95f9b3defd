#pragma once

namespace tarnel
{

class Base;

// Counts the records of the base and shows the numbers in `StatForm`.
void AfficheStatistiques(Base &base);

} // namespace tarnel
