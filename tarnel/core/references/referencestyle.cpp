#include "tarnel/core/references/referencestyle.h"

#include "tarnel/core/options.h"
#include "tarnel/core/references/reference.h"

#include <QTextBlock>
#include <QTextDocument>
#include <algorithm>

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

ReferenceHighlighter::ReferenceHighlighter(QTextDocument &unit)
    : QSyntaxHighlighter(&unit)
{
    unit.documentLayout(); // without one a document does not tell what changes
}

// rehighlight() would lay the text out anew for each paragraph, which takes minutes in a long one.
void ReferenceHighlighter::AppliqueStyleReferences(const std::optional<ReferenceStyle> &style)
{
    if (std::exchange(m_style, style) == style)
        return;
    m_format = style ? formatOf(style->look) : QTextCharFormat();
    QTextDocument &unit = *document();
    for (QTextBlock block = unit.begin(); block.isValid(); block = block.next())
        block.layout()->setFormats(looksIn(block.text()));
    unit.markContentsDirty(0, unit.characterCount());
}

void ReferenceHighlighter::highlightBlock(const QString &text)
{
    for (const QTextLayout::FormatRange &look : looksIn(text))
        setFormat(look.start, look.length, look.format);
}

QList<QTextLayout::FormatRange> ReferenceHighlighter::looksIn(const QString &text) const
{
    QList<QTextLayout::FormatRange> looks;
    if (m_style) {
        for (const ReferenceSpan &span : spansToStyle(text, *m_style))
            looks += { int(span.begin), int(span.end - span.begin), m_format };
    }
    return looks;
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
