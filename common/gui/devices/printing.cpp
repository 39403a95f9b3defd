#include "common/gui/devices/printing.h"

#include "common/core/files.h"
#include "common/core/host.h"
#include "common/core/markup/rtfdocument.h"
#include "common/core/text.h"
#include "common/documents/exchange/exchangefile.h"
#include "common/gui/application/guihost.h"
#include "common/gui/dialogs/dialogs.h"

#include <QAction>
#include <QApplication>
#include <QBuffer>
#include <QGroupBox>
#include <QLibrary>
#include <QPainter>
#include <QPdfWriter>
#include <QPrintDialog>
#include <QPrintEngine>
#include <QPrintPreviewDialog>
#include <QPrinter>
#include <QPrinterInfo>
#include <QPushButton>
#include <QScreen>
#include <QTextBlock>
#include <QTextCursor>
#include <QToolBar>
#include <algorithm>

namespace
{

constexpr int pointSize = 10; // 80 columns on an upright A4 page

// Thousands of pages take seconds: they are laid out and written on a worker thread.
const QString printingText = "Impression en cours, patientez s.v.p";
const QString NotTaken = "L'imprimante n'a pas pris le document";

QFont printFont()
{
    QFont font("Monospace", pointSize);
    font.setStyleHint(QFont::TypeWriter);
    return font;
}

// Tabulations as blanks, so that columns stand exactly below each other whatever the printer's dots.
QString spaced(const QString &line, int column)
{
    QString result;
    for (const QChar character : line)
        if (character == '\t')
            result += QString(paperTabColumns - (column + result.size()) % paperTabColumns, ' ');
        else
            result += character;
    return result;
}

void startPage(QTextCursor &cursor)
{
    QTextBlockFormat top;
    top.setPageBreakPolicy(QTextFormat::PageBreak_AlwaysBefore);
    if (cursor.atBlockStart())
        cursor.setBlockFormat(top);
    else
        cursor.insertBlock(top);
}

// Of an editor's document, which must not be read on a worker thread.
std::unique_ptr<QTextDocument> copyOf(const RichText &text, const QTextDocument &source)
{
    auto copy = std::make_unique<QTextDocument>();
    copy->setUndoRedoEnabled(false);
    copy->setDefaultFont(source.defaultFont());
    copy->setDefaultTextOption(source.defaultTextOption());
    QTextCursor cursor(copy.get());
    insertRichText(cursor, text);
    return copy;
}

struct PdfJob {
    QString title;
    QString path;
    QPageLayout layout;
    QPageRanges ranges = {};
    bool lastFirst = false;
};

Outcome writePdf(const Printable &content, const PdfJob &job)
{
    QBuffer bytes;
    bytes.open(QIODevice::WriteOnly);
    {
        QPdfWriter writer(&bytes);
        writer.setTitle(job.title);
        writer.setCreator(Host::current().programTitle());
        writer.setPageLayout(job.layout);
        writer.setPageRanges(job.ranges);
        if (const Outcome printed = printPages(content, writer, job.lastFirst); !printed)
            return printed;
    }
    return writeFile(job.path, bytes.data());
}

QString choosePdf(const QString &title)
{
    const QString name = title.isEmpty() ? "Impression" : fileNameOf(title);
    return sGetDialogSaveFile(
        name + ".pdf", "Imprimer dans un fichier PDF", "Fichiers PDF (*.pdf)|*.pdf", ".pdf");
}

int run(QDialog &dialog)
{
    const DialogPause pause;
    return dialog.exec();
}

bool printToPdf(const Printable &content, const PdfJob &job)
{
    // The printer dialog takes any name, that of the open document too.
    if (FileExists(job.path) && !bCompareExtension(job.path, ".pdf")) {
        InfoMessage("Le fichier <" + job.path + "> n'est pas un fichier PDF. Choisissez un autre nom.");
        return false;
    }
    const Outcome written = whileWaiting(printingText, [&] { return writePdf(content, job); });
    if (!written)
        MsgErreurFichier(job.path, FileTrouble::NotWritten, written.reason());
    return bool(written);
}

// Qt leaves the order to the program. CUPS does it better: after it has picked the odd or the even pages.
void askForReverseOrder(QPrinter &printer)
{
    const auto cupsOptions = QPrintEngine::PrintEnginePropertyKey(0xfe00); // names and values in turn
    QPrintEngine &engine = *printer.printEngine();
    engine.setProperty(
        cupsOptions, engine.property(cupsOptions).toStringList() + QStringList{ "outputorder", "reverse" });
}

// Qt drops the answer to a job. The CUPS library keeps it for the thread that sent the job.
bool wasJobRefused()
{
    constexpr int firstErrorStatus = 0x400;
    const auto lastStatus = reinterpret_cast<int (*)()>(QLibrary::resolve("cups", 2, "cupsLastError"));
    return lastStatus && lastStatus() >= firstErrorStatus;
}

// The copies are a setting of the job: the printer makes them from the one document that it gets.
bool printOnPaper(const Printable &content, QPrinter &printer)
{
    if (printer.pageOrder() == QPrinter::LastPageFirst)
        askForReverseOrder(printer);
    const Outcome printed = whileWaiting(printingText, [&] {
        const Outcome sent = printPages(content, printer);
        return sent && wasJobRefused() ? Outcome::failed(NotTaken) : sent;
    });
    if (!printed)
        ErrorReport("Echec lors de l'initialisation des valeurs de l'objet d'impression.", printed.reason());
    return bool(printed);
}

// Qt's dialog narrows the margins to the least ones when the printer takes only paper of its own sizes.
void restoreMargins(QPrinter &printer, const QPageLayout &layout)
{
    if (QPrinterInfo(printer).supportsCustomPageSizes())
        return;
    QPageLayout chosen = printer.pageLayout();
    chosen.setUnits(layout.units());
    const QMarginsF least = chosen.minimumMargins();
    const QMarginsF margins = layout.margins() | least;
    const QSizeF paper = chosen.fullRect().size();
    const QSizeF text = chosen.fullRect().marginsRemoved(margins).size();
    const bool hasRoom = text.width() > paper.width() / 2 && text.height() > paper.height() / 2;
    if (chosen.margins() == least && hasRoom) // else the user has set them, or the paper is a label
        printer.setPageMargins(margins, layout.units());
}

void unfoldOptions(QPrintDialog &dialog)
{
    for (QPushButton *button : dialog.findChildren<QPushButton *>())
        if (button->text() == QPrintDialog::tr("&Options >>"))
            button->click();
}

// With a `selection` the dialog comes even without a printer, since only it offers that choice.
bool printWithDialog(const Printable &whole, const QString &title, const QPageLayout &layout, QWidget *parent,
    const Printable &selection = {})
{
    if (!selection && QPrinterInfo::availablePrinterNames().isEmpty()) {
        const QString path = choosePdf(title);
        return !path.isEmpty() && printToPdf(whole, { title, path, layout });
    }
    static QString chosenPrinter; // until the program ends; Qt takes the default one when it has gone
    QPrinter printer(QPrinterInfo::printerInfo(chosenPrinter), QPrinter::HighResolution);
    printer.setDocName(title);
    printer.setPageLayout(layout);
    printer.setPrintRange(selection ? QPrinter::Selection : QPrinter::AllPages);
    QPrintDialog dialog(&printer, parent);
    dialog.setOption(QPrintDialog::PrintSelection, bool(selection));
    dialog.setWindowTitle("Imprimer");
    dialog.setMinimumWidth(560); // or its options would be cut off when they unfold
    // Qt's field for a list of pages refuses every list. The one for a range works.
    for (const char *name : { "pagesRadioButton", "pagesLineEdit" })
        if (auto *broken = dialog.findChild<QWidget *>(name))
            broken->hide();
    if (selection)
        unfoldOptions(dialog); // they tell that only the selection will be printed
    if (auto *range = dialog.findChild<QGroupBox *>("gbPrintRange"))
        range->setTitle("Pages à imprimer"); // Qt's translation says "Imprimer la sélection"
    if (run(dialog) != QDialog::Accepted)
        return false;
    const Printable &content = selection && printer.printRange() == QPrinter::Selection ? selection : whole;
    // "Print into a file" is one of the dialog's printers. Left to Qt, a full disk would cut the file short.
    if (printer.outputFormat() == QPrinter::PdfFormat)
        return printToPdf(content,
            { title, printer.outputFileName(), printer.pageLayout(), printer.pageRanges(),
                printer.pageOrder() == QPrinter::LastPageFirst });
    chosenPrinter = printer.printerName();
    restoreMargins(printer, layout);
    return printOnPaper(content, printer);
}

} // namespace

std::unique_ptr<QTextDocument> printedDocument(const Impression &passages)
{
    auto document = std::make_unique<QTextDocument>();
    document->setUndoRedoEnabled(false);
    document->setDefaultFont(printFont());
    QTextCursor cursor(document.get());
    cursor.beginEditBlock();
    for (const PrintedPassage &passage : passages) {
        if (passage.newPage && cursor.position() > 0)
            startPage(cursor);
        QTextCharFormat format;
        format.setFontWeight(passage.bold ? QFont::Bold : QFont::Normal);
        format.setFontUnderline(passage.underlined);
        format.setFontItalic(passage.italic);
        const QStringList lines = passage.text.split('\n');
        for (qsizetype i = 0; i < lines.size(); ++i) {
            if (i > 0)
                cursor.insertBlock(QTextBlockFormat());
            cursor.insertText(spaced(lines[i], cursor.positionInBlock()), format);
        }
    }
    cursor.endEditBlock();
    return document;
}

bool printText(const QString &text, const QString &title, QWidget *parent)
{
    return printPassages(Impression{ { text } }, title, parent);
}

bool printPassages(const Impression &passages, const QString &title, QWidget *parent)
{
    return printPassages([&] { return passages; }, title, parent);
}

bool printPassages(const std::function<Impression()> &passages, const QString &title, QWidget *parent)
{
    const auto document = whileWaiting(printingText, [&] {
        auto document = printedDocument(passages());
        document->moveToThread(qApp->thread());
        return document;
    });
    return printWithDialog(pagesOf(*document), title, paperOf(QPageLayout::Portrait), parent);
}

bool printRichText(const QTextCursor &selection, const QString &title, QWidget *parent)
{
    const QTextDocument &document = *selection.document();
    const QPageLayout layout(
        QPageSize(QPageSize::A4), QPageLayout::Portrait, QMarginsF(1, 1, 1, 1), QPageLayout::Inch);
    const auto whole = copyOf(richTextOf(document), document);
    if (!selection.hasSelection())
        return printWithDialog(pagesOf(*whole), title, layout, parent);
    const auto part = copyOf(richTextOf(selection), document);
    return printWithDialog(pagesOf(*whole), title, layout, parent, pagesOf(*part));
}

QPageLayout paperOf(QPageLayout::Orientation orientation)
{
    return QPageLayout(
        QPageSize(QPageSize::A4), orientation, QMarginsF(20, 20, 20, 20), QPageLayout::Millimeter);
}

void previewPages(
    const Printable &content, const QString &title, QPageLayout::Orientation orientation, QWidget *parent)
{
    QPrinter printer(QPrinter::HighResolution);
    printer.setPageLayout(paperOf(orientation));
    QPrintPreviewDialog dialog(&printer, parent);
    dialog.setWindowTitle(title.isEmpty() ? "Aperçu avant impression" : title);
    dialog.setWindowFlag(Qt::WindowMaximizeButtonHint);
    if (const auto *tools = dialog.findChild<QToolBar *>())
        dialog.setMinimumSize(tools->sizeHint().width(), 300); // the print button is the last one
    dialog.resize(QSize(850, 1000).boundedTo(dialog.screen()->availableSize() * 0.9));
    Outcome shown = Outcome::done();
    QObject::connect(&dialog, &QPrintPreviewDialog::paintRequested, &dialog, [&](QPrinter *pages) {
        const BusyScope busy;
        shown = printPages(content, *pages);
    });
    // Qt's own print button writes its PDF straight onto the target and keeps a failure to itself.
    for (QAction *action : dialog.findChildren<QAction *>()) {
        if (action->text() != QPrintPreviewDialog::tr("Print"))
            continue;
        QObject::disconnect(action, &QAction::triggered, nullptr, nullptr);
        QObject::connect(action, &QAction::triggered, &dialog, [&] {
            if (printWithDialog(content, title, printer.pageLayout(), &dialog))
                dialog.accept();
        });
    }
    run(dialog);
    if (!shown)
        ErrorReport("Erreur d'initialisation pour l'aperçu avant impression", shown.reason());
}

Outcome printPages(const Printable &content, QPagedPaintDevice &device, bool lastFirst)
{
    const double footer = 2 * QFontMetricsF(printFont(), &device).height();
    const QRectF paper(0, 0, device.width(), device.height());
    if (paper.height() < 2 * footer)
        return Outcome::failed("Le papier est trop petit");
    const Pages pages = content(device, QSizeF(paper.width(), paper.height() - footer));

    const QPageRanges wanted = device.pageRanges();
    QList<int> numbers;
    for (int number = 1; number <= pages.count; ++number)
        if (wanted.isEmpty() || wanted.contains(number))
            numbers += number;
    if (numbers.isEmpty())
        return Outcome::failed("Aucune des pages demandées n'existe");
    if (lastFirst)
        std::ranges::reverse(numbers);

    QPainter painter;
    if (!painter.begin(&device))
        return Outcome::failed("L'imprimante n'est pas accessible");
    painter.setFont(printFont());
    for (const int number : numbers) {
        if (number != numbers.first() && !device.newPage())
            return Outcome::failed("L'imprimante n'accepte pas la page suivante");
        const QString position = QString("%1 / %2").arg(number).arg(pages.count);
        showProgress(u"Impression en cours, page ", position);
        painter.save();
        pages.paint(number, painter);
        painter.restore();
        painter.drawText(paper, Qt::AlignBottom | Qt::AlignLeft, pages.note);
        if (pages.count > 1)
            painter.drawText(paper, Qt::AlignBottom | Qt::AlignRight, position);
    }
    return painter.end() ? Outcome::done() : Outcome::failed(NotTaken);
}
