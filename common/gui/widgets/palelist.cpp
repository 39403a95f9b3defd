#include "common/gui/widgets/palelist.h"

#include <QWidget>

void makePale(QWidget &list, const QColor &text)
{
    QPalette colours = list.palette();
    colours.setColor(QPalette::Base, QColor(0xFF, 0xFF, 0xE0));
    colours.setColor(QPalette::Text, text);
    list.setPalette(colours);
}
