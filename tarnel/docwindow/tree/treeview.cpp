#include "tarnel/docwindow/tree/treeview.h"

#include "common/core/host.h"
#include "common/core/text.h"

#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPainter>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QTimer>

namespace tarnel
{

namespace
{

constexpr int signSize = 9;
constexpr int widestIndentation = 200;

bool isClipboardKey(const QKeyEvent &event)
{
    const bool plainOrControl = !(event.modifiers() & (Qt::AltModifier | Qt::MetaModifier));
    const int key = event.key();
    return plainOrControl && !event.matches(QKeySequence::Redo)
        && (key == Qt::Key_C || key == Qt::Key_V || key == Qt::Key_X || key == Qt::Key_Z);
}

bool hasNextSibling(const QModelIndex &index)
{
    return index.siblingAtRow(index.row() + 1).isValid();
}

// A field can lose the focus while long work has the base; its title then waits for the end of that work.
void storeTitle(QAbstractItemModel *model, const QPersistentModelIndex &index, const QString &title)
{
    using namespace std::chrono_literals;
    if (isWorkRunning())
        QTimer::singleShot(50ms, model, [=] { storeTitle(model, index, title); });
    else
        model->setData(index, title);
}

class TitleDelegate : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    // Also called when the node changes below an open field: its picture does with its first text. The same
    // title once more would take away the selection, and what is typed next would be added to it.
    void setEditorData(QWidget *editor, const QModelIndex &index) const override
    {
        const auto *field = static_cast<QLineEdit *>(editor);
        if (!field->isModified() && field->text() != index.data(Qt::EditRole))
            QStyledItemDelegate::setEditorData(editor, index);
    }

    void setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const override
    {
        storeTitle(model, index, static_cast<QLineEdit *>(editor)->text());
    }

    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override
    {
        const bool withImage = !option->decorationSize.isEmpty();
        QStyledItemDelegate::initStyleOption(option, index);
        if (!withImage) {
            option->features &= ~QStyleOptionViewItem::HasDecoration;
            option->icon = {};
        }
    }
};

} // namespace

TreeView::TreeView(QWidget *parent)
    : TitleTree(parent)
{
    setHeaderHidden(true);
    setUniformRowHeights(true);
    setEditTriggers(SelectedClicked);
    setItemDelegate(new TitleDelegate(this));
    setAppearance({});
}

void TreeView::setAppearance(const TreeAppearance &appearance)
{
    m_appearance = appearance;
    setFont(appearance.font.font());
    setIndentation(qRound(std::clamp<double>(appearance.indentation, 0, widestIndentation)));
    setRootIsDecorated(appearance.lineStyle == 1
        && (appearance.style & (TreeAppearance::Lines | TreeAppearance::PlusMinus)));
    forgetTitles();
    scheduleDelayedItemsLayout();
}

bool TreeView::finishTitle()
{
    const QModelIndex index = currentIndex();
    auto *field = qobject_cast<QLineEdit *>(indexWidget(index));
    if (!field)
        return true;
    const QString title = oneLine(field->text());
    commitData(field);
    closeEditor(field, QAbstractItemDelegate::NoHint);
    return title.isEmpty() || index.data(Qt::EditRole) == title;
}

void TreeView::reset()
{
    TitleTree::reset();
    if (model())
        openBranches({}, 0, model()->rowCount() - 1);
}

// Qt brings the start of the row into sight, which far down a tree is not its title.
void TreeView::scrollTo(const QModelIndex &index, ScrollHint hint)
{
    TitleTree::scrollTo(index, hint);
    const int titleStart = visualRect(index).left();
    if (index.isValid() && titleStart > viewport()->width() * 3 / 4) {
        fitColumn();
        updateGeometries();
        horizontalScrollBar()->setValue(
            horizontalScrollBar()->value() + titleStart - viewport()->width() / 4);
    }
}

// Qt selects the next title that begins so: a sentence that is written on after a click on a node would end
// up in another node's text. A tree that is only read keeps that search.
void TreeView::keyboardSearch(const QString &typed)
{
    if (editTriggers() == NoEditTriggers)
        TitleTree::keyboardSearch(typed);
    else if (!typed.isEmpty() && typed.front().isPrint())
        emit textRefused();
}

bool TreeView::event(QEvent *event)
{
    // These keys are the tree's own, not those of the Edit menu.
    if (event->type() == QEvent::ShortcutOverride && isClipboardKey(*static_cast<QKeyEvent *>(event))) {
        event->accept();
        return true;
    }
    return TitleTree::event(event);
}

bool TreeView::edit(const QModelIndex &index, EditTrigger trigger, QEvent *event)
{
    if (trigger == SelectedClicked
        && (m_clickBringsFocus
            || !titleRect(index).contains(static_cast<QMouseEvent *>(event)->position().toPoint())))
        return false;
    return TitleTree::edit(index, trigger, event);
}

// With its hint, Tab would open the next node's title, and what is typed on would replace that.
void TreeView::closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint)
{
    TitleTree::closeEditor(editor, QAbstractItemDelegate::NoHint);
    // A click on the window's frame gives the focus back to the control that had it, but this field is gone.
    const QWidget *focus = QApplication::focusWidget();
    if (focus && !focus->isWindow() && focus->isAncestorOf(this))
        setFocus();
}

void TreeView::focusInEvent(QFocusEvent *event)
{
    if (event->reason() == Qt::MouseFocusReason || event->reason() == Qt::ActiveWindowFocusReason)
        m_focused.start();
    TitleTree::focusInEvent(event);
}

// An edit waits for the second click of a double-click: its field would take what is typed meanwhile or
// elsewhere.
void TreeView::cancelWaitingEdit()
{
    edit(currentIndex(), CurrentChanged, nullptr);
}

void TreeView::focusOutEvent(QFocusEvent *event)
{
    cancelWaitingEdit();
    TitleTree::focusOutEvent(event);
}

// The focus comes just before the click that brings it.
void TreeView::mousePressEvent(QMouseEvent *event)
{
    constexpr int longestDelay = 300; // ms, when the window manager has to activate the window first
    m_clickBringsFocus = m_focused.isValid() && !m_focused.hasExpired(longestDelay);
    TitleTree::mousePressEvent(event);
}

void TreeView::keyPressEvent(QKeyEvent *event)
{
    cancelWaitingEdit();
    const bool isUpOrDown = event->key() == Qt::Key_Up || event->key() == Qt::Key_Down;
    if (isUpOrDown && currentIndex().isValid() && !selectionModel()->hasSelection())
        return setCurrentIndex(currentIndex()); // Qt would pass over it, and stay where there is no other
    const bool withControl = event->modifiers() & Qt::ControlModifier;
    if (state() != EditingState && isClipboardKey(*event) && (withControl || !currentIndex().isValid()))
        emit clipboardKeyPressed(Qt::Key(event->key()), withControl);
    else
        TitleTree::keyPressEvent(event);
}

void TreeView::initViewItemOption(QStyleOptionViewItem *option) const
{
    TitleTree::initViewItemOption(option);
    if (!(m_appearance.style & TreeAppearance::Images))
        option->decorationSize = {};
}

void TreeView::drawBranches(QPainter *painter, const QRect &rect, const QModelIndex &index) const
{
    if (indentation() == 0 || rect.width() < indentation())
        return;
    const QRect cell(rect.right() + 1 - indentation(), rect.top(), indentation(), rect.height());
    painter->save();
    painter->fillRect(rect, palette().base());
    if (m_appearance.style & TreeAppearance::Lines)
        drawLines(*painter, cell, std::max(rect.left(), -indentation()), index);
    if ((m_appearance.style & TreeAppearance::PlusMinus) && model()->hasChildren(index))
        drawSign(*painter, cell, isExpanded(index));
    painter->restore();
}

QRect TreeView::titleRect(const QModelIndex &index) const
{
    QStyleOptionViewItem option;
    initViewItemOption(&option);
    option.rect = visualRect(index);
    option.showDecorationSelected = false; // else the title's place would reach to the end of the row
    static_cast<const TitleDelegate *>(itemDelegate())->initStyleOption(&option, index);
    return style()->subElementRect(QStyle::SE_ItemViewItemText, &option, this);
}

void TreeView::rowsInserted(const QModelIndex &parent, int first, int last)
{
    TitleTree::rowsInserted(parent, first, last);
    openBranches(parent, first, last);
}

// Not expandAll(), which keeps a persistent index for every leaf and so slows each later change.
void TreeView::openBranches(const QModelIndex &parent, int first, int last)
{
    std::vector<QModelIndex> waiting;
    const auto noteBranches = [&](const QModelIndex &above, int from, int to) {
        for (int row = from; row <= to; ++row) {
            if (const QModelIndex index = model()->index(row, 0, above); model()->hasChildren(index))
                waiting.push_back(index);
        }
    };
    noteBranches(parent, first, last);
    while (!waiting.empty()) {
        const QModelIndex branch = waiting.back();
        waiting.pop_back();
        scheduleDelayedItemsLayout(); // with a layout pending, expand() only takes note
        expand(branch);
        noteBranches(branch, 0, model()->rowCount(branch) - 1);
    }
}

// `cell` is the one beside the node's picture; those of its ancestors lie to the left of it. Lines are thin
// rectangles: a pen's lines leave gaps between the rows on a scaled screen.
void TreeView::drawLines(QPainter &painter, QRect cell, int leftEdge, const QModelIndex &index) const
{
    const auto drawVertical
        = [&](int x, int top, int bottom) { painter.fillRect(x, top, 1, bottom - top + 1, palette().mid()); };
    const QPoint middle = cell.center();
    const bool isFirstRoot = index.row() == 0 && !index.parent().isValid();
    painter.fillRect(QRect(middle, QPoint(cell.right(), middle.y())), palette().mid());
    drawVertical(middle.x(), isFirstRoot ? middle.y() : cell.top(),
        hasNextSibling(index) ? cell.bottom() : middle.y());
    for (QModelIndex above = index.parent(); above.isValid(); above = above.parent()) {
        cell.translate(-indentation(), 0);
        if (cell.left() < leftEdge)
            break;
        if (hasNextSibling(above))
            drawVertical(cell.center().x(), cell.top(), cell.bottom());
    }
}

void TreeView::drawSign(QPainter &painter, const QRect &cell, bool open) const
{
    const auto aroundMiddle = [middle = cell.center()](int across, int down) {
        return QRect(middle - QPoint(across, down), middle + QPoint(across, down));
    };
    const int half = std::min(signSize, cell.width()) / 2;
    const int arm = std::max(1, half - 2);
    painter.fillRect(aroundMiddle(half, half), palette().dark());
    painter.fillRect(aroundMiddle(half - 1, half - 1), palette().base());
    painter.fillRect(aroundMiddle(arm, 0), palette().text());
    if (!open)
        painter.fillRect(aroundMiddle(0, arm), palette().text());
}

} // namespace tarnel
