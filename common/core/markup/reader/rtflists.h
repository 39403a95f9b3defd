#pragma once

#include "common/core/markup/reader/rtfformat.h"

#include <QHash>
#include <array>

// Counts the items of lists, for files that do not spell out their numbers and bullets.
class RtfLists
{
public:
    // The words and texts of the list table and of its table of overrides.
    void applyInTable(const RtfWord &word);
    void setLevelText(const QString &text);

    // The older way, in which a paragraph describes its own numbering. Returns the number of the new one.
    int beginNumbering();
    // False for a word that does not describe a numbering.
    bool applyToNumbering(const RtfWord &word);
    void setTextBefore(const QString &text);
    void setTextAfter(const QString &text);

    // To be asked once for every paragraph, in their order. Empty for one that is no list item.
    QString nextLabel(const RtfFormat::Paragraph &format);

    // With the numbers that \levelnfc gives them.
    enum Counting {
        Decimal,
        UpperRoman,
        LowerRoman,
        UpperLetter,
        LowerLetter,
        TwoDigits = 22,
        Bullet,
        None = 255
    };

private:
    static constexpr int levelCount = 9;
    using Counters = std::array<std::optional<int>, levelCount>; // none before a level's first item

    struct Level {
        int counting = Decimal;
        int start = 1;
        QString text; // the characters 0 to 8 stand for the numbers of those levels
    };
    struct List {
        std::vector<Level> levels;
        Counters counters;
    };
    // What a paragraph names with \ls.
    struct Override {
        int list = 0;
        std::vector<std::optional<int>> starts; // by level; used up by the first item
    };
    struct Numbering {
        enum Kind { Body, Bullets, Outline, Unnumbered };

        Kind kind = Body;
        int level = 0; // of an outline
        int counting = Decimal;
        int start = 1;
        QString before;
        QString after;

        bool operator==(const Numbering &) const = default;
    };

    Level *levelBeingRead();
    QString nextInList(Override &entry, int level);
    QString nextInNumbering(const Numbering &numbering);
    static int count(Counters &counters, int level, int start);

    std::vector<List> m_lists;
    QHash<int, size_t> m_listsById;
    QHash<int, Override> m_overrides;
    std::optional<Override> m_override; // being read

    std::vector<Numbering> m_numberings;
    std::optional<Numbering> m_running; // the list of body text that the last paragraph belongs to
    int m_runningNumber = 0;
    Counters m_outline;
};
