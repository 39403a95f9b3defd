#pragma once

#include <QColor>

class QWidget;

// The lists from which something is chosen are pale yellow, on a dark desktop too.
void makePale(QWidget &list, const QColor &text = Qt::black);
