#include "tarnel/search/glossairesearchwindow.h"

#include "common/gui/devices/printing.h"
#include "common/gui/glossary/chercherglossaire.h"
#include "common/gui/windowparts/modeless.h"
#include "tarnel/core/glossary/termesearch.h"
#include "tarnel/core/labels.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/docwindow/workspace.h"
#include "tarnel/shared/themedtab.h"

#include <algorithm>

namespace tarnel
{

namespace
{

class GlossaireSearchWindow : public ChercherGlossaire
{
public:
    explicit GlossaireSearchWindow(Workspace &workspace);

private:
    std::optional<std::vector<RecordId>> findResults(const GlossaireCriteria &criteria) override;
    QString labelOf(RecordId id) const override { return m_found.value(id).label; }
    QString textOf(RecordId id) const override;
    void reveal(RecordId id) override;
    void printResults(const std::vector<RecordId> &ids, bool areAll) override;

    Base &base() const { return m_workspace.session().base(); }
    RecordId activeDocument() const { return m_workspace.activeWindow()->document().id(); }
    void followChange(RecordId document, Domain domain, RecordId element);
    void followActiveWindow();
    void refillLists();
    void refreshOne(RecordId id);
    void refreshAllOf(RecordId document);

    Workspace &m_workspace;
    QHash<RecordId, FoundTerme> m_found;
};

GlossaireSearchWindow::GlossaireSearchWindow(Workspace &workspace)
    : ChercherGlossaire(workspace.activeWindow()->window(),
        { .hasLangue = true,
            .startsEmpty = true,
            .sujetHelp = "Item de validation ou non pour une recherche sur les Sujets du Glossaire.",
            .definitionHelp
            = "Item de validation ou non pour une recherche sur les Définitions des Termes." })
    , m_workspace(workspace)
{
    connect(&workspace.session(), &Session::elementsChanged, this, &GlossaireSearchWindow::followChange);
    connect(&workspace.session(), &Session::documentDeleted, this, &GlossaireSearchWindow::refreshAllOf);
    connect(&workspace, &Workspace::activeWindowChanged, this, &GlossaireSearchWindow::followActiveWindow);
    refillLists();
}

void GlossaireSearchWindow::followChange(RecordId document, Domain domain, RecordId element)
{
    refillLists(); // references bring new languages too
    if (domain != Domain::Glossaire)
        return;
    if (element != 0)
        refreshOne(element);
    else
        refreshAllOf(document);
}

void GlossaireSearchWindow::followActiveWindow()
{
    if (m_workspace.activeWindow())
        refillLists();
    else
        delete this;
}

void GlossaireSearchWindow::refillLists()
{
    const auto sujets = base().themes().list(activeDocument(), Domain::Glossaire);
    const bool isRead = succeeded(sujets, "Chargement des Sujets de la base impossible.");
    setSujets(isRead ? inFrenchOrder(labelTexts(*sujets)) : QStringList());
    if (const auto langues = base().choices(Choice::Langue).list(); isRead && succeeded(langues))
        setLangues(inFrenchOrder(labelTexts(*langues)));
}

void GlossaireSearchWindow::refreshOne(RecordId id)
{
    if (!m_found.contains(id))
        return;
    const auto current = currentTerme(base(), id);
    const bool exists = succeeded(current) && current->has_value();
    if (exists)
        m_found[id] = **current;
    else
        m_found.remove(id);
    termeChanged(id, exists);
}

void GlossaireSearchWindow::refreshAllOf(RecordId document)
{
    if (std::ranges::find(m_found, document, &FoundTerme::document) == m_found.end())
        return;
    auto current = whileWaiting(
        {}, [&base = base(), document, found = m_found] { return currentTermes(base, document, found); });
    FoundTermes kept = succeeded(current) ? std::move(*current) : FoundTermes();
    m_found = std::move(kept.termes);
    setResults(std::move(kept.order));
}

std::optional<std::vector<RecordId>> GlossaireSearchWindow::findResults(const GlossaireCriteria &criteria)
{
    const QString progress = criteria.bySujet && criteria.sujet
        ? "Recherche en cours sur le Sujet : " + *criteria.sujet + "..."
        : "Recherche en cours...";
    setHelpLine(progress);
    auto found = whileWaiting(progress, [&base = base(), document = activeDocument(), criteria] {
        return findTermes(base, document, criteria);
    });
    setHelpLine({});
    if (!found) {
        ErrorReport("Annomalie lors de la recherche", found.reason());
        return {};
    }
    m_found = std::move(found->termes);
    return std::move(found->order);
}

QString GlossaireSearchWindow::textOf(RecordId id) const
{
    const auto terme = base().termes().get(id);
    return succeeded(terme) ? terme->definition : QString();
}

void GlossaireSearchWindow::reveal(RecordId id)
{
    if (m_found.value(id).document == activeDocument())
        m_workspace.activeWindow()->tab(Domain::Glossaire)->showUnlessTyping(id);
}

void GlossaireSearchWindow::printResults(const std::vector<RecordId> &ids, bool areAll)
{
    const auto text = whileWaiting(
        {}, [&base = base(), ids, areAll] { return printedTermes(base, ids, areAll ? "\n\n" : "\n"); });
    if (text)
        printPassages([&] { return Impression{ { *text } }; }, windowTitle(), this);
    else
        ErrorReport("Erreur de récupération des données, impression impossible", text.reason());
}

} // namespace

void showGlossaireSearch(Workspace &workspace)
{
    auto *window = workspace.activeWindow()->window()->findChild<QDialog *>("ChercherGlossaire");
    showModeless(window ? window : new GlossaireSearchWindow(workspace));
}

} // namespace tarnel
