#include "tarnel/core/references/referencestyle.h"

#include "common/core/markup/textformats.h"
#include "tarnel/core/options.h"
#include "tarnel/core/references/reference.h"

#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <algorithm>
#include <functional>

namespace tarnel
{

namespace
{

using Spans = std::vector<ReferenceSpan>;

Spans spansToStyle(QStringView text, const ReferenceStyle &style)
{
    Spans spans;
    for (auto span = bReferenceSuivante(text); span; span = bReferenceSuivante(text, span->end)) {
        if (iTypeReference(span->withoutBrackets().in(text)))
            spans.push_back(style.coversBrackets ? *span : span->withoutBrackets());
    }
    return spans;
}

// --- In an editor's document

QTextCharFormat formatOf(const TextStyle &look)
{
    QTextCharFormat format;
    format.setFontFamilies({ look.police });
    format.setFontPointSize(look.taille);
    format.setFontWeight(look.gras ? QFont::Bold : QFont::Normal);
    format.setFontItalic(look.italique);
    format.setFontUnderline(look.souligne);
    format.setFontStrikeOut(look.barre);
    // Without a brush the text takes the usual colour; to set none would leave it the one that it has.
    format.setForeground(look.couleur.isValid() ? QBrush(look.couleur) : QBrush());
    return format;
}

void mergeFormat(QTextDocument &unit, const Spans &spans, const QTextCharFormat &format)
{
    QTextCursor cursor(&unit);
    cursor.beginEditBlock();
    for (const ReferenceSpan &span : spans) {
        cursor.setPosition(int(span.begin));
        cursor.setPosition(int(span.end), QTextCursor::KeepAnchor);
        cursor.mergeCharFormat(format);
    }
    cursor.endEditBlock();
}

class EditOnUndo : public QAbstractUndoItem
{
public:
    explicit EditOnUndo(std::function<void()> edit)
        : m_edit(std::move(edit))
    {
    }

    void undo() override { m_edit(); }
    void redo() override { }

private:
    std::function<void()> m_edit;
};

// Switching undo off would clear the user's steps. But a document records nothing while it undoes, so the
// edit runs as the undoing of a step of our own. It must move no character, or the older steps go wrong.
void editUnrecorded(QTextDocument &unit, const std::function<void()> &edit)
{
    if (!unit.isUndoRedoEnabled())
        return edit();
    unit.appendUndoItem(new EditOnUndo(edit));
    unit.undo();
    unit.clearUndoRedoStacks(QTextDocument::RedoStack);
}

// --- In a paragraph of RTF

RtfLook styled(RtfLook look, const TextStyle &style)
{
    look.font = style.police;
    look.size = qRound(2 * style.taille);
    look.bold = style.gras;
    look.italic = style.italique;
    look.underline = style.souligne;
    look.strike = style.barre;
    look.color = style.couleur.isValid() ? std::optional(style.couleur.rgb()) : std::nullopt;
    return look;
}

// A reference may begin and end in the middle of a run, and spread over several.
std::vector<RtfRun> styledRuns(const std::vector<RtfRun> &runs, const Spans &spans, const TextStyle &style)
{
    std::vector<RtfRun> pieces;
    auto span = spans.begin();
    qsizetype at = 0; // in the paragraph's characters
    for (const RtfRun &run : runs) {
        if (run.kind != RtfRun::Characters) {
            pieces.push_back(run);
            continue;
        }
        const qsizetype runBegin = at;
        const qsizetype runEnd = at + run.text.size();
        while (at < runEnd) {
            const bool inside = span != spans.end() && span->begin <= at;
            const qsizetype border = span == spans.end() ? runEnd : inside ? span->end : span->begin;
            const qsizetype pieceEnd = std::min(border, runEnd);
            pieces.push_back({ RtfRun::Characters, run.text.sliced(at - runBegin, pieceEnd - at),
                inside ? styled(run.look, style) : run.look, {} });
            at = pieceEnd;
            if (inside && at == span->end)
                ++span;
        }
    }
    return pieces;
}

} // namespace

std::optional<ReferenceStyle> referenceStyleOf(const Options &options)
{
    if (!options.styleReferences)
        return {};
    return ReferenceStyle{ options.referenceStyle, options.styleBrackets };
}

void AppliqueStyleReferences(QTextDocument &unit, const ReferenceStyle &style)
{
    const Spans spans = spansToStyle(unit.toRawText(), style);
    if (spans.empty())
        return;
    const bool wasModified = unit.isModified();
    editUnrecorded(unit, [&] { mergeFormat(unit, spans, formatOf(style.look)); });
    unit.setModified(wasModified);
}

std::optional<QTextCharFormat> formatBesideReference(const QTextCursor &caret, const ReferenceStyle &style)
{
    const QTextBlock block = caret.block();
    const QString text = block.text();
    const int at = caret.positionInBlock();
    const int neighbour = std::max(at - 1, 0); // whose format Qt gives to what is typed
    const auto span = referenceAt(text, neighbour);
    const auto isInside = [&](int place) { return span->begin < place && place < span->end; };
    if (!span || isInside(at) || isInside(caret.selectionStart() - block.position())
        || !iTypeReference(span->withoutBrackets().in(text)))
        return {};

    const QFont defaultFont = caret.document()->defaultFont();
    const auto isStyled = [&](const RtfLook &look) { return look == styled(look, style.look); };
    QTextCursor behindNeighbour(block);
    behindNeighbour.setPosition(block.position() + neighbour + 1);
    if (!isStyled(lookOf(behindNeighbour.charFormat(), defaultFont)))
        return {};

    std::optional<RtfLook> nearest;
    for (auto it = block.begin(); !it.atEnd(); ++it) {
        const RtfLook look = lookOf(it.fragment().charFormat(), defaultFont);
        const bool isBefore = it.fragment().position() - block.position() < span->begin;
        if (!isStyled(look) && (isBefore || !nearest))
            nearest = look;
    }
    if (const RtfLook look = lookOf(block.charFormat(), defaultFont); !nearest && !isStyled(look))
        nearest = look;
    return nearest ? charFormatOf(*nearest) : QTextCharFormat();
}

ReferenceStyler::ReferenceStyler(RtfReceiver &next, std::optional<ReferenceStyle> style)
    : m_next(next)
    , m_style(std::move(style))
{
}

void ReferenceStyler::paragraph(const RtfParagraph &paragraph)
{
    const Spans spans = m_style ? spansToStyle(paragraph.text(), *m_style) : Spans();
    if (spans.empty())
        return m_next.paragraph(paragraph);
    RtfParagraph result = paragraph;
    result.runs = styledRuns(paragraph.runs, spans, m_style->look);
    m_next.paragraph(result);
}

} // namespace tarnel
