#pragma once

#include <QString>

namespace tarnel
{

// Tab stops and margins are shown and typed in inches.

constexpr double mostInches = 22.75; // what the 16 bits of a length in twips hold

// To two decimals, without a zero before the point: ".5", "1.25", "0".
QString inchesText(int twips);
// The leading number, with a point or a comma; 0 when there is none.
double inchesValue(const QString &text);
int twipsOfInches(double inches);

} // namespace tarnel
