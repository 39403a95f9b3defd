#pragma once

#include "common/core/host.h"

class QWidget;

// Shows Qt's own file dialog, in French, and returns the chosen path or nothing.
QString runFileChooser(const FileQuestion &question, QWidget *parent);
