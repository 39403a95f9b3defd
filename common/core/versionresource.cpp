#include "common/core/versionresource.h"

#include "common/core/binary.h"

#include <QIODevice>
#include <QList>
#include <optional>

namespace
{

// A program file. Its tables point to addresses in memory, which its sections map to places in the file.
class Executable
{
public:
    explicit Executable(QIODevice &file);

    QByteArray versionResource() const;

private:
    static constexpr int sectionSize = 40;

    QByteArray read(qint64 address, qint64 count) const;
    std::optional<quint32> directoryEntry(quint32 directory, std::optional<quint32> id) const;

    QIODevice &m_file;
    QByteArray m_sections;
    qint64 m_resources = 0;
};

Executable::Executable(QIODevice &file)
    : m_file(file)
{
    const QByteArray start = bytesAt(file, 0, 64);
    if (!start.startsWith("MZ"))
        return;
    const qint64 headerPosition = numberAt<quint32>(start, 60);
    const QByteArray header = bytesAt(file, headerPosition, 256);
    if (!header.startsWith(QByteArrayView("PE\0\0", 4)))
        return;

    constexpr int optionalHeader = 24;
    const bool is64Bit = numberAt<quint16>(header, optionalHeader) == 0x20b;
    const int tables = optionalHeader + (is64Bit ? 112 : 96);
    m_resources = numberAt<quint32>(header, tables + 2 * 8); // the third table

    constexpr int mostSections = 96;
    const int sections = std::min<int>(numberAt<quint16>(header, 6), mostSections);
    const int optionalHeaderSize = numberAt<quint16>(header, 20);
    m_sections = bytesAt(file, headerPosition + optionalHeader + optionalHeaderSize, sections * sectionSize);
}

QByteArray Executable::read(qint64 address, qint64 count) const
{
    for (qsizetype section = 0; section < m_sections.size(); section += sectionSize) {
        const qint64 offset = address - numberAt<quint32>(m_sections, section + 12);
        const qint64 size = numberAt<quint32>(m_sections, section + 16);
        const qint64 position = numberAt<quint32>(m_sections, section + 20);
        if (offset >= 0 && offset < size)
            return bytesAt(m_file, position + offset, std::min(count, size - offset));
    }
    return {};
}

// Where the entry `id` of a resource directory leads; without an id, its first entry.
std::optional<quint32> Executable::directoryEntry(quint32 directory, std::optional<quint32> id) const
{
    constexpr int headSize = 16, entrySize = 8;
    constexpr quint32 leadsToDirectory = 0x80000000;
    const QByteArray head = read(m_resources + directory, headSize);
    const int count = numberAt<quint16>(head, 12) + numberAt<quint16>(head, 14);
    const QByteArray entries = read(m_resources + directory + headSize, count * entrySize);
    for (qsizetype entry = 0; entry + entrySize <= entries.size(); entry += entrySize)
        if (!id || numberAt<quint32>(entries, entry) == *id)
            return numberAt<quint32>(entries, entry + 4) & ~leadsToDirectory;
    return {};
}

QByteArray Executable::versionResource() const
{
    if (m_resources == 0)
        return {};
    // Resources stand on three levels: type, name, language.
    constexpr quint32 versionType = 16;
    std::optional<quint32> place = directoryEntry(0, versionType);
    for (int level = 1; level < 3 && place; ++level)
        place = directoryEntry(*place, std::nullopt);
    if (!place)
        return {};
    const QByteArray leaf = read(m_resources + *place, 8);
    return read(numberAt<quint32>(leaf, 0), std::min<quint32>(numberAt<quint32>(leaf, 4), 0xffff));
}

// The resource is a tree of blocks: length, length of the value, type, key, value, children.
struct Block {
    QString key;
    QByteArrayView content; // value and children
    qsizetype valueLength = 0;
};

qsizetype aligned(qsizetype offset)
{
    return (offset + 3) / 4 * 4;
}

QByteArrayView from(QByteArrayView bytes, qsizetype offset)
{
    return bytes.sliced(std::min(offset, bytes.size()));
}

QString wideText(QByteArrayView bytes)
{
    QString text;
    for (qsizetype at = 0; numberAt<quint16>(bytes, at) != 0; at += 2)
        text += QChar(numberAt<quint16>(bytes, at));
    return text;
}

QList<Block> blocksOf(QByteArrayView bytes)
{
    constexpr int headSize = 6;
    QList<Block> blocks;
    while (true) {
        const qsizetype length = std::min<qsizetype>(numberAt<quint16>(bytes, 0), bytes.size());
        if (length < headSize)
            return blocks;
        const QByteArrayView block = bytes.first(length);
        const QString key = wideText(block.sliced(headSize));
        blocks.append(
            { key, from(block, aligned(headSize + 2 * (key.size() + 1))), numberAt<quint16>(block, 2) });
        bytes = from(bytes, aligned(length));
    }
}

QList<Block> childrenOf(const Block &block)
{
    return blocksOf(from(block.content, aligned(block.valueLength)));
}

} // namespace

QHash<QString, QString> versionTexts(QIODevice &file)
{
    const QByteArray resource = Executable(file).versionResource();
    QHash<QString, QString> texts;
    for (const Block &group : childrenOf(blocksOf(resource).value(0))) {
        if (group.key != "StringFileInfo")
            continue;
        for (const Block &text : childrenOf(childrenOf(group).value(0)))
            texts.insert(text.key, wideText(text.content));
    }
    return texts;
}
