#pragma once

#include <QString>
#include <optional>

class QTextCursor;
class QTextDocument;

namespace tarnel
{

// What is looked for in a text, compared withTypedSigns(). An empty text finds nothing.
struct TextQuery {
    QString text;
    bool wholeWord = false;
    bool matchCase = false;

    // The first occurrence that starts at `from` or later. It is as long as `text`.
    std::optional<int> findIn(const QString &searched, int from = 0) const;
    std::optional<int> findIn(const QTextDocument &unit, int from = 0) const;
    // Whether the cursor's selection is an occurrence.
    bool isSelectedBy(const QTextCursor &cursor) const;
};

// Puts a text in the place of the selection, in the format of its first character.
void replaceSelection(QTextCursor &cursor, const QString &replacement);

// Replaces every occurrence from `from` on, as one undo step, and tells how many there were. What it has
// inserted is not searched.
int replaceAll(QTextDocument &unit, const TextQuery &query, const QString &replacement, int from = 0);

} // namespace tarnel
