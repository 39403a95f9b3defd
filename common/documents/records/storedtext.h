#pragma once

#include "common/core/outcome.h"

#include <QString>
#include <memory>
#include <mutex>
#include <vector>

// A long text of a record: a sheet's text, a definition. It is used like the text that it holds; where
// the text lies, in memory or in the program's private temporary file, is the text store's business.
// Copies share it, and the last one that goes frees it.
class StoredText
{
public:
    StoredText() = default;
    StoredText(const QString &text); // in memory until a store takes it in
    StoredText(const char *text)
        : StoredText(QString(text))
    {
    }

    // Throws when the temporary file has become unreadable: an empty text in its place would be saved over
    // the user's own.
    QString text() const;
    bool isEmpty() const { return !m_place; }

    friend bool operator==(const StoredText &one, const StoredText &other)
    {
        return one.m_place == other.m_place || one.text() == other.text();
    }

private:
    friend class TextStore;
    struct Place;
    std::shared_ptr<Place> m_place; // none for the empty text
};

// The texts of all open documents. In file mode they lie one behind the other in one temporary file that
// only this user can read and that goes with the program; a text that cannot be written there stays in
// memory, so none is ever cut, altered or lost. Documents that are read on a worker thread use it at
// the same time as the open ones.
class TextStore
{
public:
    enum class Mode { Memory, File };

    static TextStore &instance();

    Mode mode() const;
    // Moves every text that is held; documents stay open.
    void setMode(Mode mode);
    // Makes the temporary file, if the mode needs one and it is not there. Without it texts stay in memory.
    Outcome makeFile();

    // Takes texts in, where the mode says. Many at once, as a file brings them, are written in one go.
    void keep(const StoredText &text) { keep(std::vector<const StoredText *>{ &text }); }
    void keep(const std::vector<const StoredText *> &texts);

private:
    friend class StoredText;
    struct File;

    TextStore();
    ~TextStore();
    QString read(const StoredText::Place &place) const;
    void forget(StoredText::Place &place);
    bool openFile();
    void moveToFile(const std::vector<StoredText::Place *> &places);
    void moveToMemory();

    mutable std::mutex m_mutex; // for all that follows, and for where each text lies
    Mode m_mode = Mode::Memory; // no text reaches the disk unless the program asks for it
    std::vector<StoredText::Place *> m_places; // every text that is held; each knows its index here
    std::unique_ptr<File> m_file; // once a text has been written
};
