#include "tarnel/shell/mainform.h"

#include "common/core/host.h"
#include "common/core/settings.h"
#include "common/gui/windowparts/menukeys.h"
#include "common/gui/windowparts/recentfilesmenu.h"
#include "common/gui/windowparts/statuspanels.h"
#include "common/gui/windowparts/windowtitle.h"
#include "tarnel/shell/basecommands.h"
#include "tarnel/shell/commandtable.h"
#include "tarnel/shell/toolbars.h"
#include "ui_mainform.h"

#include <QCloseEvent>
#include <QFileInfo>

namespace tarnel
{

namespace
{

constexpr QSize smallestArea(650, 340); // fits a small screen with large texts
constexpr int widestTitle = 400; // of a Document in the window list

std::unique_ptr<Ui::MainForm> setUp(QMainWindow *window)
{
    auto ui = std::make_unique<Ui::MainForm>();
    ui->setupUi(window);
    return ui;
}

// A failure does not keep the other titles and units from being stored.
bool storeSilently(const Workspace &workspace)
{
    bool allStored = true;
    for (const EditionForm *window : workspace.windows()) {
        allStored = window->treeView().finishTitle() && allStored;
        allStored = window->document().storeUnit() && allStored;
    }
    return allStored;
}

} // namespace

MainForm::MainForm(Session &session)
    : m_ui(setUp(this))
    , m_session(session)
    , m_workspace(session, *m_ui->Documents)
    , m_commands(m_workspace)
    , m_general(new ToolbarGeneral(this))
    , m_tools(new ToolbarDocument(this))
    , m_place(this, "Options")
{
    m_ui->Documents->setMinimumSize(smallestArea);
    addToolBar(m_general);
    addToolBarBreak();
    addToolBar(m_tools);
    InitPanelAide(m_ui->PanelAide);
    setUpCommands();
    addRecentBases();

    connect(&session, &Session::baseOpened, this, &MainForm::showCaption);
    connect(&session, &Session::baseClosed, this, &MainForm::showCaption);
    connect(&session, &Session::optionsChanged, this, [this] { m_place.save(); });
    connect(&session, &Session::recentBasesChanged, this, &MainForm::showRecentBases);
    connect(&m_workspace, &Workspace::windowOpened, this, &MainForm::addContextMenus);
    connect(&m_workspace, &Workspace::activeWindowChanged, this, &MainForm::showMenusOfWindow);
    connect(&m_workspace, &Workspace::commandsChanged, this, &MainForm::showMenusOfTab);
    connect(m_ui->MenuAffichage, &QMenu::aboutToShow, this, &MainForm::listWindows);
    showRecentBases();
    showMenusOfWindow();
    showMenusOfTab();

    m_place.fitScreen();
    if (session.options().restorePlace)
        m_place.restore();
    m_place.restoreState();
    // The keys of the clipboard and of undo stay with the control that has the focus.
    reserveMenuKeys(this, { m_ui->MenuEditionInitialiser, m_ui->MenuEditionRemplacer });
}

MainForm::~MainForm() = default;

void MainForm::addRecentBases()
{
    for (int rank = 1; rank <= Session::recentSlots; ++rank) {
        auto *entry = new QAction(this);
        entry->setObjectName("MenuAncienFichier" + QString::number(rank));
        m_commands.bind(entry, [this, entry] { OuvreAncienFichier(m_workspace, entry->data().toString()); });
        m_recentBases << entry;
    }
    m_ui->MenuBase->insertActions(m_ui->MenuBaseQuitter, m_recentBases);
    m_recentSeparator = m_ui->MenuBase->insertSeparator(m_ui->MenuBaseQuitter);
    m_recentSeparator->setObjectName("MenuSeparateurAncienFichier");
}

void MainForm::setUpCommands()
{
    // What no command is bound to stays disabled.
    for (QAction *action :
        findChildren<QAction *>(Qt::FindDirectChildrenOnly) + m_general->actions() + m_tools->actions())
        action->setEnabled(false);
    bindCommands(m_commands, { *m_ui, *m_general, *m_tools, m_workspace });
    m_commands.bind(m_ui->MenuBaseQuitter, [this] { close(); });
    m_commands.update();
}

void MainForm::addContextMenus(EditionForm &window)
{
    const auto popUp = [this](QMenu *menu) {
        return [this, menu](const QPoint &place) {
            m_commands.update();
            menu->popup(place);
        };
    };
    connect(&window, &EditionForm::treeMenuRequested, this, popUp(m_ui->MenuArborescence));
    connect(&window, &EditionForm::textMenuRequested, this, popUp(m_ui->MenuUniteTextuelle));
    connect(&window, &EditionForm::elementMenuRequested, this, popUp(m_ui->MenuContexte));
}

void MainForm::showCaption()
{
    const QString name = QFileInfo(m_session.databasePath()).baseName();
    setWindowTitle(m_session.IsBaseOpen() ? "Tarnel : " + literalTitle(name) : "Tarnel");
}

void MainForm::showRecentBases()
{
    MajMenuFichierOuvert(m_recentBases, m_recentSeparator, m_session.recentBases());
}

// There is one menu bar. Without a Document window it has fewer entries, and the Zozi menu stands in it
// instead of Domaine.
void MainForm::showMenusOfWindow()
{
    const Ui::MainForm &ui = *m_ui;
    const bool hasWindow = m_workspace.activeWindow();
    for (QAction *action :
        { ui.MenuBaseSauverSous, ui.MenuDocumentFermer, ui.MenuDocumentSupprimer, ui.MenuDocumentProprietes,
            ui.MenuDomaine->menuAction(), ui.MenuDomaineImporter->menuAction(), ui.MenuDomaineExporterMemo,
            ui.MenuDomaineMemoLstRef, ui.MenuDomaineMemoComparer, ui.MenuEdition->menuAction(),
            ui.MenuAffichageCascade, ui.MenuAffichageMosaique, ui.MenuAffichageIcone })
        action->setVisible(hasWindow);
    ui.MenuDomaineImportRTF->setVisible(!hasWindow);
    if (hasWindow)
        ui.MenuBar->removeAction(ui.MenuDomaineMemo->menuAction());
    else
        ui.MenuBar->insertAction(ui.MenuDomaine->menuAction(), ui.MenuDomaineMemo->menuAction());

    const QKeySequence open("Ctrl+O");
    ui.MenuBaseOuvrir->setShortcut(hasWindow ? QKeySequence() : open);
    ui.MenuDocumentOuvrir->setShortcut(hasWindow ? open : QKeySequence());
    ui.MenuAideInfosSysteme->setText(
        hasWindow ? "&Informations sur le système" : "&Informations sur le système...");
    m_tools->setVisible(hasWindow);
}

void MainForm::showMenusOfTab()
{
    const EditionForm *window = m_workspace.activeWindow();
    const bool onMemo = window && window->domain() == Domain::Zozi;
    m_ui->MenuDomaineMemo->menuAction()->setEnabled(onMemo || !window);
    m_ui->MenuArborescence->menuAction()->setVisible(onMemo);
    m_ui->MenuUniteTextuelle->menuAction()->setVisible(onMemo);
}

void MainForm::listWindows()
{
    qDeleteAll(std::exchange(m_windowList, {}));
    for (EditionForm *window : m_workspace.windows()) {
        const QString title
            = fontMetrics().elidedText(window->document().caption(), Qt::ElideMiddle, widestTitle);
        QAction *entry = m_ui->MenuAffichage->addAction(QString("&%1 %2").arg(
            QString::number(m_windowList.size() + 1), QString(title).replace('&', "&&")));
        entry->setObjectName("MenuAffichageFenetre_" + QString::number(window->document().id()));
        entry->setCheckable(true);
        entry->setChecked(window == m_workspace.activeWindow());
        connect(entry, &QAction::triggered, window, [this, window] { m_workspace.activate(*window); });
        m_windowList << entry;
    }
}

void MainForm::saveSettings()
{
    m_place.save();
    m_session.saveSettings();
}

bool MainForm::prepareSessionEnd(bool mayAsk)
{
    const bool secured = mayAsk ? m_workspace.mayCloseAll() : storeSilently(m_workspace);
    m_session.rememberPlace(m_workspace.lastPlace());
    m_place.save();
    std::ignore = m_session.settings().save(); // no message box for these may hold up the logout
    return secured;
}

void MainForm::closeEvent(QCloseEvent *event)
{
    const BusyScope busy("Arrêt du programme...");
    event->setAccepted(!isWorkRunning() && FermeBaseCourante(m_workspace));
    if (event->isAccepted())
        saveSettings();
}

} // namespace tarnel
