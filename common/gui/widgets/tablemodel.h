#pragma once

#include <QAbstractTableModel>

struct Table;

// Reads the table where it stands, however long it is: the table must outlive the model.
class TableModel : public QAbstractTableModel
{
public:
    TableModel(const Table &table, QObject *parent);

    int rowCount(const QModelIndex &parent) const override;
    int columnCount(const QModelIndex &parent) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

private:
    const Table &m_table;
    qsizetype m_columns;
};
