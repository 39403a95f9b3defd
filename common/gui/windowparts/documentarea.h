#pragma once

class QMdiArea;

void scrollToStart(QMdiArea &area);

// The commands that arrange the document windows of a main window.
void cascadeWindows(QMdiArea &area);
void arrangeWindowIcons(QMdiArea &area);
