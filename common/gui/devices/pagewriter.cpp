#include "common/gui/devices/pagewriter.h"

#include "common/core/markup/rtfparagraph.h"
#include "common/gui/devices/pages.h"

#include <QFontMetricsF>
#include <QPagedPaintDevice>
#include <QPainter>
#include <QTextLayout>
#include <algorithm>
#include <memory>

QFont inTwips(QFont font)
{
    constexpr int twipsPerPoint = 20;
    font.setPixelSize(qRound(font.pointSizeF() * twipsPerPoint));
    return font;
}

double widthOf(const QString &text, const QFont &font)
{
    return QFontMetricsF(inTwips(font)).horizontalAdvance(text);
}

double lineHeightOf(const QFont &font)
{
    return QFontMetricsF(inTwips(font)).lineSpacing();
}

QStringList wrappedLines(const QString &text, const QFont &font, double width)
{
    QTextOption option;
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    QStringList lines;
    for (const QString &paragraph : QString(text).replace('\t', "        ").split('\n')) {
        QTextLayout layout(paragraph, inTwips(font));
        layout.setTextOption(option);
        layout.beginLayout();
        for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
            line.setLineWidth(width);
            lines += paragraph.sliced(line.textStart(), line.textLength());
        }
        layout.endLayout();
    }
    return lines;
}

void PageWriter::newPage()
{
    pages.emplace_back();
    position = {};
}

void PageWriter::makeRoom(double height)
{
    if (position.y() > 0 && position.y() + height > size.height()) {
        const double left = position.x();
        newPage();
        position.setX(left);
    }
}

void PageWriter::write(const QString &text, const TextLook &look, Qt::Alignment alignment)
{
    const double left = std::clamp(position.x(), 0.0, size.width() * 3 / 4); // some room is always left
    const double width = size.width() - left, height = lineHeightOf(look.font);
    const QFont font = inTwips(look.font);
    for (const QString &line : wrappedLines(text, look.font, width)) {
        makeRoom(height);
        draw([=, place = QRectF(left, position.y(), width, height), colour = look.colour](QPainter &painter) {
            painter.setFont(font);
            painter.setPen(colour);
            painter.drawText(place, int(alignment | Qt::AlignTop | Qt::TextDontClip), line);
        });
        position.ry() += height;
    }
    position.setX(0);
}

Printable pagesOf(const std::function<void(PageWriter &)> &write)
{
    return [write](QPagedPaintDevice &device, const QSizeF &size) {
        const double scale = double(device.logicalDpiX()) / twipsPerInch;
        const auto writer = std::make_shared<PageWriter>(size / scale);
        write(*writer);
        return Pages{ int(writer->pages.size()), [writer, scale](int number, QPainter &painter) {
                         painter.scale(scale, scale);
                         for (const PageWriter::Drawing &draw : writer->pages[number - 1])
                             draw(painter);
                     } };
    };
}
