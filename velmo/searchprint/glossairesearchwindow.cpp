#include "velmo/searchprint/glossairesearchwindow.h"

#include "common/core/host.h"
#include "common/documents/glossary/glossaireprint.h"
#include "common/documents/lookup.h"
#include "common/gui/devices/printing.h"
#include "common/gui/glossary/chercherglossaire.h"
#include "common/gui/windowparts/modeless.h"

namespace velmo
{

namespace
{

class GlossaireSearchWindow : public ChercherGlossaire
{
public:
    GlossaireSearchWindow(
        const GlossaireDocument &glossaire, QWidget &owner, std::function<void(RecordId)> reveal);

private:
    std::optional<std::vector<RecordId>> findResults(const GlossaireCriteria &criteria) override
    {
        return findTermes(m_glossaire, criteria);
    }
    QString labelOf(RecordId id) const override { return termeLabel(m_glossaire.terme(id)); }
    QString textOf(RecordId id) const override { return AfficheTermeDansTexte(m_glossaire.terme(id)); }
    void reveal(RecordId id) override { m_reveal(id); }
    void printResults(const std::vector<RecordId> &ids, bool areAll) override;

    const GlossaireDocument &m_glossaire;
    std::function<void(RecordId)> m_reveal;
};

GlossaireSearchWindow::GlossaireSearchWindow(
    const GlossaireDocument &glossaire, QWidget &owner, std::function<void(RecordId)> reveal)
    : ChercherGlossaire(owner.window(), {})
    , m_glossaire(glossaire)
    , m_reveal(std::move(reveal))
{
    connect(&owner, &QObject::destroyed, this, [this] { delete this; });
    const auto refillSujets = [this] { setSujets(m_glossaire.sujets()); };
    const auto follow = [this](RecordId id) { termeChanged(id, m_glossaire.contains(id)); };
    connect(&glossaire, &GlossaireDocument::sujetsChanged, this, refillSujets);
    connect(&glossaire, &GlossaireDocument::termeChanged, this, follow);
    connect(&glossaire, &GlossaireDocument::termeRemoved, this, follow);
    connect(&glossaire, &GlossaireDocument::reset, this, [this, refillSujets] {
        refillSujets();
        setResults(sortedTermes(m_glossaire, results()));
    });
    refillSujets();
}

void GlossaireSearchWindow::printResults(const std::vector<RecordId> &ids, bool)
{
    const std::vector<TermeGlossaire> termes = chosenTermes(m_glossaire, ids);
    printPassages([&] { return Impression{ { foundTermesText(termes) } }; }, windowTitle(), this);
}

} // namespace

void showGlossaireSearch(
    const GlossaireDocument &glossaire, QWidget &owner, std::function<void(RecordId)> reveal)
{
    if (glossaire.isEmpty())
        return InfoMessage("Recherche impossible aucun Terme dans la base");
    const BusyScope busy;
    auto *window = owner.window()->findChild<QDialog *>("ChercherGlossaire");
    showModeless(window ? window : new GlossaireSearchWindow(glossaire, owner, std::move(reveal)));
}

} // namespace velmo
