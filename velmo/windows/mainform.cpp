#include "velmo/windows/mainform.h"

#include "common/core/desktop/programs.h"
#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/settings.h"
#include "common/gui/application/afterevent.h"
#include "common/gui/application/guihost.h"
#include "common/gui/help/helpline.h"
#include "common/gui/help/helpwindow.h"
#include "common/gui/windowparts/documentarea.h"
#include "common/gui/windowparts/menukeys.h"
#include "common/gui/windowparts/recentfilesmenu.h"
#include "common/gui/windows/systeminfowindow.h"
#include "common/gui/windows/voirdata.h"
#include "ui_mainform.h"
#include "velmo/refmodels/modeleeditor.h"
#include "velmo/windows/bibliography/biblioform.h"
#include "velmo/windows/filecommands.h"
#include "velmo/windows/glossary/glossaireform.h"
#include "velmo/windows/helpcommands.h"
#include "velmo/windows/memo/memoform.h"
#include "velmo/windows/preference.h"

#include <QApplication>
#include <QClipboard>
#include <QCloseEvent>
#include <QLabel>
#include <QMdiSubWindow>
#include <QScreen>
#include <QTimer>

namespace velmo
{

namespace
{

// A status message does not outlive the next command.
void clearStatus()
{
    MainMsg({});
}

// The place of a document window that has never been open.
void storeFirstPlace(IniFile &settings, const QString &section)
{
    const std::pair<const char *, int> place[]
        = { { "top", 0 }, { "left", 0 }, { "width", 7275 }, { "height", 5850 }, { "windowstate", 0 } };
    for (const auto &[key, value] : place)
        settings.PutIniInt(section, key, settings.iGetIniInt(section, key, value));
}

} // namespace

MainForm::MainForm(Session &session)
    : m_ui(std::make_unique<Ui::MainForm>())
    , m_session(session)
    , m_message(new QLabel(this))
    , m_editMenu(new QMenu(this))
    , m_place(this, "Options")
{
    m_ui->setupUi(this);
    m_message->setObjectName("Msg");
    GuiHost::current().setStatusPanel(m_message);
    showHelpLines(this);
    m_ui->PanelAide->addWidget(m_message, 1);
    for (const QString key : { "MAJ", "NUM", "INS" }) {
        auto *panel = new QLabel(key, this);
        panel->setObjectName(key);
        panel->setEnabled(false); // a name, not a state of the keyboard
        m_ui->PanelAide->addPermanentWidget(panel);
    }
    m_ui->Documents->setActivationOrder(QMdiArea::ActivationHistoryOrder);
    followFocus(*m_ui->Documents);
    m_editMenu->setObjectName("MenuEdition");
    m_editMenu->addActions({ m_ui->MenueditionCouper, m_ui->MenuEditionCopier, m_ui->MenuEditionColler });

    connectMenus();
    connectWindowMenu();
    connectServedEntries();
    connectToolbar();
    connectSession();
    for (const Kind kind : allKinds)
        updateRecentFiles(kind);
    applyOptions();
    selectKind(session.activeKind());

    setMinimumSize(minimumSize().expandedTo(minimumSizeHint())); // the toolbar is as wide as its font
    m_place.fitScreen();
    move(QGuiApplication::primaryScreen()->availableGeometry().topLeft());
    if (session.options().keepMainWindowPlace)
        m_place.restore();

    auto *timer = new QTimer(this);
    timer->setObjectName("Timer1");
    timer->start(2000);
    connect(timer, &QTimer::timeout, this, [this] { m_session.autosave().tick(); });
    session.autosave().isBlocked = [] { return QApplication::activeModalWidget() != nullptr; };
    session.chooseFile = [&session](Kind kind) { return chooseFileToSave(session, kind); };
    reserveMenuKeys(this, findChildren<QAction *>(Qt::FindDirectChildrenOnly));
}

MainForm::~MainForm()
{
    disconnect(qApp, nullptr, this, nullptr); // a window that still shows loses the focus as it goes
    for (const Kind kind : allKinds)
        closeWindow(kind);
}

DocumentWindow *MainForm::window(Kind kind) const
{
    return m_windows[indexOf(kind)];
}

// Runs a command and then offers what applies after it.
void MainForm::run(QAction *action, const std::function<void()> &command)
{
    const auto runNow = [this, command] {
        clearStatus();
        command();
        updateCommands();
    };
    connect(action, &QAction::triggered, this, [this, runNow] { runAfterCommand(this, runNow); });
}

void MainForm::connectMenus()
{
    run(m_ui->MenuBaseNouvelle, [this] { NouvelleBase(m_session); });
    run(m_ui->MenuBaseOuvrir, [this] { OuvreBase(m_session); });
    run(m_ui->MenuBaseFermer, [this] { m_session.close(m_session.activeKind()); });
    run(m_ui->MenuBaseSauver, [this] { m_session.save(m_session.activeKind()); });
    run(m_ui->MenuBaseSauverSous, [this] { SauvegardeBaseSous(m_session); });
    run(m_ui->MenuBaseImporter, [this] { ImporteBase(m_session); });
    connect(m_ui->MenuBaseQuitter, &QAction::triggered, this, &QWidget::close);
    run(m_ui->MenuBiblioInserer, [this] { insertFile(m_session, Kind::Biblio); });
    run(m_ui->MenuBiblioModele, [this] { EditeModelesBiblio(m_session); });
    run(m_ui->MenuGlossInserer, [this] { insertFile(m_session, Kind::Glossaire); });
    connectTools();
    run(m_ui->MenuOptionPreferences, [this] { Preference(m_session, this).exec(); });
    run(m_ui->MenuOptionPressePapier, [] { showTextWindow(QApplication::clipboard()->text()); });
    run(m_ui->MenuAideInfo, showGeneralHelp);
    run(m_ui->MenuAideInfoSysteme, showSystemInfo);
    run(m_ui->MenuAideApropos, AfficheAPropos);
    run(m_ui->MenuAideManuel, [this] {
        const Kind kind = m_session.activeKind();
        AfficheAide(m_session.document(kind) ? textsOf(kind).helpTopic : "Sommaire");
    });
}

void MainForm::connectWindowMenu()
{
    run(m_ui->MenuFenetreCascade, [this] { cascadeWindows(*m_ui->Documents); });
    run(m_ui->MenuFenetreIcones, [this] { arrangeWindowIcons(*m_ui->Documents); });
    run(m_ui->MenuFenetreIconifier, [this] { minimizeWindow(); });
    connect(m_ui->MenuFenetre, &QMenu::aboutToShow, this, &MainForm::listWindows);
}

// The document window in front, or this one when there is none.
void MainForm::minimizeWindow()
{
    QMdiArea &area = *m_ui->Documents;
    if (area.subWindowList().isEmpty())
        showMinimized();
    if (QMdiSubWindow *window = area.activeSubWindow())
        window->showMinimized();
    // The one that was in front before is next.
    for (QMdiSubWindow *window : area.subWindowList(QMdiArea::ActivationHistoryOrder))
        if (!window->isMinimized())
            area.setActiveSubWindow(window);
}

// What a document window serves goes to the window of the active kind.
void MainForm::connectServedEntries()
{
    // Where there is no subject to rename, Ctrl+Y redoes. Qt would keep the key of a disabled entry from
    // editors.
    QAction *rename = m_ui->MenuGlossRenommeSujet;
    connect(rename, &QAction::enabledChanged, rename, [rename, key = rename->shortcut()](bool enabled) {
        rename->setShortcut(enabled ? key : QKeySequence());
    });
    for (const auto &[action, command] : servedEntries())
        run(action, [this, command = command] {
            if (DocumentWindow *active = window(m_session.activeKind()))
                active->run(command);
        });
}

std::vector<std::pair<QAction *, Command>> MainForm::servedEntries() const
{
    return {
        { m_ui->MenuBaseImprimer, Command::MenuBaseImprimer },
        { m_ui->MenuBaseExporter, Command::MenuBaseExporter },
        { m_ui->MenuMemoChercher, Command::MenuMemoChercher },
        { m_ui->MenuBiblioRenommeTheme, Command::MenuBiblioRenommeTheme },
        { m_ui->MenuBiblioSupprimeTheme, Command::MenuBiblioSupprimeTheme },
        { m_ui->MenuBiblioNouvelleRef, Command::MenuBiblioNouvelleRef },
        { m_ui->MenuBiblioRechercheRef, Command::MenuBiblioRechercheRef },
        { m_ui->MenuBiblioCopierRefAvec, Command::MenuBiblioCopierRefAvec },
        { m_ui->MenuBiblioCopierRefSans, Command::MenuBiblioCopierRefSans },
        { m_ui->MenuGlossRenommeSujet, Command::MenuGlossRenommeSujet },
        { m_ui->MenuGlossSupprimeSujet, Command::MenuGlossSupprimeSujet },
        { m_ui->MenuGlossRechercheMot, Command::MenuGlossRechercheMot },
        { m_ui->MenueditionCouper, Command::MenueditionCouper },
        { m_ui->MenuEditionCopier, Command::MenuEditionCopier },
        { m_ui->MenuEditionColler, Command::MenuEditionColler },
    };
}

void MainForm::connectToolbar()
{
    const std::pair<QToolButton *, QAction *> buttons[] = {
        { m_ui->PushNew, m_ui->MenuBaseNouvelle },
        { m_ui->PushOpen, m_ui->MenuBaseOuvrir },
        { m_ui->PushClose, m_ui->MenuBaseFermer },
        { m_ui->PushSave, m_ui->MenuBaseSauver },
        { m_ui->PushPrint, m_ui->MenuBaseImprimer },
        { m_ui->PushQuit, m_ui->MenuBaseQuitter },
        { m_ui->PushHelp, m_ui->MenuAideInfo },
        { m_ui->PushAbout, m_ui->MenuAideApropos },
    };
    for (const auto &[button, action] : buttons)
        button->setDefaultAction(action);
    connect(m_ui->PushSearch, &QToolButton::clicked, this, [this] {
        clearStatus();
        if (DocumentWindow *active = window(m_session.activeKind()))
            active->run(Command::PushSearch);
    });

    const std::pair<QRadioButton *, Kind> kinds[] = { { m_ui->OptionMemo, Kind::Memo },
        { m_ui->OptionBiblio, Kind::Biblio }, { m_ui->OptionGlossaire, Kind::Glossaire } };
    for (const auto &[button, kind] : kinds)
        connect(button, &QRadioButton::clicked, this, [this, kind = kind] { showKind(kind); });
}

// The desktop's programs. An entry shows as long as the desktop has a program for it, which is looked up when
// the menu opens: that reads many small files, and the start must not wait for it.
void MainForm::connectTools()
{
    struct Tool {
        QAction *entry;
        DesktopProgram program;
        QString Session::*file = nullptr;
    };
    const Tool tools[] = {
        { m_ui->MenuOptionNotePad, DesktopProgram::TextEditor },
        { m_ui->MenuOptionWrite, DesktopProgram::WordProcessor },
        { m_ui->MenuOptionWord, DesktopProgram::WordProcessor, &Session::lastRtfExport },
        { m_ui->MenuOptionHTML, DesktopProgram::WebBrowser, &Session::lastHtmlExport },
        { m_ui->MenuOptionBMP, DesktopProgram::ImageViewer },
        { m_ui->MenuOptionExploreur, DesktopProgram::FileManager },
    };
    for (const Tool &tool : tools) {
        run(tool.entry, [this, tool] {
            const QString file = tool.file ? m_session.*tool.file : QString();
            const QString name = tool.program == DesktopProgram::TextEditor ? "Windows Notepad"
                                                                            : tool.entry->text().remove('&');
            const Outcome started = startDesktopProgram(tool.program, FileExists(file) ? file : QString());
            if (!started)
                ErrorReport("Erreur lors de l'exécution du programme " + name, started.reason());
        });
        connect(m_ui->MenuOption, &QMenu::aboutToShow, tool.entry,
            [tool] { tool.entry->setVisible(hasDesktopProgram(tool.program)); });
    }
}

void MainForm::connectSession()
{
    connect(&m_session, &Session::opened, this, &MainForm::openWindow);
    connect(&m_session, &Session::closing, this, &MainForm::closeWindow);
    connect(&m_session, &Session::closed, this, &MainForm::updateCommands);
    connect(&m_session, &Session::activeKindChanged, this, &MainForm::selectKind);
    connect(&m_session, &Session::entryRefused, this, &MainForm::showKind);
    connect(&m_session, &Session::recentFilesChanged, this, &MainForm::updateRecentFiles);
    connect(&m_session, &Session::savingSettings, this, &MainForm::keepPlaces);
    connect(&m_session, &Session::optionsChanged, this, &MainForm::applyOptions);
    // A click into a window chooses its kind, also when that window was in front already.
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget *, QWidget *focus) {
        for (const Kind kind : allKinds)
            if (DocumentWindow *candidate = window(kind);
                candidate && focus && candidate->isAncestorOf(focus))
                m_session.setActiveKind(kind);
    });
    connect(m_ui->Documents, &QMdiArea::subWindowActivated, this, [this](QMdiSubWindow *active) {
        if (const auto *document = active ? qobject_cast<DocumentWindow *>(active->widget()) : nullptr)
            m_session.setActiveKind(document->kind());
    });
}

// Also when its window was minimised.
void MainForm::showKind(Kind kind)
{
    QMdiSubWindow *window = frame(kind);
    QWidget *field = window ? window->widget()->focusWidget() : nullptr; // the one to correct, maybe
    if (window && window->isMinimized())
        window->showNormal();
    m_session.setActiveKind(kind);
    bringToFront(kind);
    if (field)
        field->setFocus(); // an activated window returns to the field that it had the focus in
}

void MainForm::selectKind(Kind kind)
{
    QRadioButton *const buttons[] = { m_ui->OptionMemo, m_ui->OptionBiblio, m_ui->OptionGlossaire };
    buttons[indexOf(kind)]->setChecked(true);
    if (QMdiSubWindow *front = m_ui->Documents->activeSubWindow(); !front || front != frame(kind))
        bringToFront(kind);
    updateCommands();
}

void MainForm::updateCommands()
{
    const Kind active = m_session.activeKind();
    const bool open = m_session.document(active);
    const DocumentWindow *front = window(active);

    for (QAction *action : { m_ui->MenuBaseNouvelle, m_ui->MenuBaseOuvrir, m_ui->MenuBaseImporter })
        action->setEnabled(!open);
    for (QAction *action : { m_ui->MenuBaseFermer, m_ui->MenuBaseSauver, m_ui->MenuBaseSauverSous })
        action->setEnabled(open);

    // One of the three kind menus applies; its entries follow what the document window serves.
    QMenu *const menus[] = { m_ui->MenuMemo, m_ui->MenuBibliographie, m_ui->MenuGlossaire };
    for (const Kind kind : allKinds)
        menus[indexOf(kind)]->menuAction()->setEnabled(kind == active);
    for (const auto &[action, command] : servedEntries())
        action->setEnabled(front && front->canRun(command));
    m_ui->MenuBiblioCopierRef->menuAction()->setEnabled(m_ui->MenuBiblioCopierRefSans->isEnabled());
    m_ui->MenuBiblioInserer->setEnabled(open && active == Kind::Biblio);
    m_ui->MenuGlossInserer->setEnabled(open && active == Kind::Glossaire);
    m_ui->PushSearch->setEnabled(front && front->canRun(Command::PushSearch));
}

void MainForm::updateRecentFiles(Kind kind)
{
    QMenu *const menus[] = { m_ui->MenuMemo, m_ui->MenuBibliographie, m_ui->MenuGlossaire };
    const QString names[] = { "MenuMemoFile", "MenuBiblioFile", "MenuGlossaireFile" };
    QList<QAction *> &actions = m_recentActions[indexOf(kind)];
    qDeleteAll(actions);
    actions.clear();
    const QStringList paths = m_session.recentFiles(kind);
    for (int i = 0; i < paths.size(); ++i) {
        const QString path = paths[i];
        auto *action = new QAction(this);
        showRecentFile(*action, i + 1, path);
        action->setObjectName(QString("%1_%2").arg(names[indexOf(kind)]).arg(i));
        run(action, [this, kind, path] { m_session.openRecent(kind, path); });
        menus[indexOf(kind)]->addAction(action);
        actions << action;
    }
}

void MainForm::listWindows()
{
    const QString mark = "window";
    for (QAction *action : m_ui->MenuFenetre->actions())
        if (action->property("list") == mark)
            delete action;
    for (QMdiSubWindow *window : m_ui->Documents->subWindowList()) {
        QAction *action = m_ui->MenuFenetre->addAction(window->windowTitle());
        action->setProperty("list", mark);
        action->setCheckable(true);
        action->setChecked(window == m_ui->Documents->activeSubWindow());
        connect(action, &QAction::triggered, window, [this, window] {
            if (window->isMinimized())
                window->showNormal();
            m_ui->Documents->setActiveSubWindow(window);
        });
    }
}

void MainForm::openWindow(Kind kind)
{
    DocumentWindow *document = nullptr;
    switch (kind) {
    case Kind::Memo:
        document = new MemoForm(m_session);
        break;
    case Kind::Biblio:
        document = new BiblioForm(m_session);
        break;
    case Kind::Glossaire:
        document = new GlossaireForm(m_session);
        break;
    }
    m_windows[indexOf(kind)] = document;
    for (const QAbstractButton *button : document->findChildren<QAbstractButton *>())
        connect(button, &QAbstractButton::pressed, clearStatus);
    connect(document, &DocumentWindow::commandsChanged, this, &MainForm::updateCommands);
    connect(document, &DocumentWindow::editMenuRequested, m_editMenu,
        [this](const QPoint &place) { m_editMenu->popup(place); });
    connect(document, &DocumentWindow::referenceFound, this, [this](RecordId id) {
        if (auto *biblio = qobject_cast<BiblioForm *>(window(Kind::Biblio)))
            biblio->showReference(id);
    });
    // Not from inside the window's own event: closing deletes it.
    connect(document, &DocumentWindow::closeRequested, this,
        [this, kind] { runAfterEvent(this, [this, kind] { m_session.close(kind); }); });
    auto *frame = new DocumentFrame({ QKeySequence("Ctrl+F4") }); // Ctrl+W is a menu entry's
    QWidget *first = document->focusWidget(); // changing its parent loses it
    frame->setWidget(document);
    frame->setWindowIcon(document->windowIcon());
    // In front of a maximised window the area would maximise this one as well, before it has got its place.
    QMdiSubWindow *before = m_ui->Documents->activeSubWindow();
    const bool isMaximized = before && before->isMaximized();
    if (isMaximized)
        before->showNormal();
    m_ui->Documents->addSubWindow(frame);
    if (first)
        first->setFocus();
    auto place = std::make_unique<WindowPlace>(frame, textsOf(kind).optionSection);
    if (m_session.options().keepDocumentPlaces)
        place->restore();
    m_places[indexOf(kind)] = std::move(place);
    frame->show();
    if (isMaximized)
        (frame->isMinimized() ? before : frame)->showMaximized();
    updateCommands();
}

void MainForm::closeWindow(Kind kind)
{
    DocumentWindow *document = std::exchange(m_windows[indexOf(kind)], nullptr);
    if (!document)
        return;
    m_places[indexOf(kind)]->save();
    m_places[indexOf(kind)].reset();
    delete document->parentWidget();
}

QMdiSubWindow *MainForm::frame(Kind kind) const
{
    const DocumentWindow *document = window(kind);
    return document ? qobject_cast<QMdiSubWindow *>(document->parentWidget()) : nullptr;
}

// What is typed belongs to the document that the commands act on: its window comes to the front, and without
// one no document keeps the focus. Each remembers its own field, which clearFocus() would make it forget.
void MainForm::bringToFront(Kind kind)
{
    if (QMdiSubWindow *window = frame(kind); window && !window->isMinimized()) {
        m_ui->Documents->setActiveSubWindow(window);
        QWidget *last = window->widget()->focusWidget(); // where the user left it
        (last ? last : window->widget())->setFocus();
    } else if (QWidget *focus = QApplication::focusWidget(); focus && m_ui->Documents->isAncestorOf(focus)) {
        setFocus();
    }
}

void MainForm::applyOptions()
{
    const bool shown = m_session.options().helpLines;
    if (m_ui->PanelAide->isHidden() == shown) {
        // The documents keep their height; a window that fills the screen gives them the space.
        const int change = m_ui->PanelAide->height() * (shown ? 1 : -1);
        m_ui->PanelAide->setVisible(shown);
        if (isVisible()
            && !(windowState() & (Qt::WindowMaximized | Qt::WindowFullScreen | Qt::WindowMinimized)))
            resize(width(), height() + change);
    }
    setHelpLinesShown(m_session.options().helpLines);
}

void MainForm::keepPlaces()
{
    m_place.save();
    for (const Kind kind : allKinds) {
        if (const auto &place = m_places[indexOf(kind)])
            place->save();
        else
            storeFirstPlace(m_session.settings(), textsOf(kind).optionSection);
    }
}

bool MainForm::endSession(bool mayAsk)
{
    if (mayAsk)
        return close();
    m_session.saveSettings();
    return !m_session.hasUnsavedWork();
}

void MainForm::closeEvent(QCloseEvent *event)
{
    event->setAccepted(m_session.quit());
}

} // namespace velmo
