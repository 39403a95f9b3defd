#include "common/core/textstatistics.h"

void CountTextStatistics(QStringView text, TextStatistics &counts)
{
    bool inWord = false;
    for (const QChar character : text) {
        const bool isBlank = character == ' ';
        if (isBlank)
            ++counts.blanks;
        else if (!character.isLowSurrogate())
            ++counts.characters;
        if (!isBlank && !inWord)
            ++counts.words;
        inWord = !isBlank;
    }
}
