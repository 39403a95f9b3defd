#include "tarnel/core/text/selectionformat.h"

#include "common/core/markup/textformats.h"

#include <QSet>
#include <QTextBlock>
#include <QTextDocument>

namespace tarnel
{

namespace
{

// A selection that ends where a paragraph begins leaves it out, unless it is the empty last one, which could
// not be selected otherwise.
std::vector<QTextBlock> paragraphsOf(const QTextCursor &selection)
{
    const QTextDocument &document = *selection.document();
    const int end = selection.selectionEnd();
    const int last = selection.hasSelection() && end < document.characterCount() - 1 ? end - 1 : end;
    std::vector<QTextBlock> blocks;
    for (QTextBlock block = document.findBlock(selection.selectionStart());
         block.isValid() && block.position() <= last; block = block.next())
        blocks.push_back(block);
    return blocks;
}

// The end of the selected text. An edit that begins there leaves the caret there when it is undone.
QTextCursor endOfText(const QTextCursor &selection)
{
    const QTextBlock last = paragraphsOf(selection).back();
    QTextCursor cursor = selection;
    cursor.setPosition(std::min(selection.selectionEnd(), last.position() + last.length() - 1));
    return cursor;
}

bool isEmpty(const QTextBlock &block)
{
    return block.length() == 1;
}

// Each once, in their order. Empty paragraphs count only where asked for, or where nothing else is selected.
std::vector<QTextCharFormat> formatsOf(const QTextCursor &selection, bool withEmptyParagraphs)
{
    std::vector<QTextCharFormat> formats;
    QSet<int> seen;
    const auto add = [&](const auto &piece) {
        if (!seen.contains(piece.charFormatIndex())) {
            seen += piece.charFormatIndex();
            formats.push_back(piece.charFormat());
        }
    };
    const int start = selection.selectionStart();
    const int end = selection.selectionEnd();
    for (const QTextBlock &block : paragraphsOf(selection)) {
        if (withEmptyParagraphs && isEmpty(block))
            add(block);
        for (auto it = block.begin(); start < end && !it.atEnd(); ++it) {
            const QTextFragment fragment = it.fragment();
            if (fragment.position() < end && fragment.position() + fragment.length() > start)
                add(fragment);
        }
    }
    return formats;
}

void merge(QTextCursor &selection, const QTextCharFormat &change)
{
    const QFont defaultFont = selection.document()->defaultFont();
    const bool changesText
        = std::ranges::any_of(formatsOf(selection, true), [&](const QTextCharFormat &format) {
              QTextCharFormat changed = format;
              changed.merge(change);
              return lookOf(changed, defaultFont) != lookOf(format, defaultFont);
          });
    if (!selection.hasSelection())
        selection.mergeCharFormat(change); // only for what is typed next
    if (!changesText)
        return;
    // Qt keeps the look of an empty paragraph in the separator before it. So the first one's lies outside the
    // selection, and that of the paragraph after the last one may lie inside.
    QTextCursor cursor = endOfText(selection);
    const int end = cursor.position();
    cursor.beginEditBlock();
    cursor.setPosition(selection.selectionStart());
    if (isEmpty(cursor.block()))
        cursor.mergeBlockCharFormat(change);
    cursor.setPosition(end, QTextCursor::KeepAnchor);
    cursor.mergeCharFormat(change);
    cursor.endEditBlock();
    cursor.document()->markContentsDirty(end, 1); // an empty last paragraph would keep its old height
}

PartialStyle styleOf(const RtfLook &look)
{
    return { look.font, look.size / 2.0, look.bold, look.italic, look.underline, look.strike,
        look.color ? QColor(*look.color) : QColor() };
}

template <class T> void keepShared(std::optional<T> &part, const std::optional<T> &other)
{
    if (part != other)
        part.reset();
}

} // namespace

PartialStyle characterStyle(const QTextCursor &selection)
{
    std::vector<QTextCharFormat> formats = formatsOf(selection, false);
    if (formats.empty())
        formats.push_back(selection.charFormat());
    const QFont defaultFont = selection.document()->defaultFont();
    PartialStyle style = styleOf(lookOf(formats.front(), defaultFont));
    for (const QTextCharFormat &format : formats) {
        const PartialStyle other = styleOf(lookOf(format, defaultFont));
        keepShared(style.police, other.police);
        keepShared(style.taille, other.taille);
        keepShared(style.gras, other.gras);
        keepShared(style.italique, other.italique);
        keepShared(style.souligne, other.souligne);
        keepShared(style.barre, other.barre);
        keepShared(style.couleur, other.couleur);
    }
    return style;
}

void changeCharacterStyle(QTextCursor &selection, const PartialStyle &change)
{
    QTextCharFormat format;
    if (change.police)
        format.setFontFamilies({ *change.police });
    if (change.taille)
        format.setFontPointSize(std::max(qRound(2 * *change.taille), 2) / 2.0); // half points are stored
    if (change.couleur)
        format.setForeground(*change.couleur);
    if (change.gras)
        format.setFontWeight(*change.gras ? QFont::Bold : QFont::Normal);
    if (change.italique)
        format.setFontItalic(*change.italique);
    if (change.souligne)
        format.setFontUnderline(*change.souligne);
    if (change.barre)
        format.setFontStrikeOut(*change.barre);
    merge(selection, format);
}

RtfLayout paragraphLayout(const QTextCursor &selection)
{
    return layoutOf(selection.document()->findBlock(selection.selectionStart()).blockFormat());
}

std::optional<int> commonLength(const QTextCursor &selection, int RtfLayout::*length)
{
    const int first = paragraphLayout(selection).*length;
    const auto isAlike
        = [&](const QTextBlock &block) { return layoutOf(block.blockFormat()).*length == first; };
    return std::ranges::all_of(paragraphsOf(selection), isAlike) ? std::optional(first) : std::nullopt;
}

Qt::Alignment paragraphAlignment(const QTextCursor &selection)
{
    const std::vector<QTextBlock> blocks = paragraphsOf(selection);
    const Qt::Alignment first = blocks.front().blockFormat().alignment();
    const auto isAlike = [&](const QTextBlock &block) { return block.blockFormat().alignment() == first; };
    return std::ranges::all_of(blocks, isAlike) ? paragraphLayout(selection).alignment : Qt::AlignLeft;
}

void changeParagraphs(const QTextCursor &selection, const std::function<void(RtfLayout &)> &change)
{
    QTextCursor cursor = endOfText(selection);
    cursor.beginEditBlock();
    for (const QTextBlock &block : paragraphsOf(selection)) {
        const RtfLayout before = layoutOf(block.blockFormat());
        RtfLayout after = before;
        change(after);
        if (after != before)
            QTextCursor(block).setBlockFormat(blockFormatOf(after, block.blockFormat().headingLevel()));
    }
    cursor.endEditBlock();
}

} // namespace tarnel
