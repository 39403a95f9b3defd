#include "common/gui/windows/gridliste.h"

#include "common/core/files.h"
#include "common/core/table.h"
#include "common/core/text.h"
#include "common/gui/dialogs.h"
#include "common/gui/printing.h"
#include "ui_gridliste.h"

#include <QAbstractTableModel>
#include <QDialog>
#include <QHeaderView>

namespace
{

// Reads the table where it stands, however long it is.
class TableModel : public QAbstractTableModel
{
public:
    TableModel(const Table &table, QObject *parent)
        : QAbstractTableModel(parent)
        , m_table(table)
        , m_columns(table.header.size())
    {
        for (const QStringList &row : table.rows)
            m_columns = qMax(m_columns, row.size());
    }

    int rowCount(const QModelIndex &parent) const override
    {
        return parent.isValid() ? 0 : m_table.rows.size();
    }
    int columnCount(const QModelIndex &parent) const override { return parent.isValid() ? 0 : m_columns; }
    QVariant data(const QModelIndex &index, int role) const override
    {
        if (role != Qt::DisplayRole)
            return {};
        return oneLine(m_table.rows[index.row()].value(index.column()));
    }
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override
    {
        if (role != Qt::DisplayRole || orientation == Qt::Vertical)
            return QAbstractTableModel::headerData(section, orientation, role);
        return m_table.header.value(section);
    }

private:
    const Table &m_table;
    qsizetype m_columns;
};

} // namespace

void GridExportDialog(const Table &table)
{
    QStringList names;
    for (const TableFormat &format : tableFormats())
        names += format.name;
    const auto choice = iGetDialogSelect("Exporter le tableau courant au format ASCII :", names);
    if (!choice)
        return;
    const TableFormat &format = tableFormats()[*choice];
    const QString path = sGetDialogSaveFile(
        "Fichier" + format.extension, format.dialogTitle, format.filter, format.extension);
    if (path.isEmpty())
        return;
    const BusyScope busy;
    if (const Outcome written = exportTable(table, format, path); !written)
        MsgErreurFichier(path, FileTrouble::NotWritten, written.reason());
}

std::optional<int> chooseInTable(const Table &table, const QString &title, QWidget *parent)
{
    QDialog window(parent);
    Ui::Lib_GridListe ui;
    ui.setupUi(&window);
    ui.LibelleGrid->setText(title);
    ui.GridListe->setModel(new TableModel(table, &window));
    ui.GridListe->horizontalHeader()->setVisible(!table.header.isEmpty());
    ui.GridListe->resizeColumnsToContents();

    const QItemSelectionModel *selection = ui.GridListe->selectionModel();
    QObject::connect(selection, &QItemSelectionModel::selectionChanged, &window,
        [&] { ui.cmdSelection->setEnabled(selection->hasSelection()); });
    QObject::connect(
        ui.cmdImprimer, &QPushButton::clicked, &window, [&] { previewTable(table, title, &window); });
    QObject::connect(ui.cmdExporter, &QPushButton::clicked, &window, [&] { GridExportDialog(table); });
    if (window.exec() != QDialog::Accepted)
        return {};
    return selection->selectedRows().first().row();
}
