#include "common/gui/widgets/stylesample.h"

#include <QLabel>

void showInStyle(QLabel &sample, const TextStyle &style)
{
    QPalette colours = sample.palette();
    colours.setColor(QPalette::Window, Qt::white);
    colours.setColor(
        QPalette::Active, QPalette::WindowText, style.couleur.isValid() ? style.couleur : Qt::black);
    colours.setColor(
        QPalette::Inactive, QPalette::WindowText, colours.color(QPalette::Active, QPalette::WindowText));
    sample.setPalette(colours);
    sample.setAutoFillBackground(true);
    sample.setFont(style.font());
    // One short line cannot be justified.
    const Alignement shown = style.alignement == Alignement::Justifie ? Alignement::Centre : style.alignement;
    sample.setAlignment(qtAlignment(shown) | Qt::AlignVCenter);
}
