#include "common/gui/widgets/palelist.h"

#include <QComboBox>

void makePale(QWidget &list, const QColor &text)
{
    QPalette colours = list.palette();
    colours.setColor(QPalette::Base, QColor(0xFF, 0xFF, 0xE0));
    colours.setColor(QPalette::Text, text);
    if (qobject_cast<QComboBox *>(&list)) { // closed, it is drawn as a button
        colours.setColor(QPalette::Active, QPalette::Button, colours.color(QPalette::Base));
        colours.setColor(QPalette::Inactive, QPalette::Button, colours.color(QPalette::Base));
        colours.setColor(QPalette::Active, QPalette::ButtonText, text);
        colours.setColor(QPalette::Inactive, QPalette::ButtonText, text);
    }
    list.setPalette(colours);
}
