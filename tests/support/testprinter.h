#pragma once

#include <QApplication>
#include <QList>
#include <QPageLayout>
#include <QPaintEngine>
#include <QPrintEngine>
#include <QPrintPreviewDialog>
#include <QPrinter>
#include <QTest>
#include <QTimer>

// A printer without paper: it notes each job, and what is drawn on its pages with the place in dots.
class TestPrinter : public QPrinter
{
public:
    struct Text {
        QString text;
        QRectF place;
        bool bold, underline;
    };
    using Page = QList<Text>;

    TestPrinter() { setEngines(&m_engine, &m_engine); }

    int jobs() const { return m_engine.jobs; }
    const QList<Page> &pages() const { return m_engine.pages; }
    // The places of all lines and pictures.
    const QList<QRectF> &drawings() const { return m_engine.drawings; }
    // The lines of a page, from top to bottom.
    QStringList lines(int page) const
    {
        QStringList lines;
        double y = -1;
        for (const Text &piece : pages().value(page)) {
            if (piece.place.top() != y)
                lines += QString();
            y = piece.place.top();
            lines.last() += piece.text;
        }
        return lines;
    }

private:
    struct Engine : QPaintEngine, QPrintEngine {
        Engine()
            : QPaintEngine(AllFeatures)
        {
        }

        bool begin(QPaintDevice *) override
        {
            ++jobs;
            pages += Page();
            return true;
        }
        bool end() override { return true; }
        void updateState(const QPaintEngineState &) override { }
        void drawPixmap(const QRectF &place, const QPixmap &, const QRectF &) override
        {
            drawings += painter()->combinedTransform().mapRect(place);
        }
        void drawPolygon(const QPointF *points, int, PolygonDrawMode) override
        {
            const QTransform toDots = painter()->combinedTransform();
            drawings += QRectF(toDots.map(points[0]), toDots.map(points[1]));
        }
        void drawPath(const QPainterPath &) override { }
        void drawTextItem(const QPointF &base, const QTextItem &item) override
        {
            const QRectF place(
                base.x(), base.y() - item.ascent(), item.width(), item.ascent() + item.descent());
            const QFont font = item.font();
            pages.last() += Text{ item.text(), painter()->combinedTransform().mapRect(place), font.bold(),
                item.renderFlags().testFlag(QTextItem::Underline) || font.underline() };
        }
        Type type() const override { return User; }

        void setProperty(PrintEnginePropertyKey key, const QVariant &value) override
        {
            if (key == PPK_QPageLayout)
                layout = value.value<QPageLayout>();
            else if (key == PPK_CopyCount || key == PPK_NumberOfCopies)
                copies = value.toInt();
        }
        QVariant property(PrintEnginePropertyKey key) const override
        {
            switch (key) {
            case PPK_QPageLayout:
                return QVariant::fromValue(layout);
            case PPK_CopyCount:
            case PPK_NumberOfCopies:
                return copies;
            case PPK_SupportsMultipleCopies:
                return true;
            case PPK_Resolution:
                return Dpi;
            default:
                return {};
            }
        }
        bool newPage() override
        {
            pages += Page();
            return true;
        }
        bool abort() override { return true; }
        QPrinter::PrinterState printerState() const override
        {
            return isActive() ? QPrinter::Active : QPrinter::Idle;
        }
        int metric(QPaintDevice::PaintDeviceMetric metric) const override
        {
            const QRect printed = layout.paintRectPixels(Dpi);
            switch (metric) {
            case QPaintDevice::PdmWidth:
                return printed.width();
            case QPaintDevice::PdmHeight:
                return printed.height();
            case QPaintDevice::PdmDpiX:
            case QPaintDevice::PdmDpiY:
            case QPaintDevice::PdmPhysicalDpiX:
            case QPaintDevice::PdmPhysicalDpiY:
                return Dpi;
            case QPaintDevice::PdmDevicePixelRatio:
                return 1;
            case QPaintDevice::PdmDevicePixelRatioScaled:
                return int(QPaintDevice::devicePixelRatioFScale());
            default:
                return 0;
            }
        }

        static constexpr int Dpi = 600;
        int jobs = 0, copies = 1;
        QList<Page> pages;
        QList<QRectF> drawings;
        QPageLayout layout{ QPageSize(QPageSize::A4), QPageLayout::Portrait, QMarginsF(20, 20, 20, 20),
            QPageLayout::Millimeter };
    };
    Engine m_engine;
};

// Closes the preview that comes up next and prints what it showed.
inline void printNextPreview(TestPrinter &printer)
{
    QTimer::singleShot(0, qApp, [&] {
        auto *window = qobject_cast<QPrintPreviewDialog *>(QApplication::activeModalWidget());
        QVERIFY(window);
        printer.setPageLayout(window->printer()->pageLayout());
        emit window->paintRequested(&printer);
        window->close();
    });
}
