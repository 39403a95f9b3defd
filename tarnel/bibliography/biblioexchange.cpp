#include "tarnel/bibliography/biblioexchange.h"

#include "common/core/host.h"
#include "common/gui/bibliography/exporterbibform.h"
#include "common/gui/bibliography/importerbiblio.h"
#include "tarnel/bibliography/modeleeditor.h"
#include "tarnel/core/bibliography/bibliostyle.h"
#include "tarnel/core/bibliography/referenceimport.h"
#include "tarnel/core/bibliography/storedbiblio.h"
#include "tarnel/core/bibliography/storedmodeles.h"
#include "tarnel/core/session.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/shared/exportcontext.h"

namespace tarnel
{

namespace
{

SeparatedColumns separatedColumns()
{
    return {
        { "CheckAuteur", " Auteur(s)", &ReferenceBiblio::auteurs },
        { "CheckTitre", " Titre", &ReferenceBiblio::titre },
        { "CheckRevue", " Revue", &ReferenceBiblio::revue },
        { "CheckColl", " Collection/Edition", &ReferenceBiblio::edition },
        { "CheckPays", " Pays/Ville", &ReferenceBiblio::pays },
        { "CheckVolume", " Volume", &ReferenceBiblio::volume },
        { "CheckMoisJour", " Mois/Jour", &ReferenceBiblio::date },
        { "CheckTome", " Tome(s)", &ReferenceBiblio::nombreTomes },
        { "CheckPage", " Pages(s)", &ReferenceBiblio::pages, &ReferenceBiblio::nombrePages },
        { "CheckAnnee", " Année", &ReferenceBiblio::annee },
        { "CheckGenre", " Genre", &ReferenceBiblio::genre },
        { "CheckLangue", " Langue", &ReferenceBiblio::langue },
        { "CheckISBN", " ISBN", &ReferenceBiblio::isbn },
        { "CheckDescription", " Note", &ReferenceBiblio::description },
    };
}

// Up to the first line that is refused.
Result<ImportReport> storeFile(Base &base, RecordId document, const QString &path, SeparatedImport options)
{
    options.descriptionTakesRest = false;
    options.keepsAnyYear = true;
    const auto references = ImporteReferencesSeparees(path, options);
    if (!references)
        return Result<ImportReport>::failed(references.reason());
    std::vector<ReferenceRecord> records;
    std::ranges::transform(*references, std::back_inserter(records), recordOf);
    const auto report = storeImportedReferences(base, document, std::move(records), OnRefusal::Stop);
    return report ? report
                  : Result<ImportReport>::failed(separatedImportFailure(path) + "\n\n" + report.reason());
}

bool importFile(DocumentSession &document, const QString &path, const SeparatedImport &options)
{
    const auto report = whileWaiting(
        separatedImportBusyText, [&] { return storeFile(document.base(), document.id(), path, options); });
    if (!succeeded(report))
        return false;
    emit document.elementsChanged(Domain::Bibliographie);
    if (!report->refusals.empty())
        InfoMessage(report->refusals.front().message);
    return true;
}

} // namespace

BiblioExportContext biblioExportContext(Session &session)
{
    return {
        .files = exportContext(session),
        .style = biblioStyle,
        .columns = separatedColumns(),
        .wording = {
            { "ListeTheme", "ListeThemeBiblio" },
            { "ListDesReferences", "ListeBibliographie" },
            { "OptionListeTheme", "OptionListeThemeBiblio" },
        },
        .resultsFailureText = "Erreur lors de l'exportation ?!?",
        .helpFailureText = "Erreur de lecture sur le fichier :  <%1> , exportation impossible",
        .modeles = [&session] { return readModeles(session.base()); },
        .newModeleEditor = [&session] { return newModeleEditor(session); },
        .offersNoModele = true,
    };
}

void showBiblioExport(DocumentSession &document)
{
    ::showBiblioExport(StoredBiblio(document.base(), document.id()), biblioExportContext(document.session()));
}

void showBiblioImport(DocumentSession &document)
{
    showSeparatedImport(separatedColumns(), [&document](const QString &path, const SeparatedImport &options) {
        return importFile(document, path, options);
    });
}

} // namespace tarnel
