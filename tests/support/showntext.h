#pragma once

#include "common/core/markup/rtfdocument.h"
#include "common/core/markup/textformats.h"

#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QTextLayout>

// The characters of a document in the look in which they are painted: a highlighter's, over their own.
inline RichText shownTextOf(const QTextDocument &document)
{
    RichText text;
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        RtfParagraph &paragraph = text.emplace_back();
        QTextCursor cursor(block);
        for (int at = 0; at < block.length() - 1; ++at) {
            cursor.movePosition(QTextCursor::NextCharacter);
            QTextCharFormat format = cursor.charFormat();
            for (const QTextLayout::FormatRange &range : block.layout()->formats())
                if (range.start <= at && at < range.start + range.length)
                    format.merge(range.format);
            paragraph.append(block.text().at(at), lookOf(format, document.defaultFont()));
        }
    }
    return text;
}
