#pragma once

#include "common/core/markup/rtfdocument.h"

namespace tarnel
{

// The format of a unit that nobody has formatted: the default TextStyle, and a tab stop every half inch.

QList<RtfTab> unitTabStops();
// Once for each document that is to hold units.
void setUpUnitDocument(QTextDocument &document);
// What is loaded for a node without text.
const QByteArray &emptyUnit();
RichText unitOfPlainText(const QString &text);

} // namespace tarnel
