#include "tarnel/docwindow/text/formatdialog.h"
#include "tarnel/docwindow/text/formatdialogs.h"
#include "ui_colourdialog.h"

#include <QToolButton>

namespace tarnel
{

namespace
{

constexpr int swatchColumns = 4;
constexpr QSize swatchSize(26, 26);

const struct {
    QRgb colour;
    const char *name;
} swatches[] = { { 0x000000, "Noir" }, { 0x000080, "Bleu foncé" }, { 0x008000, "Vert foncé" },
    { 0x008080, "Cyan foncé" }, { 0x800000, "Rouge foncé" }, { 0x800080, "Magenta foncé" },
    { 0x808000, "Jaune foncé" }, { 0xC0C0C0, "Gris clair" }, { 0x808080, "Gris" }, { 0x0000FF, "Bleu" },
    { 0x00FF00, "Vert" }, { 0x00FFFF, "Cyan" }, { 0xFF0000, "Rouge" }, { 0xFF00FF, "Magenta" },
    { 0xFFFF00, "Jaune" }, { 0xFFFFFF, "Blanc" } };

QToolButton *makeSwatch(int index)
{
    QPixmap picture(swatchSize);
    picture.fill(QColor(swatches[index].colour));
    auto *button = new QToolButton;
    button->setObjectName("picColorArr_" + QString::number(index));
    button->setIcon(picture);
    button->setIconSize(swatchSize);
    button->setToolTip(swatches[index].name);
    button->setAccessibleName(swatches[index].name);
    return button;
}

} // namespace

std::optional<QColor> choosePaletteColour()
{
    FormatDialog<Ui::RTF_Color> dialog;
    QColor chosen;
    for (int index = 0; index < int(std::size(swatches)); ++index) {
        QToolButton *swatch = makeSwatch(index);
        dialog.ui.swatches->addWidget(swatch, index / swatchColumns, index % swatchColumns);
        QObject::connect(swatch, &QToolButton::clicked, &dialog, [&, index] {
            chosen = QColor(swatches[index].colour);
            dialog.accept();
        });
    }
    return dialog.isAccepted() ? std::optional(chosen) : std::nullopt;
}

} // namespace tarnel
