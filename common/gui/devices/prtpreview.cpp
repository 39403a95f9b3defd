#include "common/gui/devices/prtpreview.h"

#include "common/core/markup/rtfparagraph.h"
#include "common/gui/devices/printing.h"

#include <QImage>
#include <QPainter>
#include <cmath>

namespace
{

constexpr int twipsPerCm = 567;
constexpr int headingSize = 14;
constexpr double lineWidth = 10;

int twipsOf(double cm)
{
    return int(std::floor(cm * twipsPerCm));
}

PageWriter emptyPages(QPageLayout::Orientation orientation)
{
    constexpr double twipsPerPoint = 20;
    return PageWriter(paperOf(orientation).paintRect(QPageLayout::Point).size() * twipsPerPoint);
}

// Pieces side by side; one that the line has no room for begins below.
struct Piece {
    QString text;
    TextLook look;
    double width;
};

void writePieces(PageWriter &pages, const std::vector<Piece> &pieces)
{
    double height = 0;
    for (const Piece &piece : pieces)
        height = std::max(height, lineHeightOf(piece.look.font));
    pages.makeRoom(height);
    QPointF place = pages.position;
    double below = place.y();
    for (const Piece &piece : pieces) {
        if (place.x() > 0 && place.x() + widthOf(piece.text, piece.look.font) > pages.size.width())
            place = { 0, below };
        pages.position = place;
        pages.write(piece.text, piece.look);
        below = pages.position.y();
        place.rx() += piece.width;
    }
}

TextLook inBold(TextLook look)
{
    look.font.setBold(true);
    return look;
}

} // namespace

PrtPreview::PrtPreview(QWidget *parent)
    : m_parent(parent)
    , m_pages(emptyPages(m_orientation))
{
}

// --- Whole documents

void PrtPreview::startDocument(const PrtPage &page)
{
    if (std::exchange(m_isStarted, true))
        return;
    m_note = page.note;
    SetFontName(page.fontName);
    SetFontSize(page.fontSize);
    if (page.orientation && *page.orientation != m_orientation) {
        m_orientation = *page.orientation;
        m_pages = emptyPages(m_orientation);
        for (const Operation &operation : m_operations)
            operation(m_pages);
    }
}

void PrtPreview::show(const QString &title)
{
    const Printable content = pagesOf([this](PageWriter &pages) {
        for (const Operation &operation : m_operations)
            operation(pages);
    });
    const auto withNote = [&](QPagedPaintDevice &device, const QSizeF &size) {
        Pages pages = content(device, size);
        pages.note = m_note;
        return pages;
    };
    previewPages(withNote, title, m_orientation, m_parent);
    m_operations.clear();
    m_pages = emptyPages(m_orientation);
}

void PrtPreview::Display()
{
    show({});
    m_isStarted = false;
    m_note.clear();
}

void PrtPreview::DisplayGrid(const Table &grid, const QString &title, const PrtPage &page)
{
    startDocument(page);
    const QString shown = title.isEmpty() ? "Tableau des données" : title;
    const QFont font = fontOr("Sans Serif", 9);
    QFont heading = font;
    heading.setPointSizeF(font.pointSizeF() * 1.2);
    // Not laid out before the preview does it, since that may take a while.
    m_operations.push_back([&grid, shown, font, look = inBold({ heading })](PageWriter &pages) {
        pages.write(shown, look);
        pages.position.ry() += lineHeightOf(font) / 3;
        pages.writeTable(grid, font);
    });
    show(shown);
}

void PrtPreview::DisplayGridLandscape(const Table &grid, const QString &title, const PrtPage &page)
{
    PrtPage turned = page;
    turned.orientation = QPageLayout::Landscape;
    DisplayGrid(grid, title, turned);
}

void PrtPreview::DisplayGridPortrait(const Table &grid, const QString &title, const PrtPage &page)
{
    PrtPage upright = page;
    upright.orientation = QPageLayout::Portrait;
    DisplayGrid(grid, title, upright);
}

void PrtPreview::DisplayDBGrid(const Table &grid, const QString &title, const PrtPage &page)
{
    DisplayGrid(grid, title, page);
}

void PrtPreview::DisplayDBGridLandscape(const Table &grid, const QString &title, const PrtPage &page)
{
    DisplayGridLandscape(grid, title, page);
}

void PrtPreview::DisplayDBGridPortrait(const Table &grid, const QString &title, const PrtPage &page)
{
    DisplayGridPortrait(grid, title, page);
}

void PrtPreview::DisplayImage(const QString &path, const PrtPage &page, double x, double y)
{
    startDocument({ page.note, page.orientation });
    PutImage(path, x, y);
    Display();
}

void PrtPreview::DisplayTextBox(const QString &text, const QString &heading, const PrtText &look,
    std::optional<QPageLayout::Orientation> orientation)
{
    startDocument({ heading, orientation, look.fontSize, look.fontName });
    PutTextBox(text, heading, look);
    Display();
}

void PrtPreview::DisplayTextBoxLandscape(const QString &text, const QString &heading, const PrtText &look)
{
    DisplayTextBox(text, heading, look, QPageLayout::Landscape);
}

void PrtPreview::DisplayTextBoxPortrait(const QString &text, const QString &heading, const PrtText &look)
{
    DisplayTextBox(text, heading, look, QPageLayout::Portrait);
}

// --- Pieces of a document

void PrtPreview::describe(const Operation &operation)
{
    operation(m_pages);
    m_operations.push_back(operation);
}

QFont PrtPreview::fontOr(const QString &name, double size) const
{
    QFont font(m_fontName.isEmpty() ? name : m_fontName);
    font.setPointSizeF(m_fontSize > 0 ? m_fontSize : size);
    return font;
}

TextLook PrtPreview::lookOf(const PrtText &text) const
{
    TextLook look{ fontOr("Times New Roman", 9.75) };
    if (!text.fontName.trimmed().isEmpty())
        look.font.setFamily(text.fontName);
    if (text.fontSize > 0)
        look.font.setPointSize(text.fontSize);
    if (text.colour.isValid())
        look.colour = text.colour;
    look.font.setBold(QList{ 1, 4, 6, 9 }.contains(text.style));
    look.font.setItalic(QList{ 3, 4, 8, 9 }.contains(text.style));
    look.font.setUnderline(QList{ 5, 6, 8, 9 }.contains(text.style));
    return look;
}

void PrtPreview::PutString(const QString &text, const PrtText &look)
{
    describe([=, shown = lookOf(look), alignment = look.alignment](
                 PageWriter &pages) { pages.write(text, shown, alignment); });
}

void PrtPreview::PutStringWithCrlfNext(const QString &text, const PrtText &look)
{
    PutString(text, look);
    PutString({}, look);
}

void PrtPreview::PutStringWithCrlfPrev(const QString &text, const PrtText &look)
{
    PutString({}, look);
    PutString(text, look);
}

void PrtPreview::PutTextBox(const QString &text, const QString &heading, const PrtText &look)
{
    if (!heading.isEmpty())
        PutString(heading, { 1, Qt::AlignLeft, headingSize });
    PutString(text, look);
}

void PrtPreview::PutItemsString(const QList<PrtItem> &items, const PrtText &look)
{
    const TextLook plain = lookOf(look), bold = inBold(plain);
    std::vector<Piece> pieces;
    bool hasLabel = false;
    for (qsizetype i = 0; i < items.size(); ++i) {
        const auto &[label, text] = items[i];
        if (!label.isEmpty()) {
            const QString shown = QString(hasLabel ? 8 : 4, ' ') + label + ' ';
            pieces.push_back({ shown, bold, widthOf(shown, bold.font) });
            hasLabel = true;
        }
        if (!text.isEmpty())
            pieces.push_back({ (i > 0 ? " " : "") + text, plain, widthOf(text, plain.font) });
    }
    describe([=](PageWriter &pages) { writePieces(pages, pieces); });
}

void PrtPreview::PutItemsStringCmXY(
    const PrtItem &item, double x, std::optional<double> y, const PrtText &look)
{
    SetCurrentCmXY(x, y);
    const TextLook plain = lookOf(look), bold = inBold(plain);
    std::vector<Piece> pieces;
    if (!item.label.isEmpty())
        pieces.push_back({ item.label, bold, widthOf(item.label, bold.font) });
    if (!item.text.isEmpty())
        pieces.push_back({ item.text, plain, 0 });
    describe([=](PageWriter &pages) { writePieces(pages, pieces); });
}

void PrtPreview::PutLine(
    double x1, double y1, std::optional<double> x2, std::optional<double> y2, const QColor &colour)
{
    describe([=](PageWriter &pages) {
        const double right = x2 ? twipsOf(*x2) : pages.size.width() - twipsOf(x1);
        const QLineF line(twipsOf(x1), twipsOf(y1), right, twipsOf(y2.value_or(y1)));
        pages.draw([=](QPainter &painter) {
            painter.setPen(QPen(colour.isValid() ? colour : Qt::black, lineWidth));
            painter.drawLine(line);
        });
    });
}

void PrtPreview::PutImage(const QString &path, double x, double y)
{
    const QImage image(path);
    if (image.isNull())
        return;
    describe([=](PageWriter &pages) {
        const QPointF corner(twipsOf(x), twipsOf(y));
        const QSizeF room(pages.size.width() - corner.x(), pages.size.height() - corner.y());
        QSizeF size = QSizeF(image.size()) * twipsPerPixel;
        if (size.width() > room.width() || size.height() > room.height())
            size.scale(room, Qt::KeepAspectRatio);
        pages.draw([=](QPainter &painter) { painter.drawImage(QRectF(corner, size), image); });
    });
}

void PrtPreview::PutNewPage()
{
    describe([](PageWriter &pages) { pages.newPage(); });
}

// --- Fonts and positions

void PrtPreview::SetFontName(const QString &name)
{
    if (!name.trimmed().isEmpty())
        m_fontName = name.trimmed();
}

void PrtPreview::SetFontSize(int size)
{
    if (size != 0)
        m_fontSize = size;
}

void PrtPreview::SetCurrentCmXY(std::optional<double> x, std::optional<double> y)
{
    SetCurrentCoXY(
        x ? std::optional(twipsOf(*x)) : std::nullopt, y ? std::optional(twipsOf(*y)) : std::nullopt);
}

void PrtPreview::SetCurrentCoXY(std::optional<int> x, std::optional<int> y)
{
    describe([=](PageWriter &pages) {
        if (x)
            pages.position.setX(*x);
        if (y)
            pages.position.setY(*y);
    });
}

double PrtPreview::GetCurrentCmX() const
{
    return double(GetCurrentCoX()) / twipsPerCm;
}

double PrtPreview::GetCurrentCmY() const
{
    return double(GetCurrentCoY()) / twipsPerCm;
}
