#pragma once

#include "common/gui/widgets/textcontrol.h"

#include <QTextBrowser>

using HelpPage = TextControl<QTextBrowser>;
