#pragma once

#include "common/core/markup/rtfparagraph.h"

#include <QImage>

// What an editor shows of a picture. The picture itself is never changed by being shown.
struct ShownPicture {
    QImage image; // an empty frame for a picture that cannot be drawn
    QSizeF size; // in pixels
    bool isDrawn = false;
};
ShownPicture shownPicture(const RtfPicture &picture);

// An image as a picture to store, shown no wider than the text of a page. It loses nothing, unless it is a
// large photo: that becomes a JPEG, a tenth of the size.
RtfPicture storedPicture(const QImage &image);
