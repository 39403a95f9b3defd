#include "tarnel/core/bibliography/referenceentry.h"

#include "common/core/text.h"
#include "common/documents/bibliography/referencekeys.h"
#include "tarnel/core/bibliography/keys.h"
#include "tarnel/database/base.h"

namespace tarnel
{

namespace
{

Result<bool> keepsKey(
    Base &base, const ReferenceRecord &stored, const ReferenceRecord &entered, RecordId theme)
{
    // Authors that differ in letter case only are one row of their table.
    const QString before = keyWithoutLetter(stored.auteur, stored.annee);
    if (before.compare(keyWithoutLetter(entered.auteur, entered.annee), Qt::CaseInsensitive) != 0)
        return false;
    if (stored.theme == theme)
        return true;
    const Found other = base.references().find(theme, stored.reference);
    return other ? Result(!other->has_value()) : Result<bool>::failed(other.reason());
}

Result<QString> keyInTheme(Base &base, const ReferenceRecord &entered, RecordId theme)
{
    if (entered.id != 0) {
        const auto stored = base.references().get(entered.id);
        if (!stored)
            return Result<QString>::failed(stored.reason());
        const auto keeps = keepsKey(base, *stored, entered, theme);
        if (!keeps)
            return Result<QString>::failed(keeps.reason());
        if (*keeps)
            return stored->reference;
    }
    QString failure;
    const QString key = sGenereCleReference(entered.auteur, entered.annee, [&](const QString &candidate) {
        const Found other = base.references().find(theme, candidate, entered.id);
        if (!other)
            failure = other.reason();
        return other && other->has_value();
    });
    return failure.isEmpty() ? Result(key) : Result<QString>::failed(failure);
}

} // namespace

std::optional<ReferenceRefusal> referenceRefusal(const ReferenceRecord &entered)
{
    if (entered.titre.isEmpty())
        return { { ReferenceRefusal::Titre, "Vous devez saisir le Titre de la bibliographie" } };
    if (trimBlanks(entered.auteur).isEmpty())
        return { { ReferenceRefusal::Auteur,
            entered.norme ? "Vous devez saisir la Norme de la bibliographie"
                          : "Vous devez saisir l'Auteur de la bibliographie" } };
    if (trimBlanks(entered.themeLabel).isEmpty())
        return { { ReferenceRefusal::Theme, "Vous devez saisir le libellé du Thème" } };
    return {};
}

Result<QString> keyOfEntry(Base &base, const ReferenceRecord &entered)
{
    const Found theme = base.themes().find(entered.document, Domain::Bibliographie, entered.themeLabel);
    if (!theme)
        return Result<QString>::failed(theme.reason());
    return keyInTheme(base, entered, theme->value_or(0));
}

Respellings respellingsIn(const ReferenceRecord &entered, const ReferenceRecord &shown)
{
    static constexpr std::pair<Choice, QString ReferenceRecord::*> labels[] = {
        { Choice::Auteur, &ReferenceRecord::auteur },
        { Choice::Revue, &ReferenceRecord::revue },
        { Choice::Collection, &ReferenceRecord::edition },
        { Choice::Genre, &ReferenceRecord::genre },
        { Choice::Langue, &ReferenceRecord::langue },
        { Choice::ISBN, &ReferenceRecord::isbn },
    };
    Respellings respellings;
    for (const auto &[table, field] : labels)
        if (isRespelled(shown.*field, entered.*field))
            respellings.push_back({ table, entered.*field });
    return respellings;
}

Result<RecordId> saveReference(Base &base, ReferenceRecord entered, const Respellings &respellings)
{
    using Saved = Result<RecordId>;
    return base.transaction([&]() -> Saved {
        const auto theme = base.themes().add(entered.document, Domain::Bibliographie, entered.themeLabel);
        if (!theme)
            return Saved::failed(theme.reason());
        const auto key = keyInTheme(base, entered, theme->id);
        if (!key)
            return Saved::failed(key.reason());
        if (const Outcome respelled = storeRespellings(base, respellings); !respelled)
            return Saved::failed(respelled.reason());
        entered.theme = theme->id;
        entered.reference = *key;
        return addOrUpdate(base.references(), entered);
    });
}

} // namespace tarnel
