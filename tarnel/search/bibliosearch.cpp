#include "tarnel/search/bibliosearch.h"

#include "common/gui/bibliography/exporterbibform.h"
#include "common/gui/windowparts/modeless.h"
#include "tarnel/bibliography/biblioexchange.h"
#include "tarnel/bibliography/bibliotab.h"
#include "tarnel/core/bibliography/bibliostyle.h"
#include "tarnel/core/bibliography/storedbiblio.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/docwindow/workspace.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialog>

namespace tarnel
{

namespace
{

BiblioTab *biblioTabOf(const EditionForm &window)
{
    return qobject_cast<BiblioTab *>(window.tab(Domain::Bibliographie));
}

// Passes the changes of every open Document on to the search window.
void followChanges(Session &session, StoredBiblio &source)
{
    QObject::connect(
        &session, &Session::elementsChanged, &source, [&source](RecordId, Domain domain, RecordId element) {
            if (domain != Domain::Bibliographie)
                return;
            if (element != 0)
                emit source.referenceChanged(element);
            else
                emit source.reset();
        });
    QObject::connect(&session, &Session::documentDeleted, &source, &BiblioSource::reset);
    QObject::connect(&session, &Session::labelsRespelled, &source, &BiblioSource::reset);
}

} // namespace

BiblioSearch::BiblioSearch(Workspace &workspace)
    : QObject(&workspace)
    , m_workspace(workspace)
{
    connect(&workspace, &Workspace::windowOpened, this, [this](EditionForm &window) {
        connect(biblioTabOf(window), &BiblioTab::searchRequested, this, [this, &window] { show(window); });
    });
}

void BiblioSearch::show(EditionForm &asking)
{
    if (QDialog *open = findBiblioSearch(*asking.window()))
        return showModeless(open);

    auto owned = std::make_unique<StoredBiblio>(m_workspace.session().base(), asking.document().id());
    StoredBiblio *source = owned.get();
    QDialog *window = newBiblioSearch(context(std::move(owned)), *asking.window());
    auto *themes = window->findChild<QComboBox *>("LesThemes");
    themes->setEnabled(true); // until its box is first clicked
    auto *check = window->findChild<QCheckBox *>("CheckTheme");
    connect(themes, &QComboBox::activated, check, [check] { check->setChecked(true); });
    followChanges(m_workspace.session(), *source);
    connect(&m_workspace, &Workspace::activeWindowChanged, window, [this, window, source] {
        if (const EditionForm *active = m_workspace.activeWindow())
            source->setDocument(active->document().id());
        else
            delete window;
    });
    showModeless(window);
}

BiblioSearchContext BiblioSearch::context(std::unique_ptr<BiblioSource> source)
{
    return {
        .source = std::move(source),
        .style = biblioStyle.references,
        .wording = {
            { "TitreRecherche", "Label2" },
            { "TitreResultat", "Label3" },
            { "TitreColonnes", "Label1", "Réferences           :          Thèmes" },
            { "Separation", "Line1" },
            { .control = "Annuler", .text = "Fermer" },
        },
        .emptiesResultsFirst = true,
        .ticks = m_ticks,
        .keepTicks = [this](const BiblioSearchContext::Ticks &ticks) { m_ticks = ticks; },
        .resultChosen = [this](RecordId reference) { showInTab(reference); },
        .exportResults = [this](const BiblioSource &found, const std::vector<RecordId> &results) {
            exportBiblioResults(found, biblioExportContext(m_workspace.session()), results);
        },
    };
}

void BiblioSearch::showInTab(RecordId reference) const
{
    const EditionForm &window = *m_workspace.activeWindow();
    const auto record = m_workspace.session().base().references().get(reference);
    if (succeeded(record) && record->document == window.document().id())
        window.tab(Domain::Bibliographie)->showUnlessTyping(reference);
}

} // namespace tarnel
