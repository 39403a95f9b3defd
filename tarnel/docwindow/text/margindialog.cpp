#include "common/gui/application/guihost.h"
#include "tarnel/core/text/inches.h"
#include "tarnel/docwindow/text/formatdialog.h"
#include "tarnel/docwindow/text/formatdialogs.h"
#include "ui_margindialog.h"

namespace tarnel
{

namespace
{

// `margin` comes as it is shown, and is emptied when the user left it alone. False for a value that is
// refused, which the user is told.
bool readMargin(QLineEdit &box, const QString &side, std::optional<int> &margin)
{
    const double inches = inchesValue(box.text());
    if (!box.isModified() || (!margin && box.text().isEmpty())) {
        margin.reset();
    } else if (margin && inches == inchesValue(inchesText(*margin))) {
        return true; // it keeps its exact twips
    } else if (inches >= 0 && inches <= mostInches) {
        margin = twipsOfInches(inches);
    } else {
        GuiHost::current().refuseValue(
            "La marge " + side + " ne peut pas " + (inches < 0 ? "être négative." : "dépasser 22,75 pouces."),
            "Marge hors limites");
        box.selectAll();
        box.setFocus();
        return false;
    }
    return true;
}

QString shownText(std::optional<int> margin)
{
    return margin ? inchesText(*margin) : QString();
}

} // namespace

std::optional<Margins> editMargins(const Margins &current)
{
    FormatDialog<Ui::PageSetupForm> dialog;
    dialog.ui.txtLeft->setText(shownText(current.left));
    dialog.ui.txtRight->setText(shownText(current.right));
    dialog.ui.txtLeft->selectAll();
    Margins typed;
    QObject::connect(dialog.ui.cmdOK, &QPushButton::clicked, &dialog, [&] {
        typed = current;
        if (readMargin(*dialog.ui.txtLeft, "gauche", typed.left)
            && readMargin(*dialog.ui.txtRight, "droite", typed.right))
            dialog.accept();
    });
    return dialog.isAccepted() ? std::optional(typed) : std::nullopt;
}

} // namespace tarnel
