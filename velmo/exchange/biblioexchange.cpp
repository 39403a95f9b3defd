#include "velmo/exchange/biblioexchange.h"

#include "common/core/host.h"
#include "common/gui/bibliography/exporterbibform.h"
#include "common/gui/bibliography/importerbiblio.h"
#include "velmo/exchange/exportcontext.h"
#include "velmo/refmodels/modeleeditor.h"

namespace velmo
{

namespace
{

SeparatedColumns columns()
{
    return {
        { "CheckAuteur", " Auteur(s).", &ReferenceBiblio::auteurs },
        { .checkBox = "CheckNorme",
            .caption = " Norme.",
            .imported = &ReferenceBiblio::norme,
            .isTicked = false },
        { "CheckTitre", " Titre.", &ReferenceBiblio::titre },
        { "CheckRevue", " Revue", &ReferenceBiblio::revue },
        { "CheckColl", " Collection/Edition.", &ReferenceBiblio::edition },
        { "CheckPays", " Pays/Ville.", &ReferenceBiblio::pays },
        { "CheckVolume", " Volume.", &ReferenceBiblio::volume },
        { "CheckMoisJour", " Mois/Jour.", &ReferenceBiblio::date },
        { "CheckPage", " Pages(s).", &ReferenceBiblio::pages },
        { "CheckAnnee", " Année.", &ReferenceBiblio::annee },
        { "CheckISBN", " ISBN.", &ReferenceBiblio::isbn },
        { "CheckDescription", " Description/Note.", &ReferenceBiblio::description },
    };
}

bool importFile(Session &session, const QString &path, const SeparatedImport &options)
{
    auto imported = std::make_unique<BiblioDocument>();
    const Outcome outcome = whileWaiting(separatedImportBusyText, [&] {
        auto references = ImporteReferencesSeparees(path, options);
        if (!references)
            return Outcome::failed(references.reason());
        imported->replaceAll(std::move(*references));
        return Outcome::done();
    });
    if (!outcome)
        ErrorReport(outcome.reason());
    else if (imported->isEmpty())
        InfoMessage("Le fichier <" + path + "> ne contient aucune référence.");
    else
        return session.adopt(Kind::Biblio, std::move(imported), importedBiblioPath(path));
    return false;
}

} // namespace

BiblioExportContext biblioExportContext(Session &session)
{
    return {
        .files = exportContext(session, Kind::Biblio),
        .columns = columns(),
        .helpFailureText = helpFileFailure,
        .modeles = [&session] { return Result(session.modeles()); },
        .newModeleEditor = [&session] { return newModeleEditor(session); },
        .lastModele = session.options().indexExport,
        .keepModele =
            [&session](int row) {
                Options options = session.options();
                options.indexExport = row;
                session.setOptions(options);
            },
    };
}

void showBiblioExport(Session &session)
{
    ::showBiblioExport(BiblioDocumentSource(*session.biblio()), biblioExportContext(session));
}

void showBiblioImport(Session &session)
{
    showSeparatedImport(columns(), [&session](const QString &path, const SeparatedImport &options) {
        return importFile(session, path, options);
    });
}

} // namespace velmo
