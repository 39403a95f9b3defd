#pragma once

#include "common/gui/widgets/mousetext.h"

#include <QTextBrowser>

using HelpPage = MouseText<QTextBrowser>;
