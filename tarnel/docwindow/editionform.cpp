#include "tarnel/docwindow/editionform.h"

#include "common/gui/help/helpwindow.h"
#include "common/gui/windowparts/windowtitle.h"
#include "tarnel/bibliography/bibliotab.h"
#include "tarnel/core/succeeded.h"
#include "tarnel/core/text/selectionformat.h"
#include "tarnel/core/text/unitformat.h"
#include "tarnel/database/base.h"
#include "tarnel/docwindow/text/uniteditor.h"
#include "tarnel/glossary/glossairetab.h"
#include "tarnel/media/mediatab.h"
#include "ui_editionform.h"

#include <QApplication>
#include <QCloseEvent>
#include <QLineEdit>
#include <QTabBar>

namespace tarnel
{

namespace
{

constexpr QSize smallestSize(640, 390);
constexpr int firstTreeWidth = 260;

const char *const tabCaptions[domainCount]
    = { " MEMO ", " BIBLIOGRAPHIE ", " GLOSSAIRE ", "IMAGE", "SON", "FILM", "FICHIER" };

const QString noNodeHint = "Choisissez un Node à gauche pour écrire son texte.\n"
                           "Pour en créer un, cliquez à gauche avec le bouton droit de la souris.";

ThemedTab *makeTab(Domain domain, DocumentSession &document)
{
    switch (domain) {
    case Domain::Bibliographie:
        MainMsg("Initialisation de la Bibliographie...");
        return new BiblioTab(document);
    case Domain::Glossaire:
        MainMsg("Initialisation du Glossaire...");
        return new GlossaireTab(document);
    default:
        MainMsg("Initialisation des listes Images/Sons/Films/Fichiers...");
        return new MediaTab(document, domain);
    }
}

// It would end a title that is being typed, also under the field's own menu.
bool mayInterrupt()
{
    return !qobject_cast<QLineEdit *>(QApplication::focusWidget()) && !QApplication::activePopupWidget();
}

} // namespace

EditionForm::EditionForm(DocumentSession &document)
    : m_ui(std::make_unique<Ui::EditionForm>())
    , m_document(document)
{
    m_ui->setupUi(this);
    m_ui->PageMemo->setMinimumSize(smallestSize);
    m_ui->ZoneSeparateur->setStretchFactor(1, 1);
    m_ui->ZoneSeparateur->setSizes({ firstTreeWidth, smallestSize.width() - firstTreeWidth });
    setUpTree();
    setUpEditor();
    addTabs();
    showTitle();
    showUnit();
    document.mayInterrupt = mayInterrupt;
    connect(&document, &DocumentSession::titleChanged, this, &EditionForm::showTitle);
    connect(&document, &DocumentSession::unitLoaded, this, &EditionForm::showUnit);
    connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *, QWidget *now) {
        clearHint();
        if (!m_isChangingState && isAncestorOf(now)) // the field of a title goes, the tree stays
            m_lastFocus = treeView().isAncestorOf(now) ? &treeView() : now;
    });
}

EditionForm::~EditionForm()
{
    // The controls signal while they go, when this window can no longer answer.
    qApp->disconnect(this);
    for (QObject *child : findChildren<QObject *>())
        child->disconnect(this);
}

TreeView &EditionForm::treeView() const
{
    return *m_ui->StructureView;
}

UnitEditor &EditionForm::editor() const
{
    return *m_ui->theRichTextBox;
}

Domain EditionForm::domain() const
{
    return Domain(m_ui->TabDocument->currentIndex());
}

void EditionForm::showDomain(Domain domain)
{
    m_ui->TabDocument->setCurrentIndex(int(domain));
}

ThemedTab *EditionForm::tab(Domain domain) const
{
    return qobject_cast<ThemedTab *>(m_ui->TabDocument->widget(int(domain)));
}

QString EditionForm::tabCaption(Domain domain) const
{
    return m_ui->TabDocument->tabText(int(domain)).trimmed();
}

void EditionForm::restoreFocus()
{
    m_isChangingState = !isVisible();
    const bool isActive = parentWidget()->windowState().testFlag(Qt::WindowActive);
    if (isActive && m_lastFocus && m_lastFocus->isVisible())
        m_lastFocus->setFocus();
}

// The frame hides itself while it is maximised, minimised or restored. Qt would move the focus on as Tab
// does, and Tab ends the rest of a text.
void EditionForm::hideEvent(QHideEvent *event)
{
    m_isChangingState = !event->spontaneous();
    if (m_isChangingState && isAncestorOf(QApplication::focusWidget()))
        window()->setFocus();
}

bool EditionForm::TabsChanged()
{
    static QList<RtfTab> TabulationsTexte = unitTabStops();
    const QList<RtfTab> tabs = paragraphLayout(editor().textCursor()).tabs;
    return std::exchange(TabulationsTexte, tabs) != tabs;
}

void EditionForm::setUpTree()
{
    TreeView &view = treeView();
    if (const auto appearance = m_document.base().appearances().get(m_document.id()); succeeded(appearance))
        view.setAppearance(*appearance);
    view.setModel(&m_document.tree());
    // Not while the view is closing the title's field.
    connect(
        &m_document.tree(), &TreeModel::renameFailed, this,
        [](const QString &reason) { ErrorReport("Mise à jour du niveau annulée", reason); },
        Qt::QueuedConnection);
    connect(
        view.selectionModel(), &QItemSelectionModel::selectionChanged, this, &EditionForm::followSelection);
    connect(&view, &TreeView::textRefused, this, &EditionForm::refuseText);
    connect(&view, &QWidget::customContextMenuRequested, this, [this, &view](const QPoint &place) {
        // After a click that the session refused, the menu would stand on one node and act on another.
        const QModelIndexList selected = view.selectionModel()->selectedIndexes();
        if (selected.isEmpty() || m_document.tree().nodeAt(selected.first()) == m_document.currentNode())
            emit treeMenuRequested(view.viewport()->mapToGlobal(place));
    });
}

void EditionForm::setUpEditor()
{
    editor().setDocument(&m_document.text());
    setHelpTopic(&editor(), "Textes");
    connect(&editor(), &UnitEditor::textRefused, this, &EditionForm::refuseText);
    connect(&editor(), &UnitEditor::restEnded, this, &EditionForm::clearHint);
    connect(&editor(), &QTextEdit::cursorPositionChanged, this, &EditionForm::commandsChanged);
    connect(&editor(), &QTextEdit::selectionChanged, this, &EditionForm::commandsChanged);
    connect(&editor(), &QTextEdit::currentCharFormatChanged, this, &EditionForm::commandsChanged);
    connect(&editor(), &QWidget::customContextMenuRequested, this, [this](const QPoint &place) {
        if (m_document.currentNode() != noNode)
            emit textMenuRequested(editor().viewport()->mapToGlobal(place));
    });
}

void EditionForm::addTabs()
{
    const SingleReportScope oneBox; // the tabs read the same tables
    for (int index = 1; index < domainCount; ++index) {
        ThemedTab *tab = m_tabs.emplace_back(makeTab(Domain(index), m_document));
        m_ui->TabDocument->addTab(tab, tabCaptions[index]);
        connect(tab, &ThemedTab::commandsChanged, this, &EditionForm::commandsChanged);
        connect(tab, &ThemedTab::contextMenuRequested, this, &EditionForm::elementMenuRequested);
    }
    connect(m_ui->TabDocument, &QTabWidget::currentChanged, this, [this] {
        // The tab bar keeps the focus while its arrow keys are used.
        if (currentTab() && !m_ui->TabDocument->tabBar()->hasFocus())
            currentTab()->takeFocus();
        emit commandsChanged();
    });
}

void EditionForm::showTitle()
{
    setWindowTitle(literalTitle(m_document.caption()));
}

void EditionForm::showUnit()
{
    selectCurrentNode();
    clearHint();
    // After a command the keyboard may still be here: the sentence belongs to the node before.
    editor().setResting(focusWidget() == &editor());
    editor().setReadOnly(!m_document.isEditable());
    editor().setPlaceholderText(m_document.currentNode() == noNode ? noNodeHint : QString());
    editor().moveCursor(QTextCursor::Start);
    emit commandsChanged();
}

void EditionForm::selectCurrentNode()
{
    const QModelIndex index = m_document.tree().indexOf(m_document.currentNode());
    treeView().selectionModel()->setCurrentIndex(index, QItemSelectionModel::ClearAndSelect);
    if (index.isValid())
        treeView().scrollTo(index);
}

// The session decides which node is current. When it refuses, the selection goes back once the view has
// finished with the click.
void EditionForm::followSelection()
{
    const QModelIndexList selected = treeView().selectionModel()->selectedIndexes();
    if (selected.isEmpty() || !m_document.ChangeNodeCourant(m_document.tree().nodeAt(selected.first())))
        QMetaObject::invokeMethod(this, &EditionForm::selectCurrentNode, Qt::QueuedConnection);
}

void EditionForm::refuseText()
{
    QApplication::beep();
    MainMsg({}); // a text that stays the same would leave the mouse's help line over it
    MainMsg("Cliquez sur un node, puis dans son texte, pour écrire.");
    m_isHintShown = true;
}

void EditionForm::clearHint()
{
    if (std::exchange(m_isHintShown, false))
        MainMsg({});
}

void EditionForm::closeEvent(QCloseEvent *event)
{
    event->ignore();
    // Qt lets the closing key through when it was typed before a dialog had the keyboard.
    if (!QApplication::activeModalWidget())
        emit closeRequested();
}

} // namespace tarnel
