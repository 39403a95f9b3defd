#include "velmo/searchprint/bibliosearch.h"

#include "common/core/host.h"
#include "common/gui/bibliography/chercherbiblio.h"
#include "common/gui/bibliography/exporterbibform.h"
#include "common/gui/windowparts/modeless.h"
#include "velmo/core/session.h"
#include "velmo/exchange/biblioexchange.h"

#include <QDialog>

namespace velmo
{

namespace
{

BiblioSearchContext searchContext(Session &session, std::function<void(RecordId)> onChosen)
{
    return {
        .source = std::make_unique<BiblioDocumentSource>(*session.biblio()),
        .ticks = session.options().biblioSearchFields,
        .keepTicks =
            [&session](const BiblioSearchContext::Ticks &ticks) {
                Options options = session.options();
                options.biblioSearchFields = ticks;
                session.setOptions(options);
            },
        .resultChosen = std::move(onChosen),
        .exportResults =
            [&session](const BiblioSource &source, const std::vector<RecordId> &results) {
                exportBiblioResults(source, biblioExportContext(session), results);
            },
    };
}

} // namespace

void showBiblioSearch(Session &session, QWidget &owner, std::function<void(RecordId)> onChosen)
{
    if (session.biblio()->isEmpty())
        return InfoMessage("Recherche impossible aucune référence dans la base");
    QDialog *window = findBiblioSearch(*owner.window());
    if (!window) {
        window = newBiblioSearch(searchContext(session, std::move(onChosen)), *owner.window());
        QObject::connect(&owner, &QObject::destroyed, window, [window] { delete window; });
    }
    showModeless(window);
}

} // namespace velmo
