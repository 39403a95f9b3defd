#include "common/gui/application/guihost.h"
#include "tarnel/core/text/inches.h"
#include "tarnel/docwindow/text/formatdialog.h"
#include "tarnel/docwindow/text/formatdialogs.h"
#include "ui_margindialog.h"

namespace tarnel
{

namespace
{

// In twips. Nothing for a value that is refused, which the user is told.
std::optional<int> typedMargin(QLineEdit &box, int shown, const QString &side)
{
    const double inches = inchesValue(box.text());
    if (inches == inchesValue(inchesText(shown)))
        return shown;
    if (inches >= 0 && inches <= mostInches)
        return twipsOfInches(inches);
    GuiHost::current().refuseValue(
        "La marge " + side + " ne peut pas " + (inches < 0 ? "être négative." : "dépasser 22,75 pouces."),
        "Marge hors limites");
    box.selectAll();
    box.setFocus();
    return {};
}

} // namespace

std::optional<Margins> editMargins(const Margins &current)
{
    FormatDialog<Ui::PageSetupForm> dialog;
    dialog.ui.txtLeft->setText(inchesText(current.left));
    dialog.ui.txtRight->setText(inchesText(current.right));
    dialog.ui.txtLeft->selectAll();
    Margins chosen;
    QObject::connect(dialog.ui.cmdOK, &QPushButton::clicked, &dialog, [&] {
        const auto left = typedMargin(*dialog.ui.txtLeft, current.left, "gauche");
        const auto right = left ? typedMargin(*dialog.ui.txtRight, current.right, "droite") : std::nullopt;
        if (!right)
            return;
        chosen = { *left, *right };
        dialog.accept();
    });
    return dialog.isAccepted() ? std::optional(chosen) : std::nullopt;
}

} // namespace tarnel
