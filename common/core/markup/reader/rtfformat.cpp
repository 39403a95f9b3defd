#include "common/core/markup/reader/rtfformat.h"

#include <algorithm>
#include <unordered_map>

namespace
{

using Characters = RtfFormat::Characters;
using Paragraph = RtfFormat::Paragraph;

struct Meaning {
    int byDefault; // for a word without number
    void (*apply)(RtfFormat &, int);
};

int length(int twips)
{
    return std::clamp(twips, -longestLength, longestLength);
}

template <bool Characters::*effect> void setEffect(RtfFormat &format, int number)
{
    format.characters.*effect = number != 0;
}

template <int RtfLayout::*measure> void setLength(RtfFormat &format, int twips)
{
    format.paragraph.layout.*measure = length(twips);
}

template <int Paragraph::*field> void setNumber(RtfFormat &format, int number)
{
    format.paragraph.*field = std::max(number, 0);
}

template <Qt::AlignmentFlag alignment> void align(RtfFormat &format, int)
{
    format.paragraph.layout.alignment = alignment;
}

template <RtfTab::Kind kind> void announceTab(RtfFormat &format, int)
{
    format.paragraph.nextTab = kind;
}

// They stay in the order of their positions, one at each.
void addTab(RtfFormat &format, int position)
{
    const RtfTab tab{ length(position), std::exchange(format.paragraph.nextTab, RtfTab::Left) };
    QList<RtfTab> &tabs = format.paragraph.layout.tabs;
    const auto place = std::ranges::lower_bound(tabs, tab.position, {}, &RtfTab::position);
    if (place != tabs.end() && place->position == tab.position)
        *place = tab;
    else if (tabs.size() < mostTabStops)
        tabs.insert(place, tab);
}

void setFont(RtfFormat &format, int number)
{
    if (format.characters.font != number)
        format.characters.fontBefore = std::exchange(format.characters.font, number);
}

constexpr auto underline = setEffect<&Characters::underline>;

const std::unordered_map<std::string_view, Meaning> meanings = {
    { "plain", { 0, [](RtfFormat &format, int) { format.characters = {}; } } },
    { "f", { 0, setFont } },
    { "fs", { 24, [](RtfFormat &format, int n) { format.characters.size = std::clamp(n, 2, 3276); } } },
    { "cf", { 0, [](RtfFormat &format, int n) { format.characters.color = n; } } },
    { "b", { 1, setEffect<&Characters::bold> } },
    { "i", { 1, setEffect<&Characters::italic> } },
    { "ul", { 1, underline } },
    { "uld", { 1, underline } },
    { "uldb", { 1, underline } },
    { "ulw", { 1, underline } },
    { "uldash", { 1, underline } },
    { "uldashd", { 1, underline } },
    { "uldashdd", { 1, underline } },
    { "ulth", { 1, underline } },
    { "ulwave", { 1, underline } },
    { "ulnone", { 0, underline } },
    { "strike", { 1, setEffect<&Characters::strike> } },
    { "striked", { 1, setEffect<&Characters::strike> } },
    { "super", { 1, [](RtfFormat &format, int n) { format.characters.raised = n != 0; } } },
    { "sub", { 1, [](RtfFormat &format, int n) { format.characters.raised = -(n != 0); } } },
    { "up", { 6, [](RtfFormat &format, int n) { format.characters.raised = (n > 0) - (n < 0); } } },
    { "dn", { 6, [](RtfFormat &format, int n) { format.characters.raised = (n < 0) - (n > 0); } } },
    { "nosupersub", { 0, [](RtfFormat &format, int) { format.characters.raised = 0; } } },
    { "v", { 1, setEffect<&Characters::hidden> } },
    { "deleted", { 1, setEffect<&Characters::hidden> } },

    { "pard", { 0, [](RtfFormat &format, int) { format.paragraph = {}; } } },
    { "s", { 0, setNumber<&Paragraph::style> } },
    { "sbasedon", { 0, setNumber<&Paragraph::basedOn> } },
    { "outlinelevel", { 9, setNumber<&Paragraph::outlineLevel> } },
    { "ls", { 0, setNumber<&Paragraph::list> } },
    { "ilvl", { 0, setNumber<&Paragraph::listLevel> } },
    { "ql", { 0, align<Qt::AlignLeft> } },
    { "qc", { 0, align<Qt::AlignHCenter> } },
    { "qr", { 0, align<Qt::AlignRight> } },
    { "qj", { 0, align<Qt::AlignJustify> } },
    { "li", { 0, setLength<&RtfLayout::left> } },
    { "ri", { 0, setLength<&RtfLayout::right> } },
    { "fi", { 0, setLength<&RtfLayout::firstLine> } },
    { "sb", { 0, setLength<&RtfLayout::before> } },
    { "sa", { 0, setLength<&RtfLayout::after> } },
    { "tqr", { 0, announceTab<RtfTab::Right> } },
    { "tqc", { 0, announceTab<RtfTab::Center> } },
    { "tqdec", { 0, announceTab<RtfTab::Decimal> } },
    { "tx", { 0, addTab } },
};

const std::string_view pictureKinds[]
    = { "pngblip", "jpegblip", "emfblip", "macpict", "wmetafile", "pmmetafile", "dibitmap", "wbitmap" };
const std::string_view pictureMeasures[] = { "picw", "pich", "picwgoal", "pichgoal", "picscalex", "picscaley",
    "piccropl", "piccropt", "piccropr", "piccropb", "picbpp", "wbmbitspixel", "wbmplanes", "wbmwidthbytes" };

} // namespace

bool RtfFormat::apply(const RtfWord &word)
{
    const auto found = meanings.find(word.name);
    if (found == meanings.end())
        return false;
    found->second.apply(*this, word.number.value_or(found->second.byDefault));
    return true;
}

bool describePicture(RtfPicture &picture, const RtfWord &word)
{
    const QByteArray name(word.name.data(), qsizetype(word.name.size()));
    if (std::ranges::count(pictureKinds, word.name) > 0)
        picture.kind = word.number ? name + QByteArray::number(*word.number) : name;
    else if (word.number && std::ranges::count(pictureMeasures, word.name) > 0)
        picture.measures[name] = *word.number;
    else
        return false;
    return true;
}
