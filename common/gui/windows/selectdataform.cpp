#include "common/gui/windows/selectdataform.h"

#include "common/gui/application/guihost.h"
#include "common/gui/devices/prtpreview.h"
#include "common/gui/help/helpline.h"
#include "common/gui/widgets/tablemodel.h"
#include "ui_selectdataform.h"

#include <QDialog>
#include <QHeaderView>
#include <QStyle>

namespace
{

// All columns stay in sight: those with texts wider than their heading share what the others leave.
void shareWidth(QTableView &grid)
{
    QHeaderView *header = grid.horizontalHeader();
    grid.resizeColumnsToContents();
    for (int column = 0; column < header->count(); ++column)
        if (header->sectionSize(column) > header->sectionSizeHint(column))
            header->setSectionResizeMode(column, QHeaderView::Stretch);
    header->setStretchLastSection(header->stretchSectionCount() == 0);
}

class LibA_selectDataForm : public QDialog
{
public:
    explicit LibA_selectDataForm(const RecordSelection &records);

    int selectedRow() const { return m_ui.DBGridData->selectionModel()->selectedRows().value(0).row(); }

private:
    void fillGrid();
    void connectNavigation();
    int lastRow() const { return int(m_records.table.rows.size()) - 1; }

    Ui::LibA_selectDataForm m_ui;
    const RecordSelection &m_records;
};

LibA_selectDataForm::LibA_selectDataForm(const RecordSelection &records)
    : QDialog(dialogParent())
    , m_records(records)
{
    static const QString captions[] = { "Ouvrir", "Supprimer", "Ajouter", "Mettre à jour" };
    m_ui.setupUi(this);
    setWindowTitle(records.windowTitle);
    m_ui.GridCaption->setText(records.gridTitle);
    m_ui.cmdOpen->setText(captions[int(records.mode)]);
    m_ui.LesData->setVisible(!records.basePath.isEmpty());
    m_ui.BasePath->setPath(records.basePath);
    showHelpLines(this, m_ui.PanelAide);
    fillGrid();
    connectNavigation();
    connect(m_ui.cmdImprimer, &QPushButton::clicked, this,
        [this] { PrtPreview(this).DisplayDBGridLandscape(m_records.table, m_records.gridTitle); });
}

void LibA_selectDataForm::fillGrid()
{
    QTableView *grid = m_ui.DBGridData;
    grid->setModel(new TableModel(m_records.table, this));
    shareWidth(*grid);

    const auto followSelection = [this] { m_ui.cmdOpen->setEnabled(selectedRow() >= 0); };
    connect(grid->selectionModel(), &QItemSelectionModel::selectionChanged, this, followSelection);
    connect(grid, &QTableView::doubleClicked, m_ui.cmdOpen, &QPushButton::click);
    grid->selectRow(0);
    grid->setFocus();
    followSelection();
}

void LibA_selectDataForm::connectNavigation()
{
    const auto leadTo = [this](QToolButton *button, QStyle::StandardPixmap picture, auto row) {
        button->setIcon(style()->standardIcon(picture));
        connect(button, &QToolButton::clicked, this,
            [this, row] { m_ui.DBGridData->selectRow(std::max(0, std::min(row(), lastRow()))); });
    };
    leadTo(m_ui.FirstRow, QStyle::SP_MediaSkipBackward, [] { return 0; });
    leadTo(m_ui.PreviousRow, QStyle::SP_MediaSeekBackward, [this] { return selectedRow() - 1; });
    leadTo(m_ui.NextRow, QStyle::SP_MediaSeekForward, [this] { return selectedRow() + 1; });
    leadTo(m_ui.LastRow, QStyle::SP_MediaSkipForward, [this] { return lastRow(); });
}

} // namespace

std::optional<qint64> ShowQuerySelection(const RecordSelection &records)
{
    if (records.table.header.isEmpty()) {
        InfoMessage("Impossible de charger la requête, la liste des items est vide");
        return {};
    }
    const DialogPause pause;
    LibA_selectDataForm window(records);
    if (window.exec() != QDialog::Accepted || window.selectedRow() < 0)
        return {};
    return records.numbers.at(window.selectedRow());
}
