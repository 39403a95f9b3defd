#include "tarnel/shell/documentcommands.h"

#include "common/core/host.h"
#include "common/core/text.h"
#include "common/gui/windows/selectdataform.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/docwindow/workspace.h"
#include "tarnel/shell/documentform.h"

namespace tarnel
{

namespace
{

std::optional<RecordId> chooseDocument(const std::vector<DocumentRecord> &documents)
{
    RecordSelection selection{
        .windowTitle = "Sélectionnez le Document à ouvrir",
        .gridTitle = "Liste des Documents",
        .table = { .header
            = { "Identifiant", "Titre", "Version", "Auteur", "Organisation", "Date de modification" } },
    };
    for (const DocumentRecord &document : documents) {
        selection.table.rows.append({ QString::number(document.id), document.titre, document.version,
            document.auteur, document.organisation, document.dateModification });
        selection.numbers << document.id;
    }
    const BusyScope busy("Sélection d'un Document...");
    return ShowQuerySelection(selection);
}

void offerDocuments(Workspace &workspace, const std::vector<DocumentRecord> &documents)
{
    const std::optional<RecordId> chosen = chooseDocument(documents);
    if (!chosen)
        return;
    const bool wasOpen = workspace.windowOf(*chosen);
    workspace.OuvreFenetreDocument(*chosen);
    if (wasOpen)
        InfoMessage("Le Document sélectionné est déjà ouvert");
}

} // namespace

void NouveauDocument(Workspace &workspace)
{
    RecordId id = 0;
    const auto add = [&](const DocumentRecord &document) {
        if (trimBlanks(document.titre).isEmpty()) {
            InfoMessage("Un titre est obligatoire pour créer un nouveau Document");
            return false;
        }
        const BusyScope busy("Insertion du Document : " + document.titre);
        const Result<RecordId> added = workspace.session().base().documents().add(document);
        if (succeeded(added, "Ajout d'un nouveau Document impossible."))
            id = *added;
        return bool(added);
    };
    if (askNewDocument(add)) {
        workspace.session().countDocuments();
        workspace.OuvreFenetreDocument(id);
    }
}

void OpenDocumentFromList(Workspace &workspace)
{
    const auto documents = workspace.session().base().documents().all();
    if (!succeeded(documents))
        return;
    if (!documents->empty())
        offerDocuments(workspace, *documents);
    else if (confirmed(
                 "Aucun Document n'a encore été créé dans la base ouverte, souhaitez-vous en créer un ?"))
        NouveauDocument(workspace);
}

void openFirstDocument(Workspace &workspace)
{
    const auto documents = workspace.session().base().documents().all();
    if (!succeeded(documents))
        return;
    if (documents->empty()) {
        NouveauDocument(workspace);
    } else if (documents->size() == 1) {
        const BusyScope busy("Ouverture du Document unique...");
        workspace.OuvreFenetreDocument(documents->front().id);
    } else {
        offerDocuments(workspace, *documents);
    }
}

void AfficheProprietesDocument(EditionForm &window)
{
    DocumentSession &document = window.document();
    const Result<DocumentRecord> record = document.base().documents().get(document.id());
    if (!record)
        return ErrorReport(
            "Impossible d'accèder aux propritées du Document : " + document.caption(), record.reason());
    askDocumentProperties(*record, [&](const DocumentRecord &changed) {
        if (trimBlanks(changed.titre).isEmpty()) {
            ErrorReport(QString("Mise à jour du Document %1 impossible. : Titre vide").arg(document.id()));
            return false;
        }
        const BusyScope busy("Mise à jour des propriétés du Document...");
        const bool updated = succeeded(document.base().documents().update(changed));
        if (updated)
            document.setTitle(changed.titre);
        return updated;
    });
}

bool bSupprimeDocument(EditionForm &window)
{
    DocumentSession &document = window.document();
    return confirmed("Confirmez-vous la suppression du Document : " + document.title(), Answer::No)
        && succeeded(document.session().deleteDocument(document));
}

} // namespace tarnel
