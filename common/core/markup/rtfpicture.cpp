#include "common/core/markup/rtfpicture.h"

#include "common/core/markup/bitmaps.h"

#include <QBuffer>
#include <QPainter>
#include <cstring>

namespace
{

constexpr double twipsPerMetafileUnit = twipsPerInch / 2540.0; // hundredths of a millimetre
constexpr int pageTextWidth = 9000;
constexpr int pageTextHeight = 13'500;

bool isMetafile(const RtfPicture &picture)
{
    return picture.kind.startsWith("wmetafile") || picture.kind == "emfblip";
}

QImage decode(const RtfPicture &picture)
{
    if (picture.kind.startsWith("dibitmap"))
        return imageOfDib(picture.data);
    if (picture.kind.startsWith("wmetafile"))
        return imageInWmf(picture.data);
    if (picture.kind == "emfblip")
        return imageInEmf(picture.data);
    // By the bytes, since some programs call every picture a PNG.
    return QImage::fromData(picture.data, picture.data.startsWith("\xFF\xD8") ? "JPEG" : "PNG");
}

// In twips, before it is cropped and scaled.
QSizeF wholeSize(const RtfPicture &picture, const QImage &image)
{
    const QMap<QByteArray, int> &measures = picture.measures;
    const QSizeF wanted(measures.value("picwgoal"), measures.value("pichgoal"));
    const QSizeF own(measures.value("picw"), measures.value("pich"));
    if (!wanted.isEmpty())
        return wanted;
    if (!own.isEmpty())
        return own * (isMetafile(picture) ? twipsPerMetafileUnit : twipsPerPixel);
    return image.isNull() ? QSizeF(twipsPerInch, twipsPerInch) : QSizeF(image.size()) * twipsPerPixel;
}

QRectF visiblePart(const RtfPicture &picture, const QSizeF &size)
{
    const auto crop = [&](const char *word) { return std::max(picture.measures.value(word), 0); };
    const QRectF whole(QPointF(), size);
    const QRectF part
        = whole.adjusted(crop("piccropl"), crop("piccropt"), -crop("piccropr"), -crop("piccropb"));
    return part.isValid() ? part : whole;
}

double shownPixels(double twips, int percent)
{
    return std::clamp(twips * (percent > 0 ? percent : 100) / 100, twipsPerPixel, double(longestLength))
        / twipsPerPixel;
}

QImage frame(const QSize &shown)
{
    QImage image(shown.boundedTo({ 400, 400 }), QImage::Format_RGB32);
    image.fill(QColor(245, 245, 245));
    const QRect border = image.rect().adjusted(0, 0, -1, -1);
    QPainter painter(&image);
    painter.setPen(Qt::lightGray);
    painter.drawLine(border.topLeft(), border.bottomRight());
    painter.drawLine(border.bottomLeft(), border.topRight());
    painter.setPen(Qt::gray);
    painter.drawRect(border);
    return image;
}

// No finer than a printer needs, and in a format that is painted without conversion.
QImage forPainting(QImage image, const QSize &shown)
{
    if (image.width() > 4 * shown.width() && image.height() > 4 * shown.height())
        image = image.scaled(3 * shown, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    return image;
}

// Some programs give every picture that they copy an alpha channel.
bool isOpaque(const QImage &image)
{
    if (!image.hasAlphaChannel())
        return true;
    const QImage alpha = image.convertToFormat(QImage::Format_Alpha8);
    const QByteArray full(alpha.width(), '\xFF');
    for (int y = 0; y < alpha.height(); ++y)
        if (memcmp(alpha.constScanLine(y), full.constData(), size_t(full.size())) != 0)
            return false;
    return true;
}

QByteArray encoded(const QImage &image, const char *format, int quality)
{
    QBuffer file;
    image.save(&file, format, quality);
    return file.data();
}

} // namespace

ShownPicture shownPicture(const RtfPicture &picture)
{
    QImage image = decode(picture);
    const QSizeF whole = wholeSize(picture, image);
    const QRectF part = visiblePart(picture, whole);
    const QSizeF size(shownPixels(part.width(), picture.measures.value("picscalex")),
        shownPixels(part.height(), picture.measures.value("picscaley")));
    if (image.isNull())
        return { frame(size.toSize()), size, false };
    if (part.size() != whole) {
        const auto toPixels
            = QTransform::fromScale(image.width() / whole.width(), image.height() / whole.height());
        image = image.copy(toPixels.mapRect(part).toAlignedRect() & image.rect());
    }
    return { forPainting(std::move(image), size.toSize()), size, true };
}

RtfPicture storedPicture(const QImage &image)
{
    // Quick compression: the usual one takes three times as long over a photo, and saves little room.
    constexpr int pngQuality = 70, jpegQuality = 90;
    constexpr int largestPng = 4'000'000;
    QByteArray kind = "pngblip", data = encoded(image, "PNG", pngQuality);
    if (data.size() > largestPng && isOpaque(image)) {
        const QByteArray jpeg = encoded(image, "JPEG", jpegQuality);
        if (!jpeg.isEmpty()) { // an image can be too long for one
            kind = "jpegblip";
            data = jpeg;
        }
    }
    QSize shown = image.size() * twipsPerPixel;
    if (shown.width() > pageTextWidth || shown.height() > pageTextHeight)
        shown.scale(pageTextWidth, pageTextHeight, Qt::KeepAspectRatio);
    return { kind, data,
        { { "picw", image.width() }, { "pich", image.height() }, { "picwgoal", shown.width() },
            { "pichgoal", shown.height() } } };
}
