#include "common/core/markup/textformats.h"

#include <algorithm>

namespace
{

// The stops as they are stored. Those that Qt is given only show them.
constexpr int tabsProperty = QTextFormat::UserProperty + 2;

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

// RTF counts stops from the edge of the page, Qt from the start of each line. One list serves all lines, so
// it is made for the first, where tabs mostly stand.
QList<QTextOption::Tab> shownTabs(const RtfLayout &layout)
{
    QList<RtfTab> tabs = layout.tabs;
    if (layout.firstLine < 0) // a hanging indent is a stop too: the text behind a bullet goes there
        tabs.insert(std::ranges::upper_bound(tabs, layout.left, {}, &RtfTab::position), { layout.left });
    const int lineStart = layout.left + layout.firstLine;
    QList<QTextOption::Tab> shown;
    for (const RtfTab &tab : tabs) {
        const QChar delimiter = tab.kind == RtfTab::Decimal ? QChar(',') : QChar(); // of French numbers
        if (tab.position > lineStart)
            shown += QTextOption::Tab(
                (tab.position - lineStart) / twipsPerPixel, tabTypes[tab.kind], delimiter);
    }
    return shown;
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
        format.setProperty(tabsProperty, QVariant::fromValue(layout.tabs));
    if (const QList<QTextOption::Tab> shown = shownTabs(layout); !shown.isEmpty())
        format.setTabPositions(shown);
    return format;
}

RtfLayout layoutOf(const QTextBlockFormat &format)
{
    return { alignmentOf(format), twipsOf(format.leftMargin()), twipsOf(format.rightMargin()),
        twipsOf(format.textIndent()), twipsOf(format.topMargin()), twipsOf(format.bottomMargin()),
        format.property(tabsProperty).value<QList<RtfTab>>() };
}
