#include "common/documents/records/storedtext.h"

#include <QTemporaryFile>
#include <atomic>
#include <optional>
#include <stdexcept>

struct StoredText::Place {
    QString text; // while it lies in memory
    qint64 offset = -1; // where it lies in the file, else -1
    qsizetype length = 0;
    std::atomic<qsizetype> number = -1; // in the store's list, -1 before it takes this one in

    bool isInFile() const { return offset >= 0; }
    ~Place()
    {
        if (number >= 0)
            TextStore::instance().forget(*this);
    }
};

// Characters lie in the file as they do in memory, so that none can be altered. Offsets and lengths count
// characters. What is written never changes until the whole file is emptied.
struct TextStore::File {
    QTemporaryFile device;
    qint64 end = 0;
    qint64 held = 0; // characters of texts that are still in use
    QString ahead; // what was read last, with what follows it: texts are mostly read in their order
    qint64 aheadOffset = 0;

    // Unbuffered: after a failed write Qt would keep the bytes, and send them ahead of the next ones.
    bool open()
    {
        return static_cast<QIODevice &>(device).open(QIODevice::ReadWrite | QIODevice::Unbuffered);
    }

    // Where the characters begin now, or nothing when the disk does not take them.
    std::optional<qint64> append(const QString &characters)
    {
        const qint64 bytes = characters.size() * qint64(sizeof(QChar));
        if (!device.seek(end * qint64(sizeof(QChar)))
            || device.write(reinterpret_cast<const char *>(characters.constData()), bytes) != bytes)
            return {};
        const qint64 offset = end;
        end += characters.size();
        held += characters.size();
        return offset;
    }

    QString read(qint64 offset, qsizetype length)
    {
        if (offset < aheadOffset || offset + length > aheadOffset + ahead.size()) {
            const qint64 wanted = std::min(end - offset, std::max<qint64>(length, 32768));
            ahead = QString(wanted, Qt::Uninitialized);
            aheadOffset = offset;
            const qint64 bytes = wanted * qint64(sizeof(QChar));
            if (!device.seek(offset * qint64(sizeof(QChar)))
                || device.read(reinterpret_cast<char *>(ahead.data()), bytes) != bytes) {
                ahead.clear();
                throw std::runtime_error("Le fichier temporaire des textes est illisible");
            }
        }
        return ahead.mid(offset - aheadOffset, length);
    }

    void empty()
    {
        device.resize(0);
        end = held = 0;
        ahead.clear();
    }
};

StoredText::StoredText(const QString &text)
{
    if (text.isEmpty())
        return;
    m_place = std::make_shared<Place>();
    m_place->text = text;
}

QString StoredText::text() const
{
    return m_place ? TextStore::instance().read(*m_place) : QString();
}

TextStore::TextStore() = default;

TextStore::~TextStore()
{
    for (StoredText::Place *place : m_places)
        place->number = -1;
}

TextStore &TextStore::instance()
{
    static TextStore store;
    return store;
}

TextStore::Mode TextStore::mode() const
{
    const std::scoped_lock lock(m_mutex);
    return m_mode;
}

QString TextStore::read(const StoredText::Place &place) const
{
    const std::scoped_lock lock(m_mutex);
    return place.isInFile() ? m_file->read(place.offset, place.length) : place.text;
}

void TextStore::setMode(Mode mode)
{
    const std::scoped_lock lock(m_mutex);
    if (mode == Mode::File)
        moveToFile(m_places);
    else
        moveToMemory();
    m_mode = mode;
}

Outcome TextStore::makeFile()
{
    const std::scoped_lock lock(m_mutex);
    if (m_mode == Mode::Memory || openFile())
        return Outcome::done();
    return Outcome::failed(
        "Création du fichier <" + QTemporaryFile().fileTemplate() + "> temporaire impossible.");
}

bool TextStore::openFile()
{
    if (m_file)
        return true;
    auto file = std::make_unique<File>();
    if (file->open())
        m_file = std::move(file);
    return bool(m_file);
}

void TextStore::keep(const std::vector<const StoredText *> &texts)
{
    const std::scoped_lock lock(m_mutex);
    std::vector<StoredText::Place *> places;
    places.reserve(texts.size());
    for (const StoredText *text : texts) {
        StoredText::Place *const place = text->m_place.get();
        if (!place || place->number >= 0)
            continue;
        place->number = qsizetype(m_places.size());
        m_places.push_back(place);
        places.push_back(place);
    }
    if (m_mode != Mode::File)
        return;
    // Deleted texts leave gaps; when these are the larger part of the file, it is compacted.
    const qint64 worthTheWork = 32 << 20;
    if (m_file && m_file->end > worthTheWork && m_file->held < m_file->end / 2) {
        try {
            moveToMemory();
            places = m_places;
        } catch (const std::runtime_error &) {
            // Whoever needs an unreadable text will hear of it; the new ones are safe.
        }
    }
    moveToFile(places);
}

void TextStore::forget(StoredText::Place &place)
{
    const std::scoped_lock lock(m_mutex);
    if (place.isInFile()) {
        m_file->held -= place.length;
        if (m_file->held == 0)
            m_file->empty();
    }
    const qsizetype number = place.number;
    m_places.back()->number = number;
    m_places[size_t(number)] = m_places.back();
    m_places.pop_back();
}

void TextStore::moveToFile(const std::vector<StoredText::Place *> &places)
{
    if (places.empty() || !openFile())
        return;
    const qsizetype enough = 1 << 19;
    QString block;
    for (auto from = places.begin(); from != places.end();) {
        block.resize(0);
        auto to = from;
        for (; to != places.end() && block.size() < enough; ++to)
            if (!(*to)->isInFile())
                block += (*to)->text;
        const auto offset = m_file->append(block);
        if (!offset)
            return; // the disk is full: these stay in memory
        qint64 next = *offset;
        for (; from != to; ++from) {
            StoredText::Place &place = **from;
            if (place.isInFile())
                continue;
            place.offset = next;
            place.length = place.text.size();
            place.text = QString();
            next += place.length;
        }
    }
}

void TextStore::moveToMemory()
{
    for (StoredText::Place *place : m_places)
        if (place->isInFile())
            place->text = m_file->read(place->offset, place->length);
    // Only now that every text has been read.
    for (StoredText::Place *place : m_places)
        place->offset = -1;
    if (m_file)
        m_file->empty();
}
