#include "tarnel/shared/exportcontext.h"

#include "tarnel/core/session.h"

namespace tarnel
{

ExportContext exportContext(Session &session)
{
    return { .openFiles = { session.databasePath(), session.descriptionPath() },
        .lastFormat = session.lastExportFormat(),
        .keepFormat = [&session](const ChosenFormat &chosen) { session.setLastExportFormat(chosen); } };
}

} // namespace tarnel
