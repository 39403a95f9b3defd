#include "tarnel/core/respelling.h"

#include "common/core/text.h"
#include "tarnel/database/base.h"

namespace tarnel
{

bool isRespelled(const QString &shown, const QString &entered)
{
    const QString label = trimBlanks(entered);
    return label != shown && label.compare(shown, Qt::CaseInsensitive) == 0;
}

Outcome storeRespellings(Base &base, const Respellings &respellings)
{
    for (const auto &[table, label] : respellings)
        if (const Outcome stored = base.choices(table).respell(label); !stored)
            return stored;
    return Outcome::done();
}

} // namespace tarnel
