#include "tarnel/core/media/mediaheaders.h"

#include "common/core/binary.h"

#include <QIODevice>
#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

namespace tarnel
{

namespace
{

// Real files have a dozen. Without a limit, gigabytes of zeros would be read as so many empty chunks.
constexpr int mostChunks = 1000;
constexpr int chunkHeaderSize = 8;
constexpr int codeSize = 4;

int clampedToInt(double value)
{
    return int(std::min(value, double(std::numeric_limits<int>::max())));
}

int wholeSeconds(double units, double unitsPerSecond)
{
    return unitsPerSecond > 0 ? clampedToInt(units / unitsPerSecond) : 0;
}

struct Chunk {
    QByteArray id; // for a list, its type
    qint64 start = 0, size = 0; // of the data, as far as it is there
    bool whole = true;
};
using Chunks = std::vector<Chunk>;

Chunks chunksIn(QIODevice &file, const Chunk &parent)
{
    Chunks chunks;
    const qint64 end = parent.start + parent.size;
    for (qint64 at = parent.start; at + chunkHeaderSize <= end && chunks.size() < mostChunks;) {
        const QByteArray header = bytesAt(file, at, chunkHeaderSize + codeSize);
        const qint64 stated = numberAt<quint32>(header, codeSize);
        const qint64 start = at + chunkHeaderSize;
        const qint64 size = std::min(stated, end - start);
        if (header.startsWith("LIST") && size >= codeSize)
            chunks.push_back({ header.mid(chunkHeaderSize), start + codeSize, size - codeSize });
        else
            chunks.push_back({ header.left(codeSize), start, size, size == stated });
        at = start + stated + stated % 2;
    }
    return chunks;
}

// The file's own length counts: programs that write as they record leave the stated one empty.
Chunks topChunks(QIODevice &file)
{
    constexpr int start = chunkHeaderSize + codeSize;
    return chunksIn(file, { {}, start, file.size() - start });
}

const Chunk *findChunk(const Chunks &chunks, const char *id)
{
    const auto found = std::ranges::find(chunks, QByteArray(id), &Chunk::id);
    return found == chunks.end() ? nullptr : &*found;
}

// The first `count` bytes of a chunk; none when it is missing or shorter.
QByteArray startOf(QIODevice &file, const Chunks &chunks, const char *id, int count)
{
    const Chunk *chunk = findChunk(chunks, id);
    return chunk && chunk->size >= count ? bytesAt(file, chunk->start, count) : QByteArray();
}

bool isRiff(QIODevice &file, const char *form)
{
    const QByteArray start = bytesAt(file, 0, chunkHeaderSize + codeSize);
    return start.startsWith("RIFF") && start.mid(chunkHeaderSize) == form;
}

// The count of samples is exact; the byte rate that a compressed sound states is often a guess.
int waveSeconds(QIODevice &file, const Chunks &chunks, qint64 samplesPerSec, qint64 bytesPerSec)
{
    const Chunk *data = findChunk(chunks, "data");
    if (!data)
        return 0;
    const auto samples = numberAt<quint32>(startOf(file, chunks, "fact", 4), 0);
    if (samples > 0 && data->whole)
        return wholeSeconds(samples, double(samplesPerSec));
    return wholeSeconds(double(data->size), double(bytesPerSec));
}

void setTiming(AviFileInfo &info, double rate, double scale)
{
    if (scale <= 0)
        return;
    info.frameRate = clampedToInt(std::nearbyint(rate / scale)); // a half goes to the even neighbour
    info.seconds = wholeSeconds(double(info.length) * scale, rate);
}

void setCodec(AviFileInfo &info, const QByteArray &code)
{
    constexpr quint32 plainPixels = 0, bitFields = 3;
    const auto number = numberAt<quint32>(code, 0);
    info.compressed = number != plainPixels && number != bitFields && code != "DIB ";
    const auto printable = [](char letter) { return letter >= ' ' && letter <= '~'; };
    if (info.compressed && std::ranges::all_of(code, printable))
        info.fileType += " (" + QString::fromLatin1(code).trimmed() + ')';
}

// The main header counts the frames of the first gigabyte only, and has its rate rounded.
bool readVideoStream(QIODevice &file, const Chunk &stream, AviFileInfo &info)
{
    const Chunks chunks = chunksIn(file, stream);
    const QByteArray header = startOf(file, chunks, "strh", 36);
    if (!header.startsWith("vids"))
        return false;
    info.length = numberAt<quint32>(header, 32);
    setTiming(info, numberAt<quint32>(header, 24), numberAt<quint32>(header, 20));
    setCodec(info, startOf(file, chunks, "strf", 20).mid(16));
    return true;
}

} // namespace

bool bIsBitmapFile(QIODevice &file)
{
    return bytesAt(file, 0, 2) == "BM";
}

bool bIsWaveFile(QIODevice &file)
{
    return isRiff(file, "WAVE");
}

bool bIsAviFile(QIODevice &file)
{
    return isRiff(file, "AVI ");
}

Result<BitmapInfoHeader> bGetBitmapInfoHeader(QIODevice &file)
{
    constexpr int fileHeaderSize = 14, os2Size = 12, windowsSize = 40;
    constexpr quint32 rle8 = 1, rle4 = 2;
    const QByteArray header = bytesAt(file, fileHeaderSize, windowsSize);
    const bool os2 = numberAt<quint32>(header, 0) == os2Size;
    if (!bIsBitmapFile(file) || header.size() < (os2 ? os2Size : windowsSize))
        return Result<BitmapInfoHeader>::failed("Le fichier n'est pas dans un format bitmap reconnu");
    if (os2)
        return BitmapInfoHeader{ .width = numberAt<quint16>(header, 4),
            .height = numberAt<quint16>(header, 6),
            .bitCount = numberAt<quint16>(header, 10),
            .os2 = true };
    const auto compression = numberAt<quint32>(header, 16);
    return BitmapInfoHeader{ .width = numberAt<qint32>(header, 4),
        .height = std::abs(qint64(numberAt<qint32>(header, 8))), // negative when the top row comes first
        .bitCount = numberAt<quint16>(header, 14),
        .imageSize = numberAt<quint32>(header, 20),
        .runLengthEncoded = compression == rle8 || compression == rle4 };
}

Result<WaveFormat> bGetWaveFormat(QIODevice &file)
{
    constexpr int shortestFormat = 16, formatSize = 22;
    if (!bIsWaveFile(file))
        return Result<WaveFormat>::failed("Ce n'est pas un fichier son WAVE valide !");
    const Chunks chunks = topChunks(file);
    const Chunk *chunk = findChunk(chunks, "fmt ");
    if (!chunk)
        return Result<WaveFormat>::failed("Le bloc de format est introuvable !");
    const QByteArray bytes = bytesAt(file, chunk->start, formatSize);
    if (chunk->size < shortestFormat || bytes.size() < formatSize)
        return Result<WaveFormat>::failed("Le bloc de format est illisible !");
    const qint64 samplesPerSec = numberAt<quint32>(bytes, 4);
    return WaveFormat{ .formatTag = numberAt<qint16>(bytes, 0),
        .channels = numberAt<qint16>(bytes, 2),
        .samplesPerSec = samplesPerSec,
        .bitsPerSample = numberAt<qint16>(bytes, 14),
        .seconds = waveSeconds(file, chunks, samplesPerSec, numberAt<quint32>(bytes, 8)) };
}

Result<AviFileInfo> bGetAviFileInfo(QIODevice &file)
{
    constexpr quint32 copyrightFlag = 0x20000;
    constexpr double microsecondsPerSecond = 1e6;
    const Chunks top = bIsAviFile(file) ? topChunks(file) : Chunks();
    const Chunk *list = findChunk(top, "hdrl");
    const Chunks headers = list ? chunksIn(file, *list) : Chunks();
    const QByteArray main = startOf(file, headers, "avih", 40);
    if (main.isEmpty())
        return Result<AviFileInfo>::failed("Les informations du film AVI sont illisibles");

    AviFileInfo info{ .width = numberAt<quint32>(main, 32),
        .height = numberAt<quint32>(main, 36),
        .length = numberAt<quint32>(main, 16),
        .fileType = "AVI",
        .copyrighted = (numberAt<quint32>(main, 12) & copyrightFlag) != 0 };
    for (const Chunk &chunk : headers)
        if (chunk.id == "strl" && readVideoStream(file, chunk, info))
            return info;
    setTiming(info, microsecondsPerSecond, numberAt<quint32>(main, 0));
    return info;
}

} // namespace tarnel
