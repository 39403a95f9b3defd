#include "common/core/textstatistics.h"

void CountTextStatistics(QStringView text, TextStatistics &counts)
{
    bool inWord = false;
    for (const QChar character : text) {
        const bool isBlank = character == ' ';
        const bool endsWord = isBlank || character == '\t' || character == '\n' || character == '\r';
        if (isBlank)
            ++counts.blanks;
        else if (!character.isLowSurrogate())
            ++counts.characters;
        if (!endsWord && !inWord)
            ++counts.words;
        inWord = !endsWord;
    }
}
