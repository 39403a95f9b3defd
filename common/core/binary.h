#pragma once

#include <QIODevice>
#include <QtEndian>

// For files whose stated sizes and offsets cannot be trusted.

// Fewer bytes, or none, beyond the end of the file.
inline QByteArray bytesAt(QIODevice &file, qint64 offset, qint64 count)
{
    return offset < file.size() && file.seek(offset) ? file.read(count) : QByteArray();
}

// Little-endian; 0 outside the bytes.
template <class Number> Number numberAt(QByteArrayView bytes, qint64 offset)
{
    const bool inside = offset >= 0 && offset + qint64(sizeof(Number)) <= bytes.size();
    return inside ? qFromLittleEndian<Number>(bytes.data() + offset) : 0;
}
