#pragma once

#include "common/core/markup/rtfparagraph.h"
#include "common/core/textstyle.h"

#include <QSyntaxHighlighter>
#include <QTextLayout>

namespace tarnel
{

struct Options;

// The look that the preferences give to media references. Bibliography keys keep their own.
struct ReferenceStyle {
    TextStyle look;
    bool coversBrackets = true;

    bool operator==(const ReferenceStyle &) const = default;
};

// None while the preference is off.
std::optional<ReferenceStyle> referenceStyleOf(const Options &options);

// Shows the references of a document in the style, whoever changes them. The text's own formats stay as they
// are, and nothing becomes an edit of the user's.
class ReferenceHighlighter : public QSyntaxHighlighter
{
public:
    // Before anything is loaded: in a document with a text Qt would highlight nothing until the next event.
    explicit ReferenceHighlighter(QTextDocument &unit);

    void AppliqueStyleReferences(const std::optional<ReferenceStyle> &style);
    const std::optional<ReferenceStyle> &style() const { return m_style; }

protected:
    void highlightBlock(const QString &text) override;

private:
    QList<QTextLayout::FormatRange> looksIn(const QString &text) const;

    std::optional<ReferenceStyle> m_style;
    QTextCharFormat m_format; // of its look
};

// For a unit on its way to an export: hands its paragraphs on, their references styled.
class ReferenceStyler : public RtfReceiver
{
public:
    ReferenceStyler(RtfReceiver &next, std::optional<ReferenceStyle> style);

    void paragraph(const RtfParagraph &paragraph) override;

private:
    RtfReceiver &m_next;
    std::optional<ReferenceStyle> m_style;
};

} // namespace tarnel
