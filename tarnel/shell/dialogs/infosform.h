#pragma once

namespace tarnel
{

// What the three main domains are for.
void AideGenerale();

void AideAPropos();

} // namespace tarnel
