#include "tarnel/core/glossary/termeentry.h"

#include "tarnel/database/base.h"

namespace tarnel
{

namespace
{

Result<bool> isDuplicate(Base &base, const TermeRecord &entered)
{
    const Found sujet = base.themes().find(entered.document, Domain::Glossaire, entered.themeLabel);
    if (!sujet)
        return Result<bool>::failed(sujet.reason());
    if (!*sujet)
        return false;
    if (entered.id != 0) {
        const auto stored = base.termes().get(entered.id);
        if (!stored)
            return Result<bool>::failed(stored.reason());
        if (stored->theme == **sujet)
            return false;
    }
    const Found twin = base.termes().find(**sujet, entered.terme);
    return twin ? Result(twin->has_value()) : Result<bool>::failed(twin.reason());
}

} // namespace

Result<std::optional<TermeRefusal>> termeRefusal(Base &base, const TermeRecord &entered)
{
    std::optional<TermeRefusal> refusal;
    if (entered.terme.isEmpty())
        refusal = { TermeRefusal::Terme, "Vous devez saisir le libellé du Terme pour effectuer un ajout" };
    else if (entered.themeLabel.isEmpty())
        refusal = { TermeRefusal::Sujet, "Vous devez saisir le libellé du Sujet pour effectuer un ajout" };
    else if (const Result<bool> duplicate = isDuplicate(base, entered); !duplicate)
        return Result<std::optional<TermeRefusal>>::failed(duplicate.reason());
    else if (*duplicate)
        refusal = { TermeRefusal::Terme, "Ajout impossible, le terme est déjà existant." };
    return refusal;
}

Result<RecordId> saveTerme(Base &base, TermeRecord entered, const Respellings &respellings)
{
    return base.transaction([&] {
        const auto sujet = base.themes().add(entered.document, Domain::Glossaire, entered.themeLabel);
        if (!sujet)
            return Result<RecordId>::failed(sujet.reason());
        if (const Outcome respelled = storeRespellings(base, respellings); !respelled)
            return Result<RecordId>::failed(respelled.reason());
        entered.theme = sujet->id;
        return addOrUpdate(base.termes(), entered);
    });
}

} // namespace tarnel
