#pragma once

#include <QColor>
#include <QString>
#include <optional>

class QWidget;

// Up to six hexadecimal digits, two for each of red, green and blue, the first ones possibly left out.
// Nothing for any other text.
std::optional<QColor> Hexa2RGB(const QString &text);

// Lets the user choose a colour, beginning with the one given (a leading "#" aside), with white when the text
// is empty. Six digits in capitals, without "#"; nothing when cancelled.
std::optional<QString> sGetDialogRGBbyString(const QString &text, QWidget *parent = nullptr);
