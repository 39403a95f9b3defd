#pragma once

#include "common/core/outcome.h"
#include "common/documents/exchange/impression.h"
#include "common/gui/devices/pages.h"

#include <QPageLayout>
#include <QTextDocument>
#include <functional>
#include <memory>

class QWidget;

// The passages from top to bottom, in a font that keeps columns; a tabulation is eight columns wide.
std::unique_ptr<QTextDocument> printedDocument(const Impression &passages);

// Each of these asks for the printer once and sends one job, however many pages and copies. Without a
// printer the job goes into a PDF file that the user names. Failures are reported. True when it was sent.
bool printText(const QString &text, const QString &title, QWidget *parent);
bool printPassages(const Impression &passages, const QString &title, QWidget *parent);
// The same for many records: `passages` runs on a worker thread, on records of its own.
bool printPassages(const std::function<Impression()> &passages, const QString &title, QWidget *parent);
// The document of an editor, with margins of one inch. The dialog offers to print only what is selected.
bool printRichText(const QTextCursor &selection, const QString &title, QWidget *parent);

// The paper of texts and previews, unless the user chooses another.
QPageLayout paperOf(QPageLayout::Orientation orientation);
// The pages on the screen, from where they can be printed as above.
void previewPages(
    const Printable &content, const QString &title, QPageLayout::Orientation orientation, QWidget *parent);

// The same without any dialog: the pages that the device asks for, laid out for its paper and margins.
Outcome printPages(const Printable &content, QPagedPaintDevice &device, bool lastFirst = false);
