#include "tarnel/core/bibliography/storedmodeles.h"

#include "tarnel/database/base.h"

namespace tarnel
{

namespace
{

// A model leaves the settings only once the base has it, so that a failed one is tried again next time.
Outcome moveModeles(Base &base, IniFile &settings)
{
    const int count = ModeleSettings::count(settings);
    Outcome outcome = Outcome::done();
    for (int number = count; number >= 1; --number) {
        const auto modele = ModeleSettings::read(settings, number);
        if (!modele || modele->name.isEmpty())
            continue;
        const QString name = modele->name == modeleNonDefini ? modele->name + '_' : modele->name;
        if (const auto stored = base.modeles().store(name, modele->text))
            ModeleSettings::write(settings, number, {});
        else
            outcome = Outcome::failed(stored.reason());
    }
    if (count > 0 && outcome)
        ModeleSettings::setCount(settings, 0);
    return outcome;
}

} // namespace

Outcome InitModelesBiblio(Base &base, IniFile &settings)
{
    const Outcome moved = moveModeles(base, settings);
    const Outcome added = AjouteModelesParDefaut(base);
    return moved ? added : moved;
}

Outcome AjouteModelesParDefaut(Base &base)
{
    const Result<Labels> present = base.modeles().list();
    if (present && !present->empty())
        return Outcome::done();
    const Outcome added = !present ? Outcome::failed(present.reason()) : base.transaction([&] {
        for (const NamedModele &modele : defaultModeles())
            if (const auto stored = base.modeles().store(modele.name, modele.text); !stored)
                return Outcome::failed(stored.reason());
        return Outcome::done();
    });
    return added ? added
                 : Outcome::failed(
                     "Erreur lors de l'ajout des modèles bibliographiques par défaut.\n\n" + added.reason());
}

Result<ModelesReference> readModeles(Base &base)
{
    const auto rows = base.modeles().all();
    if (!rows)
        return Result<ModelesReference>::failed(rows.reason());
    std::vector<NamedModele> modeles;
    for (const ModeleRecord &row : *rows)
        modeles.push_back({ row.nom, row.texte });
    return ModelesReference(modeles);
}

} // namespace tarnel
