#pragma once

#include "common/core/outcome.h"

class QIODevice;

// What the first bytes of a bitmap, WAVE or AVI file tell. The readers take an open device that can seek,
// read a few hundred bytes however long it is, and trust none of the sizes that it states.
namespace tarnel
{

struct BitmapInfoHeader {
    qint64 width = 0, height = 0; // pixels
    int bitCount = 0;
    qint64 imageSize = 0; // bytes; 0 when the header does not say
    bool os2 = false; // the header of 12 bytes
    bool runLengthEncoded = false;
};

struct WaveFormat {
    int formatTag = 0; // signed: 0xFFFF is -1
    int channels = 0;
    qint64 samplesPerSec = 0;
    int bitsPerSample = 0;
    int seconds = 0;
};

struct AviFileInfo {
    qint64 width = 0, height = 0;
    qint64 length = 0; // frames
    int frameRate = 0;
    int seconds = 0;
    QString fileType; // "AVI (MJPG)"
    bool compressed = false;
    bool copyrighted = false;
};

bool bIsBitmapFile(QIODevice &file);
bool bIsWaveFile(QIODevice &file);
bool bIsAviFile(QIODevice &file);

Result<BitmapInfoHeader> bGetBitmapInfoHeader(QIODevice &file);
Result<WaveFormat> bGetWaveFormat(QIODevice &file);
Result<AviFileInfo> bGetAviFileInfo(QIODevice &file);

} // namespace tarnel
