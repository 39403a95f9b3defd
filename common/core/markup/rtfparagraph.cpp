#include "common/core/markup/rtfparagraph.h"

#include <algorithm>

QString RtfParagraph::text(QChar lineBreak) const
{
    QString text;
    for (const RtfRun &run : runs)
        if (run.kind == RtfRun::Characters)
            text += run.text;
    return text.replace(QChar::LineSeparator, lineBreak);
}

bool RtfParagraph::isBlank() const
{
    return label.isEmpty() && std::ranges::all_of(runs, [](const RtfRun &run) {
        return run.kind != RtfRun::Picture && isBlankText(run.text);
    });
}

bool RtfParagraph::mayHaveEmptyLine() const
{
    return runs.empty() || std::ranges::any_of(runs, [](const RtfRun &run) {
        return run.text.contains(QChar::LineSeparator);
    });
}

void RtfParagraph::append(const QString &text, const RtfLook &look)
{
    if (text.isEmpty())
        return;
    if (!runs.empty() && runs.back().kind == RtfRun::Characters && runs.back().look == look)
        runs.back().text += text;
    else
        runs.push_back({ RtfRun::Characters, text, look, {} });
}

bool isBlankText(QStringView text)
{
    return std::ranges::all_of(
        text, [](QChar c) { return c == ' ' || c == '\n' || c == QChar::LineSeparator; });
}
