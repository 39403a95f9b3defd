#include "common/gui/windowparts/wording.h"

#include <QVariant>
#include <QWidget>

void applyWording(QWidget &window, const Wording &wording)
{
    for (const auto &[name, newName, text] : wording) {
        auto *control = window.findChild<QWidget *>(name);
        if (control && !text.isEmpty())
            control->setProperty("text", text);
        if (control && !newName.isEmpty())
            control->setObjectName(newName);
    }
}
