#pragma once

#include <QStringView>

struct TextStatistics {
    qint64 characters = 0; // other than blanks
    qint64 words = 0;
    qint64 blanks = 0;

    bool operator==(const TextStatistics &) const = default;
};

// Adds a text to the counts. Blanks, tabs and line ends separate words.
void CountTextStatistics(QStringView text, TextStatistics &counts);
