#include "common/core/host.h"
#include "common/core/text.h"
#include "tarnel/core/text/inches.h"
#include "tarnel/docwindow/text/formatdialog.h"
#include "tarnel/docwindow/text/formatdialogs.h"
#include "ui_tabdialog.h"

#include <algorithm>

namespace tarnel
{

namespace
{

class TabDialog : public FormatDialog<Ui::RTF_Tab>
{
public:
    explicit TabDialog(const QList<RtfTab> &tabs)
        : m_tabs(tabs)
    {
        for (const RtfTab &tab : tabs)
            ui.lstTabs->addItem((tab.position < 0 ? "" : " ") + inchesText(tab.position));
        connect(ui.txtTabStop, &QLineEdit::textChanged, this, &TabDialog::followText);
        connect(ui.lstTabs, &QListWidget::itemSelectionChanged, this, &TabDialog::followSelection);
        connect(ui.cmdSet, &QPushButton::clicked, this, &TabDialog::add);
        connect(ui.cmdClear, &QPushButton::clicked, this, &TabDialog::remove);
        connect(ui.cmdClearAll, &QPushButton::clicked, this, &TabDialog::removeAll);
    }

    const QList<RtfTab> &tabs() const { return m_tabs; }
    bool isChanged() const { return m_changed; }

private:
    // -1 for none.
    int selectedRow() const { return ui.lstTabs->row(ui.lstTabs->selectedItems().value(0)); }
    bool shows(int row, double inches) const { return inchesValue(ui.lstTabs->item(row)->text()) == inches; }

    // Also finds a stop that stands at the same twip under another text.
    int rowOf(double inches) const
    {
        if (const int selected = selectedRow(); selected >= 0 && shows(selected, inches))
            return selected;
        const bool isValid = inches >= 0 && inches <= mostInches;
        for (int row = 0; row < m_tabs.size(); ++row)
            if (shows(row, inches) || (isValid && m_tabs[row].position == twipsOfInches(inches)))
                return row;
        return -1;
    }

    void followText(const QString &text)
    {
        const int row = text.isEmpty() ? -1 : rowOf(inchesValue(text));
        if (row >= 0)
            ui.lstTabs->setCurrentRow(row, QItemSelectionModel::ClearAndSelect);
        ui.cmdSet->setEnabled(!text.isEmpty() && row < 0);
        ui.cmdClear->setEnabled(!text.isEmpty() && selectedRow() >= 0);
    }

    void followSelection()
    {
        if (const int row = selectedRow(); row >= 0) {
            ui.txtTabStop->setText(trimBlanks(ui.lstTabs->item(row)->text()));
            followText(ui.txtTabStop->text()); // which may have been the same
        } else {
            ui.cmdClear->setEnabled(false);
        }
    }

    QString refusal(const QString &text) const
    {
        if (trimBlanks(text).isEmpty())
            return "Vous devez saisir une position";
        if (const double inches = inchesValue(text); inches < 0 || inches > mostInches)
            return "La position doit être comprise entre 0 et 22,75 pouces.";
        if (m_tabs.size() >= mostTabStops)
            return QString("Un paragraphe ne peut pas avoir plus de %1 tabulations.").arg(mostTabStops);
        return {};
    }

    void add()
    {
        const QString text = ui.txtTabStop->text();
        if (const QString refused = refusal(text); !refused.isEmpty()) {
            InfoMessage(refused);
        } else {
            const RtfTab tab{ twipsOfInches(inchesValue(text)) };
            const auto row
                = int(std::ranges::lower_bound(m_tabs, tab.position, {}, &RtfTab::position) - m_tabs.begin());
            m_tabs.insert(row, tab);
            m_changed = true;
            ui.lstTabs->insertItem(row, text);
            followText(text);
        }
        ui.txtTabStop->selectAll();
        ui.txtTabStop->setFocus();
    }

    void remove()
    {
        const int row = selectedRow();
        ui.lstTabs->selectionModel()->clear(); // else the neighbour would be selected in its place
        m_tabs.removeAt(row);
        m_changed = true;
        delete ui.lstTabs->takeItem(row);
        followText(ui.txtTabStop->text());
        ui.cmdSet->setFocus();
    }

    void removeAll()
    {
        m_tabs.clear();
        m_changed = true;
        ui.lstTabs->clear();
        ui.txtTabStop->clear();
        ui.txtTabStop->setFocus();
    }

    QList<RtfTab> m_tabs; // one for each row of the list, by position
    bool m_changed = false; // other paragraphs may differ from what is shown, so comparing would not do
};

} // namespace

std::optional<QList<RtfTab>> editTabStops(const QList<RtfTab> &current)
{
    TabDialog dialog(current);
    return dialog.isAccepted() && dialog.isChanged() ? std::optional(dialog.tabs()) : std::nullopt;
}

} // namespace tarnel
