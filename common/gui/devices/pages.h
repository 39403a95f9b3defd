#pragma once

#include <QSizeF>
#include <QString>
#include <functional>

class PageWriter;
class QPagedPaintDevice;
class QPainter;
class QTextDocument;

// Pages that are ready for a device. `paint` draws one at the painter's origin; the first has the number 1.
struct Pages {
    int count = 0;
    std::function<void(int number, QPainter &painter)> paint;
    QString note = {}; // at the foot of every page
};

// What a job prints or a preview shows. Every device has its own paper: this lays the pages out for it, with
// `size` in its dots, on the thread that prints.
using Printable = std::function<Pages(QPagedPaintDevice &device, const QSizeF &size)>;

// Paragraphs and their pictures: the texts of both programs have no tables. The document must outlive the
// result.
Printable pagesOf(const QTextDocument &document);
// What `write` puts on them.
Printable pagesOf(const std::function<void(PageWriter &)> &write);
