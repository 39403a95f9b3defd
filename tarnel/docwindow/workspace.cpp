#include "tarnel/docwindow/workspace.h"

#include "common/core/host.h"
#include "common/gui/application/afterevent.h"
#include "common/gui/windowparts/documentarea.h"
#include "tarnel/core/succeeded.h"

#include <QMdiArea>
#include <QMdiSubWindow>
#include <QResizeEvent>
#include <QScrollBar>

namespace tarnel
{

namespace
{

const QString closeAnyway = " Souhaitez-vous tout de même fermer ?";

QMdiSubWindow *frameOf(const EditionForm &window)
{
    return qobject_cast<QMdiSubWindow *>(window.parentWidget());
}

EditionForm *windowIn(const QMdiSubWindow *frame)
{
    return frame ? qobject_cast<EditionForm *>(frame->widget()) : nullptr;
}

// Keys must not go to a window that lies wholly above or below what the area shows.
void bringIntoSight(QMdiArea &area, const QMdiSubWindow &frame)
{
    if (!area.viewport()->rect().intersects(frame.geometry()))
        area.verticalScrollBar()->setValue(area.verticalScrollBar()->value() + frame.y());
}

// Below its smallest size a window would cut off its last lines: the area scrolls instead.
QSize sizeWithin(QSize room, const QMdiArea &area, const QMdiSubWindow &frame)
{
    const int smallest = frame.minimumSizeHint().height();
    if (room.height() >= smallest)
        return room;
    return { room.width() - area.verticalScrollBar()->sizeHint().width(), smallest };
}

} // namespace

Workspace::Workspace(Session &session, QMdiArea &area)
    : m_session(session)
    , m_area(area)
{
    connect(&session, &Session::documentOpened, this, &Workspace::addWindow);
    connect(&session, &Session::documentClosing, this, &Workspace::removeWindow);
    connect(&session, &Session::baseOpened, this, &Workspace::commandsChanged);
    connect(&session, &Session::baseClosed, this, &Workspace::commandsChanged);
    connect(this, &Workspace::activeWindowChanged, this, &Workspace::commandsChanged);
    // The area also reports "none" whenever the main window loses the keyboard.
    connect(&area, &QMdiArea::subWindowActivated, this, [this](QMdiSubWindow *frame) {
        if (EditionForm *window = windowIn(frame))
            setActive(window);
    });
    area.installEventFilter(this);
    followFocus(area);
}

Workspace::~Workspace()
{
    disconnect();
    m_area.disconnect(this);
    for (EditionForm *window : std::exchange(m_windows, {}))
        delete frameOf(*window);
}

EditionForm *Workspace::windowOf(RecordId document) const
{
    for (EditionForm *window : m_windows)
        if (window->document().id() == document)
            return window;
    return nullptr;
}

EditionForm *Workspace::OuvreFenetreDocument(RecordId document)
{
    if (EditionForm *open = windowOf(document)) {
        activate(*open);
        return open;
    }
    const BusyScope busy;
    const Result<DocumentSession *> opened = m_session.openDocument(document);
    if (!succeeded(opened))
        return nullptr;
    MainMsg("Sélection premier Node...");
    (*opened)->ChangeNodeCourant((*opened)->tree().firstNode());
    return windowOf(document);
}

void Workspace::activate(EditionForm &window)
{
    QMdiSubWindow *frame = frameOf(window);
    if (frame->isMinimized())
        frame->showNormal();
    m_area.setActiveSubWindow(frame);
    setActive(&window);
}

void Workspace::addWindow(DocumentSession &document)
{
    const BusyScope busy("Création d'une fenêtre pour le Document : " + document.title());
    auto *window = m_windows.emplace_back(new EditionForm(document));
    connect(window, &EditionForm::commandsChanged, this, &Workspace::commandsChanged);
    // Not from inside the window's own event: closing deletes it.
    connect(window, &EditionForm::closeRequested, this, [this, id = document.id()] {
        runAfterEvent(this, [this, id] {
            if (EditionForm *closing = windowOf(id))
                FermeFenetreEdition(*closing);
        });
    });
    emit windowOpened(*window);

    MainMsg("Initialisation de la nouvelle fenêtre du Document : " + document.title());
    auto *frame = new DocumentFrame({ QKeySequence("Ctrl+F4"), QKeySequence("Ctrl+W") });
    frame->setWidget(window);
    connect(frame, &QMdiSubWindow::aboutToActivate, window, &EditionForm::restoreFocus);
    connect(frame, &QMdiSubWindow::windowStateChanged, window, &EditionForm::restoreFocus);
    m_area.addSubWindow(frame);
    frame->setObjectName("Document_" + QString::number(document.id()));
    frame->setWindowIcon(window->windowIcon());
    frame->setGeometry(QRect({}, sizeWithin(m_area.viewport()->size(), m_area, *frame)));
    frame->show();
    // Afterwards, since minimising ends by making the window the active one.
    connect(
        frame, &QMdiSubWindow::windowStateChanged, this, [this](Qt::WindowStates was, Qt::WindowStates is) {
            if ((is & ~was).testFlag(Qt::WindowMinimized))
                QMetaObject::invokeMethod(this, &Workspace::leaveMinimized, Qt::QueuedConnection);
        });
    activate(*window);
    window->treeView().setFocus();
}

void Workspace::removeWindow(DocumentSession &document)
{
    EditionForm *window = windowOf(document.id());
    std::erase(m_windows, window);
    EditionForm *next = m_active == window ? nextWindow() : m_active;
    setActive(next);
    window->disconnect(this);
    const bool wasMaximized = frameOf(*window)->isMaximized();
    delete frameOf(*window);
    if (!next)
        return;
    m_area.setActiveSubWindow(frameOf(*next)); // the area has chosen by itself meanwhile
    if (wasMaximized)
        frameOf(*next)->showMaximized();
    next->restoreFocus();
}

// The one that was in front before the active one; a minimised one only when there is no other.
EditionForm *Workspace::nextWindow() const
{
    EditionForm *next = nullptr;
    for (const QMdiSubWindow *frame : m_area.subWindowList(QMdiArea::ActivationHistoryOrder)) {
        if (windowIn(frame) != m_active && (!next || frameOf(*next)->isMinimized() || !frame->isMinimized()))
            next = windowIn(frame);
    }
    return next;
}

// Keys and commands go to a Document that can be seen.
void Workspace::leaveMinimized()
{
    EditionForm *next = nextWindow();
    if (next && frameOf(*m_active)->isMinimized() && !frameOf(*next)->isMinimized())
        activate(*next);
}

void Workspace::setActive(EditionForm *window)
{
    EditionForm *before = std::exchange(m_active, window);
    if (before == window)
        return;
    // A closing window has stored its unit or given it up. What fails here is told by the next store.
    if (std::ranges::count(m_windows, before) > 0 && !isWorkRunning())
        std::ignore = before->document().storeUnit();
    if (window)
        bringIntoSight(m_area, *frameOf(*window));
    emit activeWindowChanged();
}

bool Workspace::mayClose(EditionForm &window)
{
    if (!window.treeView().finishTitle())
        return false;
    if (!window.document().SaveTextUnit()) {
        activate(window);
        window.showDomain(Domain::Zozi);
        if (!confirmed("L'unité textuelle n'a pas été enregistrée." + closeAnyway, Answer::No))
            return false;
    }
    for (const ThemedTab *tab : window.tabs()) {
        if (!tab->hasTypedChanges())
            continue;
        activate(window);
        window.showDomain(tab->domain());
        const QString lost
            = "La saisie de l'onglet " + window.tabCaption(tab->domain()) + " n'a pas été enregistrée.";
        if (!confirmed(lost + closeAnyway, Answer::No))
            return false;
    }
    return true;
}

bool Workspace::mayCloseAll()
{
    if (!std::ranges::all_of(m_windows, [this](EditionForm *window) { return mayClose(*window); }))
        return false;
    const QString lost = "La base <" + m_session.databasePath()
        + "> a été remplacée ou supprimée depuis son ouverture. Ce qu'elle contient sera perdu, à moins "
          "de la garder par la commande <Sauver sous>.";
    return !m_session.base().isOrphaned() || confirmed(lost + closeAnyway, Answer::No);
}

bool Workspace::FermeFenetreEdition(EditionForm &window)
{
    if (!mayClose(window))
        return false;
    m_session.closeDocument(window.document());
    return true;
}

bool Workspace::saveTextUnits()
{
    return std::ranges::all_of(
        m_windows, [](EditionForm *window) { return window->document().SaveTextUnit(); });
}

std::optional<LastPlace> Workspace::lastPlace() const
{
    if (!m_active)
        return {};
    return LastPlace{ m_active->document().id(), m_active->domain() };
}

void Workspace::cascade()
{
    cascadeWindows(m_area);
}

// Qt's own tiling puts two windows side by side.
void Workspace::tileHorizontally()
{
    QList<QMdiSubWindow *> frames = m_area.subWindowList();
    frames.removeIf([](const QMdiSubWindow *frame) { return frame->isMinimized(); });
    if (frames.isEmpty())
        return;
    scrollToStart(m_area);
    int top = 0;
    for (QMdiSubWindow *frame : frames) {
        frame->showNormal();
        QSize share = m_area.maximumViewportSize();
        share.rheight() /= int(frames.size());
        frame->setGeometry({ QPoint(0, top), sizeWithin(share, m_area, *frame) });
        top += frame->height();
    }
    bringIntoSight(m_area, *frameOf(*m_active));
}

void Workspace::arrangeIcons()
{
    arrangeWindowIcons(m_area);
}

// A window that fills the area goes on filling it, and keeps its title bar, unlike a maximised one.
bool Workspace::eventFilter(QObject *, QEvent *event)
{
    if (event->type() == QEvent::Resize) {
        const auto *resize = static_cast<QResizeEvent *>(event);
        for (QMdiSubWindow *frame : m_area.subWindowList()) {
            const QSize filled = sizeWithin(resize->oldSize(), m_area, *frame).boundedTo(resize->oldSize());
            if (!frame->isMaximized() && frame->geometry().contains(QRect({}, filled))) {
                scrollToStart(m_area);
                frame->setGeometry(QRect({}, sizeWithin(resize->size(), m_area, *frame)));
            }
        }
    }
    return false;
}

} // namespace tarnel
