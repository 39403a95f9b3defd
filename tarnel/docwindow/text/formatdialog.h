#pragma once

#include "common/gui/application/guihost.h"
#include "common/gui/help/helpwindow.h"

#include <QDialog>

namespace tarnel
{

// What the small dialogs of formats have in common. `Form` is the class made from their .ui file.
template <class Form> class FormatDialog : public QDialog
{
public:
    FormatDialog()
        : QDialog(dialogParent())
    {
        ui.setupUi(this);
        setHelpTopic(this, "Formats");
    }

    bool isAccepted()
    {
        const DialogPause pause;
        return exec() == Accepted;
    }

    Form ui;
};

} // namespace tarnel
