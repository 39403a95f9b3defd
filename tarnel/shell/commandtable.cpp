#include "tarnel/shell/commandtable.h"

#include "common/gui/help/helpwindow.h"
#include "common/gui/windowparts/editcommands.h"
#include "common/gui/windows/systeminfowindow.h"
#include "common/gui/windows/voirdata.h"
#include "tarnel/bibliography/biblioexchange.h"
#include "tarnel/bibliography/bibliotab.h"
#include "tarnel/bibliography/modeleeditor.h"
#include "tarnel/core/unavailable.h"
#include "tarnel/docwindow/elementclipboard.h"
#include "tarnel/docwindow/references/followreference.h"
#include "tarnel/docwindow/text/formatcommands.h"
#include "tarnel/docwindow/text/unitcommands.h"
#include "tarnel/docwindow/text/uniteditor.h"
#include "tarnel/docwindow/tree/clipboardcommands.h"
#include "tarnel/docwindow/tree/stylecommands.h"
#include "tarnel/docwindow/tree/treecommands.h"
#include "tarnel/docwindow/workspace.h"
#include "tarnel/exchange/compareform.h"
#include "tarnel/exchange/exportcommands.h"
#include "tarnel/exchange/importcommands.h"
#include "tarnel/glossary/glossairetab.h"
#include "tarnel/media/mediatab.h"
#include "tarnel/media/player/movieplayer.h"
#include "tarnel/search/bibliosearch.h"
#include "tarnel/search/findform.h"
#include "tarnel/search/glossairesearchwindow.h"
#include "tarnel/search/textcheckform.h"
#include "tarnel/shell/basecommands.h"
#include "tarnel/shell/commands.h"
#include "tarnel/shell/dialogs/infosform.h"
#include "tarnel/shell/dialogs/preferencesform.h"
#include "tarnel/shell/dialogs/statform.h"
#include "tarnel/shell/documentcommands.h"
#include "tarnel/shell/toolbars.h"
#include "ui_mainform.h"

#include <QClipboard>
#include <QGuiApplication>

namespace tarnel
{

namespace
{

Commands::WindowTest onTab(Domain domain)
{
    return [domain](EditionForm &window) { return window.domain() == domain; };
}

// The tree is in front and has a current node.
bool onNode(EditionForm &window)
{
    return window.domain() == Domain::Zozi && window.document().currentNode() != noNode;
}

// Its text can be edited.
bool onText(EditionForm &window)
{
    return window.domain() == Domain::Zozi && window.document().isEditable();
}

void bindBase(Commands &commands, const Actions &actions)
{
    const auto &[menus, general, tools, workspace] = actions;
    const auto open = [&session = workspace.session()] { return session.IsBaseOpen(); };
    const auto closed = std::not_fn(open);
    for (QAction *action : { menus.MenuBaseNouvelle, general.nouvelle })
        commands.bindWorkspace(action, CreeNouvelleBase, closed);
    for (QAction *action : { menus.MenuBaseOuvrir, general.ouvrir })
        commands.bindWorkspace(action, SelectionneBase, closed);
    commands.bindWorkspace(menus.MenuBaseFermer, FermeBaseCourante, open);
    commands.bindWorkspace(menus.MenuBaseSauverSous, EnregistreBaseSous, open);
    commands.bind(general.imprimer, tellUnavailable);
}

void bindDocument(Commands &commands, const Actions &actions)
{
    const Ui::MainForm &menus = actions.menus;
    Workspace &workspace = actions.workspace;
    const Session &session = workspace.session();
    commands.bindWorkspace(
        menus.MenuDocumentNouveau, NouveauDocument, [&session] { return session.IsBaseOpen(); });
    commands.bindWorkspace(
        menus.MenuDocumentOuvrir, OpenDocumentFromList, [&session] { return session.hasDocuments(); });
    commands.bindWindow(menus.MenuDocumentFermer,
        [&workspace](EditionForm &window) { workspace.FermeFenetreEdition(window); });
    commands.bindWindow(menus.MenuDocumentSupprimer, bSupprimeDocument);
    commands.bindWindow(menus.MenuDocumentProprietes, AfficheProprietesDocument);
}

void bindDomainMenus(Commands &commands, const Actions &actions)
{
    const Ui::MainForm &menus = actions.menus;
    commands.enableWhen(menus.MenuDomaineBibliographie->menuAction(), onTab(Domain::Bibliographie));
    commands.enableWhen(menus.MenuDomaineGlossaire->menuAction(), onTab(Domain::Glossaire));
    commands.enableWhen(menus.MenuUniteTextuelle->menuAction(), onNode);
    // Media have no export yet, and nothing else stands in their menus.
    for (QMenu *menu :
        { menus.MenuDomaineImage, menus.MenuDomaineSon, menus.MenuDomaineFilm, menus.MenuDomaineFichier })
        menu->menuAction()->setVisible(false);
    for (QAction *action : { menus.MenuDomaineImageExporter, menus.MenuDomaineSonExporter,
             menus.MenuDomaineFilmExporter, menus.MenuDomaineFichierExporter })
        commands.bind(action, tellUnavailable);
}

void bindTreeClipboards(Commands &commands, const Actions &actions)
{
    Workspace &workspace = actions.workspace;
    commands.bindWindow(
        actions.menus.MenuArborescenceCopierArbre,
        [&workspace](EditionForm &window) { copySubTree(workspace, window); }, canCopySubTree);
    commands.bindWindow(
        actions.menus.MenuArborescenceCollerArbre,
        [&workspace](EditionForm &window) { PasteSubTree(workspace, window); },
        [&workspace](EditionForm &) { return !workspace.hierarchyClipboard().isEmpty(); });
    QObject::connect(&workspace, &Workspace::windowOpened, &commands, [&](EditionForm &window) {
        QObject::connect(&window.treeView(), &TreeView::clipboardKeyPressed, &commands,
            [&](Qt::Key key, bool withControl) {
                TreeCutCopyPaste(workspace, window, key, withControl);
                commands.update();
            });
    });
}

void bindTree(Commands &commands, const Actions &actions)
{
    const Ui::MainForm &menus = actions.menus;
    const auto bindAdd = [&commands](QAction *action, NodeKind kind, Place place) {
        commands.bindWindow(
            action, [=](EditionForm &window) { AjouteNiveau(window, kind, place); },
            place == Place::After ? onTab(Domain::Zozi) : onNode);
    };
    bindAdd(menus.MenuArborescenceNoeudInsert, NodeKind::Noeud, Place::Before);
    bindAdd(menus.MenuArborescenceNoeud, NodeKind::Noeud, Place::After);
    bindAdd(menus.MenuArborescenceNoeudEnfant, NodeKind::Noeud, Place::LastChild);
    bindAdd(menus.MenuArborescenceFeuilleInsert, NodeKind::Feuille, Place::Before);
    bindAdd(menus.MenuArborescenceFeuille, NodeKind::Feuille, Place::After);
    bindAdd(menus.MenuArborescenceFeuilleEnfant, NodeKind::Feuille, Place::LastChild);
    commands.bindWindow(menus.MenuArborescenceConvertir, ConvertitNiveau, onTab(Domain::Zozi));
    commands.bindWindow(menus.MenuArborescenceVerification, VerifieArborescence, onTab(Domain::Zozi));
    commands.bindWindow(menus.MenuArborescenceSupprimer, SupprimeNodeTerminal, onNode);
    commands.bindWindow(menus.MenuArborescenceSupprimerArbre, SupprimeSousArborescence,
        [](EditionForm &window) { return !window.document().tree().isEmpty(); });
    commands.bindWindow(menus.MenuArborescenceApparence, ModifieApparenceArborescence, onNode);
    commands.bindWindow(menus.MenuUniteTextuelleStyle, ModifieStyleNiveau, onNode);
    commands.bindWindow(menus.MenuUniteTextuelleStyleDefaut, ModifieStyleDocument);
    commands.bindWindow(actions.tools.trierAZ, sortChildren, onTab(Domain::Zozi));
    bindTreeClipboards(commands, actions);
}

// A command that changes the text.
void bindChange(Commands &commands, QAction *action, const std::function<void(EditionForm &)> &change)
{
    const auto changeUnlessResting = [change](EditionForm &window) {
        if (window.editor().takesCommand())
            change(window);
    };
    commands.bindWindow(action, changeUnlessResting, onText);
}

void bindFormatButtons(Commands &commands, const ToolbarDocument &tools)
{
    const auto bindEffect = [&commands](QAction *button, Effect effect) {
        bindChange(commands, button, [effect](EditionForm &window) { toggleEffect(window, effect); });
        commands.checkWhen(button, [effect](EditionForm &window) { return hasEffect(window, effect); });
    };
    bindEffect(tools.gras, &PartialStyle::gras);
    bindEffect(tools.italique, &PartialStyle::italique);
    bindEffect(tools.souligner, &PartialStyle::souligne);
    bindEffect(tools.barrer, &PartialStyle::barre);
    const auto bindAlignment = [&commands](QAction *button, Qt::Alignment side) {
        bindChange(commands, button, [side](EditionForm &window) { AligneParagraphe(window, side); });
        commands.checkWhen(button, [side](EditionForm &window) { return isAligned(window, side); });
    };
    bindAlignment(tools.gauche, Qt::AlignLeft);
    bindAlignment(tools.centrer, Qt::AlignHCenter);
    bindAlignment(tools.droite, Qt::AlignRight);
    bindChange(commands, tools.police, FormateCaracteres);
    bindChange(commands, tools.tabulation, FormateTabulations);
}

void bindText(Commands &commands, const Actions &actions)
{
    const Ui::MainForm &menus = actions.menus;
    bindChange(commands, menus.MenuUniteTextuelleFormatCaracteres, FormateCaracteres);
    bindChange(commands, menus.MenuUniteTextuelleFormatParagraphe, FormateParagraphe);
    bindChange(commands, menus.MenuUniteTextuelleFormatTabulation, FormateTabulations);
    bindChange(commands, menus.MenuUniteTextuelleMarges, formatMargins);
    bindChange(commands, menus.MenuUniteTextuelleCouleur, formatColour);
    commands.bindWindow(menus.MenuUniteTextuelleImprimer, ImprimeUniteTextuelle, onText);
    commands.bindWindow(menus.MenuUniteTextuelleStat, StatistiquesUniteTextuelle, onNode);
    const auto withFormat = [](auto command, FormatExport format) {
        return [=](EditionForm &window) { command(window, format); };
    };
    bindChange(
        commands, menus.MenuUniteTextImportTEXTE, withFormat(ImporteUniteTextuelle, FormatExport::Texte));
    bindChange(commands, menus.MenuUniteTextImportRTF, withFormat(ImporteUniteTextuelle, FormatExport::Rtf));
    commands.bindWindow(
        menus.MenuUniteTextExportTEXTE, withFormat(ExporteUniteTextuelle, FormatExport::Texte), onText);
    commands.bindWindow(
        menus.MenuUniteTextExportRTF, withFormat(ExporteUniteTextuelle, FormatExport::Rtf), onText);
    bindFormatButtons(commands, actions.tools);
}

void bindReferences(Commands &commands, const Actions &actions)
{
    Workspace &workspace = actions.workspace;
    QObject::connect(&workspace, &Workspace::windowOpened, &commands,
        [&workspace](EditionForm &window) { followReferencesOf(window, workspace); });
}

void bindExchange(Commands &commands, const Actions &actions)
{
    const Ui::MainForm &menus = actions.menus;
    const auto baseIsOpen = [&session = actions.workspace.session()] { return session.IsBaseOpen(); };
    for (QAction *action : { menus.MenuDomaineImportRTF, menus.MenuDomaineImporterRTF })
        commands.bindWorkspace(action, ImporteFichierRTF, baseIsOpen);
    commands.bindWorkspace(menus.MenuDomaineImporterINI, ImporteFichierINI, baseIsOpen);
    commands.bindWindow(menus.MenuDomaineImportMMO, ImporteFichierMMO, onTab(Domain::Zozi));
    commands.bindWindow(menus.MenuDomaineExporterMemo, exportDocument, onTab(Domain::Zozi));
    commands.bindWindow(menus.MenuUniteTextExportHTML, ExporteUniteTextuelleHTML, onText);
    commands.bindWindow(
        menus.MenuDomaineMemoComparer,
        [&workspace = actions.workspace](
            EditionForm &window) { AfficheComparaison(workspace, window.window()); },
        onTab(Domain::Zozi));
}

void bindBibliography(Commands &commands, const Actions &actions)
{
    const auto tabOf
        = [](EditionForm &window) { return static_cast<BiblioTab *>(window.tab(Domain::Bibliographie)); };
    commands.bindWindow(
        actions.menus.MenuDomaineImportBIB,
        [tabOf](EditionForm &window) { tabOf(window)->ImporteFichierBIB(); }, onTab(Domain::Bibliographie));
    commands.bindWindow(
        actions.menus.MenuDomaineExporterBiblio,
        [](EditionForm &window) { showBiblioExport(window.document()); }, onTab(Domain::Bibliographie));
    commands.bindWindow(
        actions.menus.MenuDomaineBiblioModele,
        [](EditionForm &window) { newModeleEditor(window.document().session())->exec(); },
        onTab(Domain::Bibliographie));
    new BiblioSearch(actions.workspace);
}

void bindGlossary(Commands &commands, const Actions &actions)
{
    const auto tabOf
        = [](EditionForm &window) { return static_cast<GlossaireTab *>(window.tab(Domain::Glossaire)); };
    const auto bind = [&](QAction *action, void (GlossaireTab::*command)()) {
        commands.bindWindow(
            action, [=](EditionForm &window) { (tabOf(window)->*command)(); }, onTab(Domain::Glossaire));
    };
    bind(actions.menus.MenuDomaineImportGLO, &GlossaireTab::ImporteFichierGLO);
    bind(actions.menus.MenuDomaineExporterGlossaire, &GlossaireTab::exportGlossaire);
    bind(actions.menus.MenuDomaineImprimerGlossaire, &GlossaireTab::printGlossaire);
    Workspace &workspace = actions.workspace;
    QObject::connect(
        &workspace, &Workspace::windowOpened, &commands, [&workspace, tabOf](EditionForm &window) {
            QObject::connect(tabOf(window), &GlossaireTab::searchRequested, &workspace,
                [&workspace] { showGlossaireSearch(workspace); });
        });
}

void bindMedia(Commands &commands, const Actions &actions)
{
    const auto tabOf = [](EditionForm &window) { return qobject_cast<MediaTab *>(window.currentTab()); };
    commands.bindWindow(
        actions.tools.ouvrir, [tabOf](EditionForm &window) { tabOf(window)->openAnotherFile(); },
        [](EditionForm &window) { return isMedia(window.domain()); });
    commands.bindWindow(
        actions.tools.camera, [tabOf](EditionForm &window) { tabOf(window)->playInPlayer(); },
        [](EditionForm &window) {
            return window.domain() == Domain::Son || window.domain() == Domain::Film;
        });
    commands.bind(actions.menus.MenuAffichageVideo, [] { bShowMoviePlayer(); });
}

void bindElementMenu(Commands &commands, const Actions &actions)
{
    const auto clipboard = std::make_shared<ElementClipboard>(actions.workspace.session());
    const auto selected
        = [](EditionForm &window) { return window.currentTab() && window.currentTab()->hasSelection(); };
    const Ui::MainForm &menus = actions.menus;
    commands.bindWindow(
        menus.MenuContexteCopier, std::bind_front(&ElementClipboard::MemoriseReference, clipboard), selected);
    commands.bindWindow(menus.MenuContexteColler,
        std::bind_front(&ElementClipboard::ColleReference, clipboard),
        std::bind_front(&ElementClipboard::canPaste, clipboard));
    commands.bindWindow(menus.MenuContexteDupliquer,
        std::bind_front(&ElementClipboard::DupliqueReference, clipboard), selected);
    QObject::connect(menus.MenuContexte, &QMenu::aboutToShow,
        [menu = menus.MenuContexte, paste = menus.MenuContexteColler] {
            menu->setDefaultAction(paste->isEnabled() ? paste : nullptr);
        });
}

// What every tab but the first does in its own way.
void bindElements(Commands &commands, const Actions &actions)
{
    const auto bind
        = [&commands](QAction *action, void (ThemedTab::*command)(), bool needsSelection = false) {
              commands.bindWindow(
                  action, [command](EditionForm &window) { (window.currentTab()->*command)(); },
                  [needsSelection](EditionForm &window) {
                      return window.currentTab() && (!needsSelection || window.currentTab()->hasSelection());
                  });
          };
    const auto &[menus, general, tools, workspace] = actions;
    bind(tools.ajouter, &ThemedTab::addElement);
    bind(tools.modifier, &ThemedTab::modifyElement, true);
    bind(tools.effacer, &ThemedTab::deleteElement, true);
    for (QAction *action : { tools.nouvelle, menus.MenuEditionInitialiser })
        bind(action, &ThemedTab::clearFields);
    for (QAction *action : { tools.renommer_liste, menus.MenuEditionRenommer })
        bind(action, &ThemedTab::RenommeTheme);
    for (QAction *action : { tools.effacer_liste, menus.MenuEditionSupprimer })
        bind(action, &ThemedTab::SupprimeTheme);
}

void bindEdition(Commands &commands, const Actions &actions)
{
    const auto &[menus, general, tools, workspace] = actions;
    const std::pair<QAction *, void (*)()> edits[] = {
        { menus.MenuEditionAnnuler, SendUndo },
        { general.annuler, SendUndo },
        { menus.MenuEditionCouper, SendCut },
        { general.couper, SendCut },
        { menus.MenuEditionCopier, SendCopy },
        { general.copier, SendCopy },
        { menus.MenuEditionColler, SendPaste },
        { general.coller, SendPaste },
        { menus.MenuEditionToutSelectionner, SendSelectAll },
    };
    for (const auto &[action, edit] : edits)
        commands.bindEdit(action, edit);
}

void bindSearch(Commands &commands, const Actions &actions)
{
    const Ui::MainForm &menus = actions.menus;
    const auto finder = std::make_shared<TextFinder>(actions.workspace);
    commands.bindWindow(menus.MenuEditionRechercher, [finder](EditionForm &window) {
        if (ThemedTab *tab = window.currentTab())
            tab->search();
        else
            finder->findFromMenu(window);
    });
    commands.bindWindow(actions.general.chercher, std::bind_front(&TextFinder::findFromToolbar, finder));
    commands.bindWindow(menus.MenuEditionRemplacer, std::bind_front(&TextFinder::RemplaceChaine, finder),
        onTab(Domain::Zozi));
    const auto bindCheck = [&commands](QAction *action, const std::function<void(QTextEdit &)> &check) {
        const auto checkUnit = [check](EditionForm &window) {
            window.editor().endRest(); // the user asks for this text
            check(window.editor());
        };
        commands.bindWindow(action, checkUnit, onText);
    };
    bindCheck(menus.MenuUniteTextuelleOrthographe, checkSpelling);
    bindCheck(menus.MenuUniteTextuelleGrammaire, [](QTextEdit &text) { checkGrammar(text); });
}

void bindWindows(Commands &commands, const Actions &actions)
{
    commands.bindWorkspace(actions.menus.MenuAffichageCascade, &Workspace::cascade);
    commands.bindWorkspace(actions.menus.MenuAffichageMosaique, &Workspace::tileHorizontally);
    commands.bindWorkspace(actions.menus.MenuAffichageIcone, &Workspace::arrangeIcons);
}

void bindDialogs(Commands &commands, const Actions &actions)
{
    const Ui::MainForm &menus = actions.menus;
    Session &session = actions.workspace.session();
    commands.bindWorkspace(
        menus.MenuBaseStatistiques, AfficheStatistiques, [&session] { return session.IsBaseOpen(); });
    commands.bind(menus.MenuBasePreferences, [&session] { AffichePreferences(session); });
    commands.bind(menus.MenuBasePressePapier, [] { showTextWindow(QGuiApplication::clipboard()->text()); });
    commands.bind(menus.MenuAideManuel, [] { AfficheAide("Sommaire"); });
    for (QAction *action : { menus.MenuAideInfos, actions.general.aide })
        commands.bind(action, AideGenerale);
    commands.bind(menus.MenuAideInfosSysteme, showSystemInfo);
    commands.bind(menus.MenuAideApropos, AideAPropos);
}

} // namespace

void bindCommands(Commands &commands, const Actions &actions)
{
    for (const auto bind : { bindBase, bindDocument, bindDomainMenus, bindTree, bindText, bindReferences,
             bindExchange, bindBibliography, bindGlossary, bindMedia, bindElementMenu, bindElements,
             bindEdition, bindSearch, bindWindows, bindDialogs })
        bind(commands, actions);
}

} // namespace tarnel
