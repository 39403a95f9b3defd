#include "common/gui/widgets/titletree.h"

#include <QHeaderView>
#include <QMouseEvent>

TitleTree::TitleTree(QWidget *parent)
    : QTreeView(parent)
{
    header()->setStretchLastSection(false);
    header()->setResizeContentsPrecision(0); // the rows in sight
}

void TitleTree::fitColumn()
{
    m_widestRow = std::max(m_widestRow, sizeHintForColumn(0));
    const int width = std::min(std::max(m_widestRow, viewport()->width()), header()->maximumSectionSize());
    if (width != columnWidth(0))
        setColumnWidth(0, width);
}

void TitleTree::paintEvent(QPaintEvent *event)
{
    fitColumn();
    QTreeView::paintEvent(event);
}

void TitleTree::mouseMoveEvent(QMouseEvent *event)
{
    if (event->buttons() == Qt::NoButton)
        QTreeView::mouseMoveEvent(event);
}

QItemSelectionModel::SelectionFlags TitleTree::selectionCommand(
    const QModelIndex &index, const QEvent *event) const
{
    if (event && event->type() == QEvent::MouseButtonRelease)
        return QItemSelectionModel::NoUpdate;
    return QTreeView::selectionCommand(index, event);
}
