#include "common/core/markup/bitmaps.h"

#include "common/core/binary.h"

#include <QHash>
#include <QSet>
#include <QtEndian>
#include <optional>

namespace
{

QByteArrayView piece(QByteArrayView bytes, qint64 offset, qint64 length)
{
    return length >= 0 && offset + length <= bytes.size() ? bytes.sliced(offset, length) : QByteArrayView();
}

// Behind the header and the table of colours.
qint64 offsetOfPixels(QByteArrayView dib)
{
    constexpr int oldHeaderSize = 12;
    constexpr int usualHeaderSize = 40;
    constexpr int bitFields = 3;
    const qint64 header = numberAt<quint32>(dib, 0);
    const bool isOld = header == oldHeaderSize;
    const qint64 depth = numberAt<quint16>(dib, isOld ? 10 : 14);
    qint64 colors = isOld ? 0 : numberAt<quint32>(dib, 32);
    if (colors == 0 && depth <= 8)
        colors = 1 << depth;
    const bool hasMasks = header == usualHeaderSize && numberAt<quint32>(dib, 16) == bitFields;
    return header + colors * (isOld ? 3 : 4) + (hasMasks ? 12 : 0);
}

QImage imageOf(QByteArrayView description, QByteArrayView pixels)
{
    constexpr int fileHeaderSize = 14;
    QByteArray file = QByteArray("BM").leftJustified(fileHeaderSize, '\0');
    qToLittleEndian(quint32(fileHeaderSize + description.size()), file.data() + 10);
    file.append(description).append(pixels);
    qToLittleEndian(quint32(file.size()), file.data() + 2);
    return pixels.isEmpty() ? QImage() : QImage::fromData(file, "BMP");
}

// The records that draw lines, shapes, texts or bitmaps of another kind; all others only set a state.
bool drawsInWmf(int function)
{
    static const QSet<int> drawing
        = { 0x0213, 0x0228, 0x012A, 0x012B, 0x0324, 0x0325, 0x0418, 0x0419, 0x041B, 0x041F, 0x0429, 0x0521,
              0x0538, 0x0548, 0x061C, 0x061D, 0x0817, 0x081A, 0x0830, 0x0922, 0x0A32, 0x0B23 };
    return drawing.contains(function);
}

bool drawsInEmf(qint64 type)
{
    static const std::pair<int, int> drawing[]
        = { { 2, 8 }, { 15, 15 }, { 41, 47 }, { 53, 56 }, { 62, 64 }, { 71, 74 }, { 78, 79 }, { 83, 92 },
              { 96, 97 }, { 108, 108 }, { 114, 114 }, { 116, 116 }, { 118, 118 } };
    return std::ranges::any_of(
        drawing, [&](auto range) { return type >= range.first && type <= range.second; });
}

} // namespace

QImage imageOfDib(QByteArrayView dib)
{
    const qint64 pixels = offsetOfPixels(dib);
    return pixels < dib.size() ? imageOf(dib.first(pixels), dib.sliced(pixels)) : QImage();
}

QImage imageInWmf(QByteArrayView metafile)
{
    constexpr qint64 placeableKey = 0x9AC6CDD7;
    constexpr int placeableSize = 22;
    constexpr int headerSize = 18;
    // Where the bitmap begins in the records DibBitBlt, DibStretchBlt, SetDibToDev and StretchDib.
    static const QHash<int, int> bitmapAt
        = { { 0x0940, 22 }, { 0x0B41, 26 }, { 0x0D33, 24 }, { 0x0F43, 28 } };

    std::optional<QByteArrayView> dib;
    qint64 at = headerSize + (numberAt<quint32>(metafile, 0) == placeableKey ? placeableSize : 0);
    while (at < metafile.size()) {
        const QByteArrayView record = piece(metafile, at, 2 * qint64(numberAt<quint32>(metafile, at)));
        const int function = int(numberAt<quint16>(record, 4));
        if (function == 0)
            break;
        if (drawsInWmf(function) || (dib && bitmapAt.contains(function)))
            return {};
        if (const int offset = bitmapAt.value(function))
            dib = piece(record, offset, record.size() - offset);
        at += record.size();
    }
    return dib ? imageOfDib(*dib) : QImage();
}

QImage imageInEmf(QByteArrayView metafile)
{
    // Where the records BitBlt, StretchBlt, SetDIBitsToDevice and StretchDIBits tell the offsets and lengths
    // of their bitmap's description and pixels.
    static const QHash<qint64, int> placesAt = { { 76, 84 }, { 77, 84 }, { 80, 48 }, { 81, 48 } };

    QByteArrayView description;
    QByteArrayView pixels;
    for (qint64 at = 0; at < metafile.size();) {
        const QByteArrayView record = piece(metafile, at, numberAt<quint32>(metafile, at + 4));
        const qint64 type = numberAt<quint32>(record, 0);
        if (type == 0)
            break;
        if (drawsInEmf(type) || (!pixels.isEmpty() && placesAt.contains(type)))
            return {};
        if (const int places = placesAt.value(type)) {
            const auto number
                = [&](int index) -> qint64 { return numberAt<quint32>(record, places + 4 * index); };
            description = piece(record, number(0), number(1));
            pixels = piece(record, number(2), number(3));
        }
        at += record.size();
    }
    return imageOf(description, pixels);
}
