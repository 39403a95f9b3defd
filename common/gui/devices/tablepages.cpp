#include "common/core/table.h"
#include "common/gui/devices/pagewriter.h"

#include <QFontMetricsF>
#include <QPainter>
#include <algorithm>
#include <memory>
#include <numeric>

namespace
{

constexpr double padding = 50; // between a text and the lines around it
constexpr double borderWidth = 8;

using Widths = std::vector<double>;

QFont boldFont(QFont font)
{
    font.setBold(true);
    return font;
}

// Every column as wide as its texts, the whole as wide as the page. Where that is too narrow the longer texts
// wrap, and where even the words don't fit they are cut.
Widths columnWidths(const Table &table, const QFont &font, const QFont &headerFont, double pageWidth)
{
    Widths lines, words;
    const auto measure = [&](const QStringList &cells, const QFontMetricsF &metrics) {
        lines.resize(std::max<size_t>(lines.size(), cells.size()), 2 * padding);
        words.resize(lines.size(), 2 * padding);
        for (qsizetype i = 0; i < cells.size(); ++i)
            for (const QString &line : cells[i].split('\n')) {
                const double width = metrics.horizontalAdvance(line) + 2 * padding;
                lines[i] = std::max(lines[i], width);
                if (width > words[i])
                    for (const QString &word : line.split(' '))
                        words[i] = std::max(words[i], metrics.horizontalAdvance(word) + 2 * padding);
            }
    };
    measure(table.header, QFontMetricsF(inTwips(headerFont)));
    for (const QStringList &cells : table.rows)
        measure(cells, QFontMetricsF(inTwips(font)));

    const double allLines = std::accumulate(lines.begin(), lines.end(), 0.0);
    const double allWords = std::accumulate(words.begin(), words.end(), 0.0);
    Widths widths;
    for (size_t i = 0; i < lines.size(); ++i) {
        if (allLines <= pageWidth)
            widths.push_back(lines[i] * pageWidth / allLines);
        else if (allWords >= pageWidth)
            widths.push_back(words[i] * pageWidth / allWords);
        else
            widths.push_back(
                words[i] + (lines[i] - words[i]) * (pageWidth - allWords) / (allLines - allWords));
    }
    return widths;
}

struct Row {
    std::vector<QStringList> cells; // each in lines
    qsizetype height = 1; // in lines
    bool isHeader = false;
};

class TableWriter
{
public:
    TableWriter(PageWriter &pages, const Table &table, const QFont &font)
        : m_pages(pages)
        , m_font(font)
        , m_headerFont(boldFont(font))
        , m_lineHeight(lineHeightOf(m_headerFont))
        , m_widths(std::make_shared<Widths>(columnWidths(table, font, m_headerFont, pages.size.width())))
        , m_header(wrapped(table.header, true))
        , m_repeatsHeader(!table.header.isEmpty() && heightOf(m_header.height) < pages.size.height() / 2)
    {
    }

    void write(const Table &table)
    {
        if (!table.header.isEmpty())
            write(m_header);
        for (const QStringList &cells : table.rows)
            write(wrapped(cells, false));
    }

private:
    const QFont &fontOf(bool header) const { return header ? m_headerFont : m_font; }

    Row wrapped(const QStringList &cells, bool isHeader) const
    {
        Row row;
        row.isHeader = isHeader;
        for (qsizetype i = 0; i < cells.size(); ++i) {
            row.cells.push_back(wrappedLines(cells[i], fontOf(isHeader), (*m_widths)[i] - 2 * padding));
            row.height = std::max(row.height, row.cells.back().size());
        }
        return row;
    }

    double heightOf(qsizetype lines) const { return double(lines) * m_lineHeight + 2 * padding; }

    // Lines that still fit on the page; a page that holds nothing takes one in any case.
    qsizetype room() const
    {
        const double free = m_pages.size.height() - m_pages.position.y() - heightOf(0);
        return std::max<qsizetype>(qsizetype(free / m_lineHeight), m_isNewPage ? 1 : 0);
    }

    void newPage()
    {
        m_pages.newPage();
        if (m_repeatsHeader)
            draw(m_header, 0, m_header.height);
        m_isNewPage = true;
    }

    void write(const Row &row)
    {
        if (row.height > room() && !m_isNewPage)
            newPage();
        for (qsizetype from = 0; from < row.height;) {
            if (room() == 0)
                newPage();
            const qsizetype count = std::min(room(), row.height - from);
            draw(row, from, count);
            from += count;
        }
    }

    void draw(const Row &row, qsizetype from, qsizetype count)
    {
        std::vector<QStringList> cells;
        for (const QStringList &lines : row.cells)
            cells.push_back(lines.mid(from, count));
        const double top = m_pages.position.y(), height = heightOf(count), lineHeight = m_lineHeight;
        const int alignment = (row.isHeader ? Qt::AlignHCenter : Qt::AlignLeft) | Qt::TextDontClip;
        m_pages.draw([=, widths = m_widths, font = inTwips(fontOf(row.isHeader))](QPainter &painter) {
            painter.setFont(font);
            QRectF cell(0, top, 0, height);
            for (size_t i = 0; i < widths->size(); ++i) {
                cell.setWidth((*widths)[i]);
                painter.setPen(QPen(Qt::gray, borderWidth));
                painter.drawRect(cell);
                painter.setPen(Qt::black);
                QRectF place = cell.adjusted(padding, padding, -padding, -padding);
                for (const QString &line : i < cells.size() ? cells[i] : QStringList()) {
                    painter.drawText(place, alignment, line);
                    place.translate(0, lineHeight);
                }
                cell.translate(cell.width(), 0);
            }
        });
        m_pages.position.ry() += height;
        m_isNewPage = false;
    }

    PageWriter &m_pages;
    const QFont m_font, m_headerFont;
    const double m_lineHeight;
    const std::shared_ptr<const Widths> m_widths;
    const Row m_header;
    const bool m_repeatsHeader;
    bool m_isNewPage = false;
};

} // namespace

void PageWriter::writeTable(const Table &table, const QFont &font)
{
    TableWriter(*this, table, font).write(table);
    position.setX(0);
}
