#pragma once

#include <QStringView>

struct TextStatistics {
    qint64 characters = 0; // other than blanks
    qint64 words = 0;
    qint64 blanks = 0;

    bool operator==(const TextStatistics &) const = default;
};

// Adds a text to the counts. Only the blank separates words.
void CountTextStatistics(QStringView text, TextStatistics &counts);
