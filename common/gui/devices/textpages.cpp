#include "common/core/markup/rtfparagraph.h"
#include "common/gui/devices/pages.h"

#include <QAbstractTextDocumentLayout>
#include <QFontMetricsF>
#include <QPagedPaintDevice>
#include <QPainter>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <algorithm>
#include <memory>
#include <vector>

// Qt counts the height of a document in 32 bits, which overflow without a word: at 1200 dots an inch after
// some 2,800 pages. So a document is laid out in parts. Each begins where the last page of the part before it
// would begin, and takes the place of that page.

namespace
{

constexpr int usualLength = 100'000; // characters of a part

struct Part {
    std::unique_ptr<QTextDocument> text;
    int lastPage; // its number in the whole
};

// Qt brings fonts, pictures and tab stops to the resolution of the device, but not indents. Those too wide
// for the page are cut, so that a quarter of its width is left for the text.
void fitIndents(QTextBlockFormat &format, const QPagedPaintDevice &device, double width)
{
    if (format.leftMargin() == 0 && format.rightMargin() == 0 && format.textIndent() == 0)
        return;
    const double factor = device.logicalDpiX() * twipsPerPixel / twipsPerInch;
    const double widest = width * 3 / 4;
    const double left = std::clamp(format.leftMargin() * factor, 0.0, widest);
    const double right = std::clamp(format.rightMargin() * factor, 0.0, widest - left);
    format.setLeftMargin(left);
    format.setRightMargin(right);
    format.setTextIndent(std::clamp(format.textIndent() * factor, -left, widest - left - right));
}

QTextBlockFormat printedFormat(const QTextBlock &block, const QPagedPaintDevice &device, double width)
{
    QTextBlockFormat format = block.blockFormat();
    fitIndents(format, device, width);
    if (format.alignment() == Qt::AlignJustify && block.text().contains('\t'))
        format.setAlignment(Qt::AlignLeft); // Qt would stretch its lines beyond the edge of the page
    return format;
}

// A picture that would not fit on the page is printed smaller.
QTextCharFormat printedFormat(
    const QTextFragment &piece, const QTextBlockFormat &block, const QPagedPaintDevice &device, QSizeF room)
{
    if (!piece.charFormat().isImageFormat())
        return piece.charFormat();
    QTextImageFormat format = piece.charFormat().toImageFormat();
    room.rwidth() -= block.leftMargin() + block.rightMargin() + std::max(block.textIndent(), 0.0);
    room.rheight() -= QFontMetricsF(format.font(), &device).height(); // its line reaches further down
    room *= twipsPerInch / twipsPerPixel / device.logicalDpiX();
    QSizeF size(format.width(), format.height());
    if (size.width() > room.width() || size.height() > room.height())
        size.scale(room, Qt::KeepAspectRatio);
    format.setWidth(size.width());
    format.setHeight(size.height());
    return format;
}

std::unique_ptr<QTextDocument> emptyPart(
    const QTextDocument &whole, QPagedPaintDevice &device, const QSizeF &page)
{
    auto part = std::make_unique<QTextDocument>();
    part->setUndoRedoEnabled(false);
    part->setDefaultFont(whole.defaultFont());
    QTextOption option = whole.defaultTextOption();
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere); // a longer word goes on below
    part->setDefaultTextOption(option);
    part->setDocumentMargin(0);
    part->setResourceProvider(
        [&whole](const QUrl &name) { return whole.resource(QTextDocument::ImageResource, name); });
    part->documentLayout()->setPaintDevice(&device);
    part->setPageSize(page);
    return part;
}

// The characters from `start` to `end`, laid out.
std::unique_ptr<QTextDocument> partOf(
    const QTextDocument &whole, int start, int end, QPagedPaintDevice &device, const QSizeF &page)
{
    auto part = emptyPart(whole, device, page);
    QTextCursor cursor(part.get());
    cursor.beginEditBlock();
    for (QTextBlock block = whole.findBlock(start); block.isValid() && block.position() < end;
         block = block.next()) {
        QTextBlockFormat format = printedFormat(block, device, page.width());
        if (block.position() > start) {
            cursor.insertBlock(format, block.charFormat());
        } else {
            format.setPageBreakPolicy(QTextFormat::PageBreak_Auto); // it begins a page as it is
            if (block.position() < start)
                format.setTextIndent(0);
            cursor.setBlockFormat(format);
            cursor.setBlockCharFormat(block.charFormat());
        }
        for (auto it = block.begin(); !it.atEnd(); ++it) {
            const QTextFragment piece = it.fragment();
            const int from = std::max(start - piece.position(), 0);
            const int to = std::min(end - piece.position(), piece.length());
            if (from < to)
                cursor.insertText(
                    piece.text().sliced(from, to - from), printedFormat(piece, format, device, page));
        }
    }
    cursor.endEditBlock();
    return part;
}

struct Line {
    double top;
    int start; // its first character
};

std::vector<Line> linesOf(const QTextDocument &part)
{
    std::vector<Line> lines;
    for (QTextBlock block = part.begin(); block.isValid(); block = block.next()) {
        const QTextLayout &layout = *block.layout();
        for (int i = 0; i < layout.lineCount(); ++i)
            lines.push_back({ layout.position().y() + layout.lineAt(i).y(),
                block.position() + layout.lineAt(i).textStart() });
    }
    return lines;
}

std::vector<Part> partsOf(const QTextDocument &whole, QPagedPaintDevice &device, const QSizeF &page)
{
    std::vector<Part> parts;
    int pages = 0, length = usualLength;
    for (int start = 0;;) {
        const int end = start + std::min(length, whole.characterCount() - start);
        auto text = partOf(whole, start, end, device, page);
        const std::vector<Line> lines = linesOf(*text);
        if (!std::ranges::is_sorted(lines, {}, &Line::top)) { // the height has overflowed
            length /= 2;
            continue;
        }
        const bool isLast = end == whole.characterCount();
        const int count = isLast ? text->pageCount() : int((lines.back().top + 1) / page.height());
        if (count == 0) { // it goes on on its only page
            length *= 2;
            continue;
        }
        pages += count;
        parts.push_back({ std::move(text), pages });
        if (isLast)
            break;
        start += std::ranges::lower_bound(lines, count * page.height() - 1, {}, &Line::top)->start;
    }
    return parts;
}

// Qt's own drawing of a document adds the line above the page. It is cut off, but found again in a PDF.
void paintPage(const QTextDocument &part, int number, QPainter &painter)
{
    const QSizeF size = part.pageSize();
    const QRectF page(0, (number - 1) * size.height(), size.width(), size.height());
    painter.translate(0, -page.top());
    painter.setClipRect(page);
    painter.setPen(Qt::black);
    for (QTextBlock block = part.begin(); block.isValid(); block = block.next()) {
        const QTextLayout &layout = *block.layout();
        if (layout.position().y() >= page.bottom())
            break;
        for (int i = 0; i < layout.lineCount(); ++i) {
            const QTextLine line = layout.lineAt(i);
            const double top = layout.position().y() + line.y();
            // The edge belongs to the next page's first line.
            if (top + line.height() > page.top() + 1 && top < page.bottom() - 1)
                line.draw(&painter, layout.position());
        }
    }
}

} // namespace

Printable pagesOf(const QTextDocument &document)
{
    return [&document](QPagedPaintDevice &device, const QSizeF &size) {
        const auto parts = std::make_shared<std::vector<Part>>(partsOf(document, device, size));
        return Pages{ parts->back().lastPage, [parts](int number, QPainter &painter) {
                         const auto part = std::ranges::lower_bound(*parts, number, {}, &Part::lastPage);
                         const int before = part == parts->begin() ? 0 : std::prev(part)->lastPage;
                         paintPage(*part->text, number - before, painter);
                     } };
    };
}
