#pragma once

#include "tarnel/database/records.h"

namespace tarnel
{

class Base;

// A label of which the user has corrected the letter case alone. A look-up finds the old spelling, so such a
// correction is stored by itself, for everything that has the label.
struct Respelling {
    Choice table;
    QString label;
};
using Respellings = std::vector<Respelling>;

bool isRespelled(const QString &shown, const QString &entered);
Outcome storeRespellings(Base &base, const Respellings &respellings);

} // namespace tarnel
