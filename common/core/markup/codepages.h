#pragma once

#include <QByteArray>
#include <QString>

// The encodings of older documents, by the numbers that Windows gives them.

constexpr int westernPage = 1252;
constexpr int macintoshPage = 10000;
constexpr int symbolPage = 42; // a font whose bytes are signs, not letters

// The code page of a font's character set; 0 for a set that is the document's own.
int pageOfCharset(int charset);

// The font of Greek letters and mathematical signs.
bool isSymbolFont(const QString &font);

// What a byte means in a font of signs. One without a counterpart in Unicode keeps the private character,
// U+F000 and up, under which the font holds it.
QChar signOf(uchar byte, const QString &font);
bool isPrivateSign(QChar character);

// An unknown page reads as the western one. `font` tells which signs a symbol font holds.
QString decodePage(const QByteArray &bytes, int page, const QString &font = {});
