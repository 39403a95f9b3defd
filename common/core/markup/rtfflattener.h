#pragma once

#include "common/core/markup/rtfparagraph.h"

// Hands paragraphs on as an editor holds them, with characters and pictures only: a row of a table becomes a
// line with tabs between its cells, a list label typed text, a note a text in parentheses.
class RtfFlattener : public RtfReceiver
{
public:
    void paragraph(const RtfParagraph &paragraph) final;

protected:
    virtual void flatParagraph(const RtfParagraph &paragraph) = 0;
    // Hands on a row that is still open. To be called after the last paragraph.
    void finishRow();

private:
    std::optional<RtfParagraph> m_row;
};
