#include "tarnel/bibliography/modeleeditor.h"

#include "common/core/host.h"
#include "tarnel/core/bibliography/storedmodeles.h"
#include "tarnel/core/session.h"
#include "tarnel/core/succeeded.h"

namespace tarnel
{

namespace
{

constexpr int maxModeleLength = 255;

const QStringList offeredItems{ "<REF>", "<REF3>", "<AUTEURS>", "<TITRE>", "<REVUE>", "<COLL./EDIT.>",
    "<PAYS/VILLE>", "<VOLUME>", "<MOIS/JOUR>", "<PAGES>", "<TOME>", "<ANNEE>", "<NBRE_PAGES>", "<NBRE_TOMES>",
    "<GENRE>", "<LANGUE>", "<ISBN>", "<NOTES>" };

class ModeleEditor : public ModeleBiblio
{
public:
    explicit ModeleEditor(Session &session)
        : ModeleBiblio(offeredItems, maxModeleLength)
        , m_base(session.base())
    {
        connect(this, &ModeleBiblio::modelesChanged, &session, &Session::modelesChanged);
        succeeded(change([] { return Outcome::done(); })); // only reads the models
        showModele(m_modeles.names().value(0));
    }

    // "Fermer", Esc and the window's own button.
    void reject() override
    {
        if (mayReplaceText())
            ModeleBiblio::reject();
    }

private:
    const ModelesReference &modeles() const override { return m_modeles; }

    // One transaction, after which the base is never without a model.
    Outcome change(const std::function<Outcome()> &apply)
    {
        const BusyScope busy;
        const auto modeles = m_base.transaction([&] {
            Outcome outcome = apply();
            if (outcome)
                outcome = AjouteModelesParDefaut(m_base);
            return outcome ? readModeles(m_base) : Result<ModelesReference>::failed(outcome.reason());
        });
        if (!modeles)
            return Outcome::failed(modeles.reason());
        m_modeles = *modeles;
        return Outcome::done();
    }

    Outcome changeRow(const QString &name, const std::function<Outcome(RecordId)> &apply)
    {
        return change([&] {
            const Found row = m_base.modeles().find(name);
            if (!row)
                return Outcome::failed(row.reason());
            return *row
                ? apply(**row)
                : Outcome::failed("Récupération de l'identifiant du modèle <" + name + ">  impossible !?");
        });
    }

    Outcome store(const QString &name, const QString &text) override
    {
        return change([&] {
            const auto stored = m_base.modeles().store(name, text);
            return stored ? Outcome::done() : Outcome::failed(stored.reason());
        });
    }

    Outcome rename(const QString &from, const QString &to) override
    {
        return changeRow(from, [&](RecordId row) { return m_base.modeles().rename(row, to); });
    }

    Outcome remove(const QString &name) override
    {
        return changeRow(name, [&](RecordId row) { return m_base.modeles().remove(row); });
    }

    // "Non défini" stands among the models in the export window.
    static bool isFree(const QString &name, const QStringList &taken)
    {
        if (name != modeleNonDefini && !taken.contains(name, Qt::CaseInsensitive))
            return true;
        InfoMessage(alreadyThere(name) + " Donnez un autre libellé");
        return false;
    }

    bool acceptsNewName(const QString &name) override { return isFree(name, m_modeles.names()); }

    bool acceptsRenaming(const QString &name) override
    {
        QStringList others = m_modeles.names();
        others.removeOne(current());
        return isFree(name, others);
    }

    bool mayDropTypedText() override
    {
        return confirmed("Le texte du modèle <" + current()
                + "> n'est pas enregistré et sera perdu.\nSouhaitez-vous tout de même continuer ?",
            Answer::No);
    }

    Base &m_base;
    ModelesReference m_modeles{ std::vector<NamedModele>() };
};

} // namespace

std::unique_ptr<ModeleBiblio> newModeleEditor(Session &session)
{
    return std::make_unique<ModeleEditor>(session);
}

} // namespace tarnel
