#include "common/gui/widgets/palelist.h"

#include <QComboBox>

void makePale(QWidget &list, const QColor &text)
{
    QPalette colours = list.palette();
    const QColor pale(0xFF, 0xFF, 0xE0);
    for (const auto group : { QPalette::Active, QPalette::Inactive }) { // a disabled list stays grey
        colours.setColor(group, QPalette::Base, pale);
        colours.setColor(group, QPalette::Text, text);
        if (qobject_cast<QComboBox *>(&list)) { // closed, it is drawn as a button
            colours.setColor(group, QPalette::Button, pale);
            colours.setColor(group, QPalette::ButtonText, text);
        }
    }
    list.setPalette(colours);
}
