#pragma once

#include <QString>
#include <vector>

class QWidget;

// What one program calls a control of a shared window. An empty member leaves it as the .ui file has it.
struct ControlWording {
    QString control; // its name in the .ui file
    QString name;
    QString text;
};
using Wording = std::vector<ControlWording>;

// Controls that this window does not have are passed over.
void applyWording(QWidget &window, const Wording &wording);
