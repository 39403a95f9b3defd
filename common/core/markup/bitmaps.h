#pragma once

#include <QImage>

// The bitmaps of older documents. Each function gives a null image for bytes that it cannot draw.

// A device-independent bitmap: a BMP file without its first header.
QImage imageOfDib(QByteArrayView dib);

// The bitmap of a metafile (16-bit, enhanced) that draws this one bitmap and nothing else.
QImage imageInWmf(QByteArrayView metafile);
QImage imageInEmf(QByteArrayView metafile);
