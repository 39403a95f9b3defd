#include "common/gui/widgets/pictures.h"
#include "tarnel/docwindow/text/formatdialog.h"
#include "tarnel/docwindow/text/formatdialogs.h"
#include "ui_paragraphdialog.h"

namespace tarnel
{

std::optional<Qt::Alignment> chooseAlignment(Qt::Alignment current)
{
    FormatDialog<Ui::RTF_Paragraphe> dialog;
    const struct {
        QRadioButton *button;
        Qt::Alignment alignment;
        QString picture;
    } options[] = {
        { dialog.ui.opnAlign_0, Qt::AlignLeft, "align-left" },
        { dialog.ui.opnAlign_1, Qt::AlignHCenter, "align-centre" },
        { dialog.ui.opnAlign_2, Qt::AlignRight, "align-right" },
    };
    Qt::Alignment chosen;
    for (const auto &option : options) {
        QObject::connect(option.button, &QRadioButton::toggled, &dialog, [&, option](bool checked) {
            if (!checked)
                return;
            chosen = option.alignment;
            setPicture(dialog.ui.picAlign, option.picture);
        });
        if (option.alignment == Qt::AlignLeft || option.alignment == current) {
            option.button->setChecked(true);
            option.button->setFocus();
        }
    }
    return dialog.isAccepted() ? std::optional(chosen) : std::nullopt;
}

} // namespace tarnel
