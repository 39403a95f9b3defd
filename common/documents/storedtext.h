#pragma once

#include <QString>
#include <memory>

// A long text of a record: a sheet's text, a definition. It is used like the text that it holds; where
// the text lies, in memory or in the program's private temporary file, is the text store's business.
// Copies share it, and the last one that goes frees it.
class StoredText
{
public:
    StoredText() = default;
    StoredText(const QString &text); // in memory until a store takes it in
    StoredText(const char *text) : StoredText(QString(text)) {}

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
// memory, so none is ever cut, altered or lost.
class TextStore
{
public:
    enum class Mode { Memory, File };

    static TextStore &instance();

    Mode mode() const;
    // Moves every text that is held; documents stay open.
    void setMode(Mode mode);

    // Takes a text in, where the mode says.
    void keep(StoredText &text);

private:
    TextStore();
    ~TextStore();
    struct Private;
    std::unique_ptr<Private> d;
    friend struct StoredText::Place;
};
