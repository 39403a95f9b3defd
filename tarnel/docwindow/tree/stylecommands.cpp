#include "tarnel/docwindow/tree/stylecommands.h"

#include "common/core/host.h"
#include "common/gui/windows/styleform.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/database/base.h"
#include "tarnel/docwindow/editionform.h"
#include "tarnel/docwindow/tree/treeviewstyle.h"

namespace tarnel
{

namespace
{

// Lets the user change a style. A shared or missing one is left alone: the result becomes a new row, whose
// number goes to `assign`.
void editStyle(Base &base, RecordId id, bool shared, const std::function<Outcome(RecordId)> &assign)
{
    const BusyScope reading("Récupération des infos sur le Style...");
    const auto stored = base.styles().find(id);
    if (!succeeded(stored))
        return;
    const bool isOwn = *stored && !shared;
    const BusyScope showing(
        isOwn ? "Affichage de la fenêtre Style..." : "Affichage de la fenêtre de sélection d'un Style...");
    const auto chosen = bEditStyle(stored->value_or(TextStyle()));
    if (!chosen)
        return;
    const BusyScope storing(isOwn ? "Enregistrement du Style..." : "Enregistrement du nouveau Style...");
    succeeded(base.transaction([&] {
        if (isOwn)
            return base.styles().update(id, *chosen);
        const auto added = base.styles().add(*chosen);
        return added ? assign(*added) : Outcome::failed(added.reason());
    }));
}

} // namespace

void ModifieApparenceArborescence(EditionForm &window)
{
    DocumentSession &document = window.document();
    const auto chosen = bAfficheApparenceArborescence(window.treeView().appearance());
    if (!chosen)
        return;
    const Outcome stored = document.base().appearances().store(document.id(), *chosen);
    if (succeeded(stored, "Erreur lors de la mise à jour d'informations sur l'arborescence"))
        window.treeView().setAppearance(*chosen);
}

void ModifieStyleNiveau(EditionForm &window)
{
    const BusyScope busy("Recherche du Style de l'élément sélectionné...");
    Base &base = window.document().base();
    const RecordId document = window.document().id();
    const RecordId node = window.document().currentNode();
    const auto record = base.documents().get(document);
    const auto style = base.niveaux().style(document, node);
    if (!succeeded(record) || !succeeded(style))
        return;
    const bool shared = *style == record->style || *style == fallbackStyle;
    editStyle(
        base, *style, shared, [&](RecordId own) { return base.niveaux().setStyle(document, node, own); });
}

void ModifieStyleDocument(EditionForm &window)
{
    Base &base = window.document().base();
    const auto record = base.documents().get(window.document().id());
    if (succeeded(record))
        editStyle(base, record->style, false,
            [&](RecordId own) { return base.documents().setStyle(record->id, own); });
}

} // namespace tarnel
