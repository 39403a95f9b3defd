#include "common/gui/widgets/tablemodel.h"

#include "common/core/table.h"
#include "common/core/text.h"

TableModel::TableModel(const Table &table, QObject *parent)
    : QAbstractTableModel(parent)
    , m_table(table)
    , m_columns(table.header.size())
{
    for (const QStringList &row : table.rows)
        m_columns = qMax(m_columns, row.size());
}

int TableModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : m_table.rows.size();
}

int TableModel::columnCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : m_columns;
}

QVariant TableModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid() || role != Qt::DisplayRole)
        return {};
    return oneLine(m_table.rows[index.row()].value(index.column()));
}

QVariant TableModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (role != Qt::DisplayRole || orientation == Qt::Vertical)
        return QAbstractTableModel::headerData(section, orientation, role);
    return m_table.header.value(section);
}
