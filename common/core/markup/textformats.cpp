#include "common/core/markup/textformats.h"

#include <algorithm>

namespace
{

// In the order of RtfTab::Kind.
const QTextOption::TabType tabTypes[]
    = { QTextOption::LeftTab, QTextOption::RightTab, QTextOption::CenterTab, QTextOption::DelimiterTab };

int twipsOf(double pixels)
{
    return qRound(pixels * twipsPerPixel);
}

Qt::Alignment alignmentOf(const QTextBlockFormat &format)
{
    for (const Qt::AlignmentFlag alignment : { Qt::AlignHCenter, Qt::AlignRight, Qt::AlignJustify })
        if (format.alignment() & alignment)
            return alignment;
    return Qt::AlignLeft;
}

} // namespace

QTextCharFormat charFormatOf(const RtfLook &look)
{
    QTextCharFormat format;
    if (!look.font.isEmpty())
        format.setFontFamilies({ look.font });
    format.setFontPointSize(look.size / 2.0);
    if (look.color)
        format.setForeground(QColor(*look.color));
    if (look.bold)
        format.setFontWeight(QFont::Bold);
    if (look.italic)
        format.setFontItalic(true);
    if (look.underline)
        format.setFontUnderline(true);
    if (look.strike)
        format.setFontStrikeOut(true);
    if (look.raised != 0)
        format.setVerticalAlignment(
            look.raised > 0 ? QTextCharFormat::AlignSuperScript : QTextCharFormat::AlignSubScript);
    return format;
}

RtfLook lookOf(const QTextCharFormat &format, const QFont &defaultFont)
{
    RtfLook look;
    const QStringList families = format.fontFamilies().toStringList();
    look.font = families.isEmpty() ? defaultFont.family() : families.first();
    look.size = qRound(2 * (format.fontPointSize() > 0 ? format.fontPointSize() : defaultFont.pointSizeF()));
    if (const QBrush brush = format.foreground(); brush.style() != Qt::NoBrush)
        look.color = brush.color().rgb();
    look.bold = format.fontWeight() > QFont::Medium;
    look.italic = format.fontItalic();
    look.underline = format.fontUnderline();
    look.strike = format.fontStrikeOut();
    look.raised = int(format.verticalAlignment() == QTextCharFormat::AlignSuperScript)
        - int(format.verticalAlignment() == QTextCharFormat::AlignSubScript);
    return look;
}

QTextBlockFormat blockFormatOf(const RtfLayout &layout, int heading)
{
    QTextBlockFormat format;
    format.setAlignment(layout.alignment);
    format.setLeftMargin(layout.left / twipsPerPixel);
    format.setRightMargin(layout.right / twipsPerPixel);
    format.setTextIndent(layout.firstLine / twipsPerPixel);
    format.setTopMargin(layout.before / twipsPerPixel);
    format.setBottomMargin(layout.after / twipsPerPixel);
    if (heading > 0)
        format.setHeadingLevel(heading);
    if (!layout.tabs.isEmpty())
        format.setTabPositions(tabPositionsOf(layout.tabs));
    return format;
}

RtfLayout layoutOf(const QTextBlockFormat &format)
{
    RtfLayout layout{ alignmentOf(format), twipsOf(format.leftMargin()), twipsOf(format.rightMargin()),
        twipsOf(format.textIndent()), twipsOf(format.topMargin()), twipsOf(format.bottomMargin()), {} };
    for (const QTextOption::Tab &tab : format.tabPositions()) {
        const auto kind = RtfTab::Kind(std::ranges::find(tabTypes, tab.type) - std::begin(tabTypes));
        layout.tabs += { twipsOf(tab.position), kind };
    }
    return layout;
}

QList<QTextOption::Tab> tabPositionsOf(const QList<RtfTab> &tabs)
{
    QList<QTextOption::Tab> positions;
    for (const RtfTab &tab : tabs) {
        const QChar delimiter = tab.kind == RtfTab::Decimal ? QChar(',') : QChar(); // of French numbers
        positions += QTextOption::Tab(tab.position / twipsPerPixel, tabTypes[tab.kind], delimiter);
    }
    return positions;
}
