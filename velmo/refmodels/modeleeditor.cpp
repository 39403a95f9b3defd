#include "velmo/refmodels/modeleeditor.h"

#include "common/core/host.h"
#include "velmo/core/session.h"

namespace velmo
{

namespace
{

constexpr int maxModeleLength = 256;

bool isNameAllowed(const QString &name)
{
    if (ModelesReference::isNameAllowed(name))
        return true;
    InfoMessage("Le nom <" + name + "> n'est pas permis : un modèle ne peut ni s'appeler \"" + modeleNonDefini
        + "\", ni avoir le caractère \"|\" dans son nom.");
    return false;
}

class ModeleEditor : public ModeleBiblio
{
public:
    explicit ModeleEditor(Session &session)
        : ModeleBiblio(itemTags(), maxModeleLength)
        , m_session(session)
    {
        showModele(session.modeles().firstStored());
    }

    // "Fermer", Esc and the window's own button. With an empty model references print as blank lines, so only
    // "Enregistrer modèle" stores one.
    void reject() override
    {
        if (!typedText().isEmpty() && isTyped() && !saveText())
            return;
        QDialog::reject();
        m_session.saveSettings();
    }

private:
    const ModelesReference &modeles() const override { return m_session.modeles(); }

    Outcome change(const std::function<void(ModelesReference &)> &apply, const QString &oldName = {},
        const QString &newName = {})
    {
        ModelesReference changed = modeles();
        apply(changed);
        Options options = m_session.options(); // which know the model of the last export by its place
        const QString exported = modeles().names().value(options.indexExport);
        const auto place = changed.names().indexOf(exported == oldName ? newName : exported);
        options.indexExport = std::max(0, int(place));
        m_session.setOptions(options);
        m_session.setModeles(changed);
        return Outcome::done();
    }

    Outcome store(const QString &name, const QString &text) override
    {
        return change([&](ModelesReference &modeles) { modeles.set(name, text); });
    }

    Outcome rename(const QString &from, const QString &to) override
    {
        const BusyScope busy;
        if (BiblioDocument *biblio = m_session.biblio())
            biblio->renameModele(from, to);
        return change([&](ModelesReference &modeles) { modeles.rename(from, to); }, from, to);
    }

    Outcome remove(const QString &name) override
    {
        return change([&](ModelesReference &modeles) { modeles.remove(name); });
    }

    bool acceptsNewText() override
    {
        if (typedText().isEmpty())
            InfoMessage("Texte du modèle vide, enregistrement impossible");
        return !typedText().isEmpty();
    }

    bool acceptsNewName(const QString &name) override
    {
        return isNameAllowed(name)
            && (!modeles().contains(name)
                || confirmed(
                    alreadyThere(name) + " Souhaitez-vous supprimez le modèle existant ?", Answer::No));
    }

    bool acceptsRenaming(const QString &name) override
    {
        if (!modeles().contains(name))
            return isNameAllowed(name);
        InfoMessage(alreadyThere(name));
        return false;
    }

    bool mayDropTypedText() override { return confirmed(pendingEntryQuestion, Answer::No); }

    Session &m_session;
};

} // namespace

std::unique_ptr<ModeleBiblio> newModeleEditor(Session &session)
{
    return std::make_unique<ModeleEditor>(session);
}

void EditeModelesBiblio(Session &session)
{
    ModeleEditor(session).exec();
}

} // namespace velmo
