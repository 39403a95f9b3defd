#include "common/core/markup/rtfflattener.h"

#include <algorithm>

namespace
{

bool isFlat(const RtfParagraph &paragraph)
{
    return paragraph.end == RtfParagraph::Paragraph && paragraph.label.isEmpty()
        && std::ranges::none_of(paragraph.runs, [](const RtfRun &run) { return run.kind == RtfRun::Aside; });
}

const RtfLook &firstLook(const RtfParagraph &paragraph)
{
    return paragraph.runs.empty() ? paragraph.mark : paragraph.runs.front().look;
}

// A note comes with the look of its raised mark, a list item perhaps with that of its first word.
RtfLook onBaseline(RtfLook look)
{
    look.raised = 0;
    return look;
}

bool beginsWord(const QString &text)
{
    const QChar first = text.front();
    return first.isLetterOrNumber() || first.category() == QChar::Punctuation_InitialQuote
        || first.category() == QChar::Punctuation_Open;
}

bool needsBlankBehind(const RtfParagraph &line)
{
    return !line.runs.empty() && (line.runs.back().text.isEmpty() || !line.runs.back().text.back().isSpace());
}

void appendFlat(RtfParagraph &line, const RtfParagraph &paragraph)
{
    if (!paragraph.label.isEmpty())
        line.append(paragraph.label + '\t', onBaseline(firstLook(paragraph)));
    bool isBehindAside = false;
    for (const RtfRun &run : paragraph.runs) {
        if (run.kind == RtfRun::Characters && isBehindAside && beginsWord(run.text))
            line.append(" ", run.look);
        isBehindAside = run.kind == RtfRun::Aside;
        if (run.kind == RtfRun::Characters)
            line.append(run.text, run.look);
        else if (run.kind == RtfRun::Aside)
            line.append((needsBlankBehind(line) ? " (" : "(") + QString(run.text).replace('\n', ' ') + ')',
                onBaseline(run.look));
        else
            line.runs.push_back(run);
    }
}

} // namespace

void RtfFlattener::paragraph(const RtfParagraph &paragraph)
{
    if (!m_row && isFlat(paragraph)) {
        flatParagraph(paragraph);
        return;
    }
    if (paragraph.end == RtfParagraph::Row && paragraph.runs.empty()) {
        finishRow();
        return;
    }
    if (m_row)
        m_row->append("\t", firstLook(paragraph));
    else
        m_row = { .heading = paragraph.heading, .layout = paragraph.layout, .mark = paragraph.mark };
    appendFlat(*m_row, paragraph);
    if (paragraph.end != RtfParagraph::Cell)
        finishRow();
}

void RtfFlattener::finishRow()
{
    if (m_row)
        flatParagraph(*m_row);
    m_row.reset();
}
