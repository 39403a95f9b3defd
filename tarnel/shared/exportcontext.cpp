#include "tarnel/shared/exportcontext.h"

#include "tarnel/core/session.h"

namespace tarnel
{

ExportContext exportContext(Session &session)
{
    return { .openFiles = { session.databasePath(), session.descriptionPath() },
        .htmlGroups = HtmlGroup::StartImage, // the others concern the notebook's sheets
        .lastFormat = session.lastExportFormat(),
        .keepFormat = [&session](const ChosenFormat &chosen) { session.setLastExportFormat(chosen); } };
}

} // namespace tarnel
