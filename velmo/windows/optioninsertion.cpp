#include "velmo/windows/optioninsertion.h"

#include "ui_optioninsertion.h"

#include <QApplication>

namespace velmo
{

std::optional<Insertion> askInsertion(Kind kind)
{
    QDialog dialog(QApplication::activeWindow());
    Ui::OptionInsertion ui;
    ui.setupUi(&dialog);
    if (kind == Kind::Biblio) {
        // Two references with one key in one theme would not be told apart: they are always looked for.
        ui.CheckDouble->setText("Supprimer les références en double :");
        ui.CheckDouble->setEnabled(false);
        ui.OptionInserer->setText("Priorité aux références de la Bibliographie à insérer.");
        ui.OptionExistant->setText("Priorité aux références existantes de la Bibliographie en cours.");
    }
    if (dialog.exec() != QDialog::Accepted)
        return {};
    return Insertion{ ui.CheckDouble->isChecked(),
        ui.OptionExistant->isChecked() ? Insertion::Priority::Existing : Insertion::Priority::Incoming };
}

} // namespace velmo
