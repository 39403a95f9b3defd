#include "common/gui/windows/gridliste.h"

#include "common/core/files.h"
#include "common/core/table.h"
#include "common/gui/devices/prtpreview.h"
#include "common/gui/dialogs/dialogs.h"
#include "common/gui/widgets/tablemodel.h"
#include "ui_gridliste.h"

#include <QDialog>
#include <QHeaderView>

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
    QObject::connect(ui.cmdImprimer, &QPushButton::clicked, &window,
        [&] { PrtPreview(&window).DisplayGridLandscape(table, title); });
    QObject::connect(ui.cmdExporter, &QPushButton::clicked, &window, [&] { GridExportDialog(table); });
    if (window.exec() != QDialog::Accepted)
        return {};
    return selection->selectedRows().first().row();
}
