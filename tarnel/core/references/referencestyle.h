#pragma once

#include "common/core/markup/rtfparagraph.h"
#include "common/core/textstyle.h"

#include <QTextFormat>

class QTextCursor;
class QTextDocument;

namespace tarnel
{

struct Options;

// The look that the preferences give to media references. Bibliography keys keep their own.
struct ReferenceStyle {
    TextStyle look;
    bool coversBrackets = true;
};

// None while the preference is off.
std::optional<ReferenceStyle> referenceStyleOf(const Options &options);

// The style is real formatting, but no edit of the user's: the unit does not count as changed, and its undo
// steps and cursors stay as they are.
void AppliqueStyleReferences(QTextDocument &unit, const ReferenceStyle &style);

// What is typed just before or behind a styled reference must not take its style. Gives the format that it
// gets instead: of the text before the reference, else of the text behind it. Nothing at any other place.
std::optional<QTextCharFormat> formatBesideReference(const QTextCursor &caret, const ReferenceStyle &style);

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
