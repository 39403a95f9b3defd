#include "common/gui/widgets/recordview.h"

#include <QAbstractListModel>
#include <QApplication>
#include <QHash>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QTimer>
#include <algorithm>

class RecordView::Records : public QAbstractListModel
{
public:
    using QAbstractListModel::QAbstractListModel;

    std::function<QString(RecordId)> text;
    std::function<bool(RecordId, RecordId)> before;

    int rowCount(const QModelIndex &parent = {}) const override
    {
        return parent.isValid() ? 0 : int(m_ids.size());
    }
    QVariant data(const QModelIndex &index, int role) const override
    {
        if (!index.isValid()) // Ctrl+C asks for the current item even when there is none
            return {};
        if (role == Qt::DisplayRole)
            return text(at(index.row()));
        if (role == Qt::ToolTipRole) // for what the list is too narrow to show; a title may look like markup
            return "<qt>" + text(at(index.row())).toHtmlEscaped() + "</qt>";
        return {};
    }

    RecordId at(int row) const { return m_ids[size_t(row)]; }
    const std::vector<RecordId> &all() const { return m_ids; }
    int rowOf(RecordId id) const
    {
        const auto found = std::find(m_ids.begin(), m_ids.end(), id);
        return found == m_ids.end() ? -1 : int(found - m_ids.begin());
    }

    void fill(std::vector<RecordId> ids)
    {
        beginResetModel();
        m_ids = std::move(ids);
        endResetModel();
    }
    void insert(RecordId id)
    {
        const auto place = std::upper_bound(m_ids.begin(), m_ids.end(), id, before);
        const int row = int(place - m_ids.begin());
        beginInsertRows({}, row, row);
        m_ids.insert(place, id);
        endInsertRows();
    }
    void remove(int row)
    {
        beginRemoveRows({}, row, row);
        m_ids.erase(m_ids.begin() + row);
        endRemoveRows();
    }
    void refresh(int row)
    {
        const RecordId id = at(row);
        const auto here = m_ids.begin() + row;
        // The others are in order on either side of it.
        auto place = std::upper_bound(m_ids.begin(), here, id, before);
        if (place == here)
            place = std::upper_bound(here + 1, m_ids.end(), id, before);
        const int target = int(place - m_ids.begin()); // counted before the move
        if (target != row && target != row + 1) {
            beginMoveRows({}, row, row, {}, target);
            if (target < row)
                std::rotate(place, here, here + 1);
            else
                std::rotate(here, here + 1, place);
            endMoveRows();
        }
        const QModelIndex changed = index(target > row ? target - 1 : target);
        emit dataChanged(changed, changed);
    }

private:
    std::vector<RecordId> m_ids;
};

RecordView::RecordView(QWidget *parent)
    : QListView(parent)
    , m_records(new Records(this))
{
    setModel(m_records);
    setUniformItemSizes(true);
    setTextElideMode(Qt::ElideRight);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setSelectionMode(SingleSelection);
    setEditTriggers(NoEditTriggers);
}

void RecordView::setOrder(
    std::function<QString(RecordId)> text, std::function<bool(RecordId, RecordId)> before)
{
    m_records->text = std::move(text);
    m_records->before = std::move(before);
}

void RecordView::setRecords(std::vector<RecordId> sorted)
{
    const QScopedValueRollback quiet(m_quiet, true);
    m_records->fill(std::move(sorted));
}

void RecordView::follow(RecordId id, bool belongs)
{
    if (!belongs)
        remove(id);
    else if (contains(id))
        refresh(id);
    else
        insert(id);
}

// Qt tells of a changed selection also when rows come, go or move beside the selected one.
void RecordView::insert(RecordId id)
{
    const QScopedValueRollback quiet(m_quiet, true);
    m_records->insert(id);
}

void RecordView::refresh(RecordId id)
{
    const QScopedValueRollback quiet(m_quiet, true);
    if (const int row = m_records->rowOf(id); row >= 0)
        m_records->refresh(row);
}

void RecordView::remove(RecordId id)
{
    const int row = m_records->rowOf(id);
    if (row < 0)
        return;
    // Qt would select the neighbour.
    if (selected() == id)
        select({});
    const QScopedValueRollback quiet(m_quiet, true);
    m_records->remove(row);
}

int RecordView::count() const
{
    return m_records->rowCount();
}

bool RecordView::contains(RecordId id) const
{
    return m_records->rowOf(id) >= 0;
}

std::optional<RecordId> RecordView::selected() const
{
    const QModelIndexList rows = selectionModel()->selectedIndexes();
    return rows.isEmpty() ? std::nullopt : std::optional(m_records->at(rows.first().row()));
}

void RecordView::select(std::optional<RecordId> id)
{
    const QScopedValueRollback quiet(m_quiet, true);
    const int row = id ? m_records->rowOf(*id) : -1;
    if (row < 0)
        selectionModel()->clear();
    else
        setCurrentIndex(m_records->index(row));
}

void RecordView::reveal(RecordId id)
{
    if (const int row = m_records->rowOf(id); row >= 0)
        scrollTo(m_records->index(row));
}

std::vector<RecordId> RecordView::selectedRecords() const
{
    std::vector<RecordId> ids;
    for (int row = 0; row < count(); ++row)
        if (selectionModel()->isRowSelected(row))
            ids.push_back(m_records->at(row));
    return ids;
}

const std::vector<RecordId> &RecordView::records() const
{
    return m_records->all();
}

void RecordView::selectionChanged(const QItemSelection &selected, const QItemSelection &deselected)
{
    QListView::selectionChanged(selected, deselected);
    if (m_quiet)
        return;
    const auto wanted = this->selected();
    const QModelIndexList before = deselected.indexes();
    emit chosen(before.isEmpty() ? std::nullopt : std::optional(m_records->at(before.front().row())));
    // Whoever put the selection back did so before Qt set the current item.
    if (this->selected() != wanted)
        QTimer::singleShot(0, this, [this] { select(this->selected()); });
}

void RecordView::mousePressEvent(QMouseEvent *event)
{
    const bool wasSelected = selectionModel()->isSelected(indexAt(event->position().toPoint()));
    QListView::mousePressEvent(event);
    if (wasSelected && event->button() == Qt::LeftButton && event->modifiers() == Qt::NoModifier)
        emit chosenAgain();
}

// A click chooses the record that it began on, also when the hand slips.
void RecordView::mouseMoveEvent(QMouseEvent *event)
{
    if (selectionMode() != SingleSelection || event->buttons() == Qt::NoButton)
        QListView::mouseMoveEvent(event);
}

void RecordView::keyPressEvent(QKeyEvent *event)
{
    static const QHash<int, CursorAction> jumps{ { Qt::Key_Home, MoveHome }, { Qt::Key_End, MoveEnd },
        { Qt::Key_PageUp, MovePageUp }, { Qt::Key_PageDown, MovePageDown } };
    if (selectionMode() != SingleSelection)
        QListView::keyPressEvent(event);
    else if (const auto jump = jumps.find(event->key()); jump != jumps.end())
        setCurrentIndex(moveCursor(*jump, event->modifiers())); // Qt selects twice, also what was refused
    else if (event->key() == Qt::Key_Up || event->key() == Qt::Key_Down)
        step(event->key() == Qt::Key_Up ? -1 : 1);
    else if (event->key() == Qt::Key_Delete)
        emit deletePressed();
    else if (event->text().isEmpty() || !event->text().front().isPrint())
        QListView::keyPressEvent(event);
    else
        emit characterTyped(event->text().front());
}

// The fields beside the list go on showing the record: a click beside the entries, or one with Ctrl, must not
// part them from it.
QItemSelectionModel::SelectionFlags RecordView::selectionCommand(
    const QModelIndex &index, const QEvent *event) const
{
    const bool isRelease = event && event->type() == QEvent::MouseButtonRelease;
    if (selectionMode() == SingleSelection
        && (isRelease || !index.isValid() || selectionModel()->isSelected(index)))
        return QItemSelectionModel::NoUpdate;
    return QListView::selectionCommand(index, event);
}

void RecordView::step(int rows)
{
    const auto before = selected();
    const int row = before ? m_records->rowOf(*before) + rows : 0;
    if (row >= 0 && row < count())
        setCurrentIndex(m_records->index(row));
    else
        QApplication::beep();
}
