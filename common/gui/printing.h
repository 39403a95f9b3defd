#pragma once

#include "common/core/outcome.h"

#include <QString>
#include <QTextCharFormat>
#include <QTextDocument>

class QPagedPaintDevice;
class QWidget;

// What a program prints or previews, written from top to bottom in a font that keeps columns. Lines end
// with LF. Callers with other wishes work on the document itself.
class Printout
{
public:
    enum Style { Plain = 0, Bold = 1, Underline = 2, Italic = 4 };
    Q_DECLARE_FLAGS(Styles, Style)

    explicit Printout(const QString &text = {});

    void write(const QString &text, Styles styles = Plain);
    // What follows begins at the top of a page, unless nothing stands above it yet.
    void startPage();

    QTextDocument &document() { return m_document; }

private:
    QTextDocument m_document;
    bool m_pageStarts = false;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(Printout::Styles)

// Each of these asks for the printer once and sends one job, however many pages and copies. Without a
// printer the job goes into a PDF file that the user names. Failures are reported. True when it was sent.
bool printText(const QString &text, const QString &title, QWidget *parent);
bool printDocument(const QTextDocument &document, const QString &title, QWidget *parent,
    Qt::Orientation orientation = Qt::Vertical);

// The pages on the screen, from where they can be printed as above. `Qt::Vertical` is an upright page.
void previewText(const QString &text, const QString &title, QWidget *parent);
void previewDocument(const QTextDocument &document, const QString &title, QWidget *parent,
    Qt::Orientation orientation = Qt::Vertical);

// The same without any dialog: the pages that the device asks for, laid out for its paper and margins.
Outcome printPages(const QTextDocument &document, QPagedPaintDevice &device);
Outcome printToPdf(const QTextDocument &document, const QString &title, const QString &path,
    Qt::Orientation orientation = Qt::Vertical);
