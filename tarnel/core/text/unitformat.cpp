#include "tarnel/core/text/unitformat.h"

#include "common/core/longruns.h"
#include "common/core/text.h"
#include "common/core/textstyle.h"

#include <QTextDocument>
#include <QTextOption>

namespace tarnel
{

namespace
{

constexpr int tabDistance = twipsPerInch / 2;
constexpr int tabStopCount = 14;

RtfParagraph emptyParagraph()
{
    const TextStyle style;
    RtfParagraph paragraph;
    paragraph.mark = { style.police, qRound(2 * style.taille) };
    paragraph.layout.tabs = unitTabStops();
    return paragraph;
}

} // namespace

QList<RtfTab> unitTabStops()
{
    QList<RtfTab> tabs;
    for (int stop = 1; stop <= tabStopCount; ++stop)
        tabs += RtfTab{ stop * tabDistance };
    return tabs;
}

void setUpUnitDocument(QTextDocument &document)
{
    document.setDefaultFont(TextStyle().font());
    QTextOption option = document.defaultTextOption();
    option.setTabStopDistance(tabDistance / twipsPerPixel); // beyond a paragraph's own stops
    document.setDefaultTextOption(option);
    wrapLongRuns(document);
}

const QByteArray &emptyUnit()
{
    static const QByteArray rtf = writeRtf(RichText{ emptyParagraph() });
    return rtf;
}

RichText unitOfPlainText(const QString &text)
{
    const RtfParagraph empty = emptyParagraph();
    RichText unit;
    for (const QString &line : withoutControls(text).split('\n'))
        unit.emplace_back(empty).append(line, empty.mark);
    return unit;
}

} // namespace tarnel
