#pragma once

#include "common/gui/widgets/dragsource.h"

#include <QTextBrowser>

using HelpPage = DragSource<QTextBrowser>;
