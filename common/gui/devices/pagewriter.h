#pragma once

#include <QColor>
#include <QFont>
#include <QPointF>
#include <QSizeF>
#include <functional>
#include <vector>

class QPainter;
struct Table;

struct TextLook {
    QFont font; // its size in points
    QColor colour = Qt::black;
};

// Writes on pages from top to bottom, and begins a new one when a page is full. Lengths are twips from the
// upper left corner, so that every device prints alike.
class PageWriter
{
public:
    using Drawing = std::function<void(QPainter &)>;

    explicit PageWriter(const QSizeF &pageSize)
        : size(pageSize)
    {
    }

    QSizeF size;
    QPointF position;
    std::vector<std::vector<Drawing>> pages{ 1 };

    void newPage();
    void makeRoom(double height); // on this page, or else on a new one
    void draw(Drawing drawing) { pages.back().push_back(std::move(drawing)); }
    // From the current position to the right edge, on as many lines as the text takes. The next one begins
    // at the left edge below.
    void write(const QString &text, const TextLook &look, Qt::Alignment alignment = Qt::AlignLeft);
    // On the whole width, its header on every page. A row stays on one page if it can.
    void writeTable(const Table &table, const QFont &font);
};

// How fonts are measured and drawn in twips.
QFont inTwips(QFont font);
double widthOf(const QString &text, const QFont &font);
double lineHeightOf(const QFont &font);
// The text cut into lines of this width; a word that is too long goes on below.
QStringList wrappedLines(const QString &text, const QFont &font, double width);
