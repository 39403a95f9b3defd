#include "common/gui/devices/pagewriter.h"
#include "common/gui/devices/printing.h"

#include "common/core/files.h"
#include "common/core/markup/rtfdocument.h"
#include "common/core/table.h"
#include "common/documents/memo/memoprint.h"
#include "tests/support/testhost.h"
#include "tests/support/testprinter.h"

#include <QAction>
#include <QApplication>
#include <QFileInfo>
#include <QPrintDialog>
#include <QPrintPreviewDialog>
#include <QPrinterInfo>
#include <QRadioButton>
#include <QRegularExpression>
#include <QTest>
#include <QTextCursor>
#include <QTimer>

class TestPrinting : public QObject
{
    Q_OBJECT

private slots:
    void longText();
    void manyPages();
    void longParagraph();
    void tabulations();
    void styles();
    void indents();
    void pictures_data();
    void pictures();
    void wideLayouts_data();
    void wideLayouts();
    void table();
    void pagesAndCopies();
    void withoutPrinter();
    void onlyAPdfIsReplaced();
    void preview();

private:
    TestHost m_host;
};

namespace
{

QString numbered(int count, const QString &rest)
{
    QStringList lines;
    for (int number = 1; number <= count; ++number)
        lines += QString("%1 ").arg(number, 3, 10, QChar('0')) + rest;
    return lines.join('\n');
}

void checkWhole(const TestPrinter &printer)
{
    const QRectF paper(0, 0, printer.width(), printer.height());
    for (const TestPrinter::Page &page : printer.pages())
        for (const TestPrinter::Text &piece : page)
            QVERIFY2(paper.contains(piece.place), qPrintable(piece.text));
}

qsizetype pdfPages(const QString &path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll().count("/Type /Page\n") : -1;
}

} // namespace

void TestPrinting::longText()
{
    // Full lines of 75 characters, and one word that is too long for any line.
    const QString word(200, 'm');
    const QString text = numbered(200, QString(71, 'w')) + '\n' + word;
    TestPrinter printer;
    QVERIFY(printPages(pagesOf(*printedDocument({ { text } })), printer));

    QCOMPARE(printer.jobs(), 1);
    QCOMPARE(printer.pages().size(), 4);
    checkWhole(printer);
    QString printed;
    for (int page = 0; page < printer.pages().size(); ++page) {
        QStringList lines = printer.lines(page);
        QCOMPARE(lines.takeLast(), QString("%1 / 4").arg(page + 1));
        printed += lines.join("");
    }
    QCOMPARE(printed, QString(text).remove('\n'));
}

// More pages than Qt can count the height of.
void TestPrinting::manyPages()
{
    constexpr int count = 7000;
    Impression passages;
    for (int page = 1; page <= count; ++page)
        passages.push_back({ QString("Terme %1").arg(page), false, false, false, true });
    TestPrinter printer;
    QVERIFY(printPages(pagesOf(*printedDocument(passages)), printer));
    QCOMPARE(printer.pages().size(), count);
    for (int page = 1; page <= count; ++page)
        QCOMPARE(printer.lines(page - 1),
            QStringList({ QString("Terme %1").arg(page), QString("%1 / %2").arg(page).arg(count) }));
}

// It goes on from page to page without a gap, however long it is.
void TestPrinting::longParagraph()
{
    const QString text = numbered(40'000, "mot").replace('\n', ' ');
    TestPrinter printer;
    QVERIFY(printPages(pagesOf(*printedDocument({ { text } })), printer));
    const qsizetype pages = printer.pages().size();
    const qsizetype full = printer.lines(0).size();
    QString printed;
    for (int page = 0; page < pages; ++page) {
        QStringList lines = printer.lines(page);
        QVERIFY(page == pages - 1 || lines.size() == full);
        QCOMPARE(lines.takeLast(), QString("%1 / %2").arg(page + 1).arg(pages));
        printed += lines.join("");
    }
    QCOMPARE(printed.remove(' '), QString(text).remove(' '));
}

// Lines are cut to fit the paper, which cuts none of them again.
void TestPrinting::tabulations()
{
    for (int length = 1; length <= 12; ++length) {
        const QString text = '\t' + QString(QString(length, 'm') + ' ').repeated(300 / length) + "\tfin";
        const Impression sheet = printedSheetView({ .nom = "Feuille", .texte = text });
        TestPrinter printer;
        QVERIFY(printPages(pagesOf(*printedDocument(sheet)), printer));
        QStringList lines = printer.lines(0);
        QCOMPARE(lines.takeFirst(), "Contenu de la Feuille :");
        QCOMPARE(lines.size(), sheet.back().text.trimmed().count('\n') + 1);
        checkWhole(printer);
    }
}

void TestPrinting::styles()
{
    const Impression passages{
        { "TITRE", true, true, false, true }, // no empty page before the first
        { " : a\u00a0b\n123\tfin\n" },
        { "suite", false, false, false, true },
    };
    TestPrinter printer;
    QVERIFY(printPages(pagesOf(*printedDocument(passages)), printer));

    QCOMPARE(printer.pages().size(), 2);
    QCOMPARE(printer.lines(0), QStringList({ "TITRE : a\u00a0b", "123     fin", "1 / 2" }));
    QCOMPARE(printer.lines(1), QStringList({ "suite", "2 / 2" }));
    const TestPrinter::Text title = printer.pages()[0][0], rest = printer.pages()[0][1];
    QVERIFY(title.bold && title.underline);
    QVERIFY(!rest.bold && !rest.underline);
}

void TestPrinting::indents()
{
    QTextDocument document;
    QVERIFY(loadRtf(R"({\rtf1\li1440\fi720 a\par\pard\qr\ri1440 b})", document));
    TestPrinter printer;
    QVERIFY(printPages(pagesOf(document), printer));
    const double inch = printer.resolution();
    QCOMPARE(qRound(10 * printer.pages()[0][0].place.left() / inch), 15);
    QCOMPARE(qRound(10 * (printer.width() - printer.pages()[0][1].place.right()) / inch), 10);
}

void TestPrinting::pictures_data()
{
    QTest::addColumn<QSize>("size"); // in pixels, 96 an inch
    QTest::addColumn<int>("indent"); // in twips
    QTest::addColumn<int>("width"); // on paper
    QTest::newRow("as it is") << QSize(96, 48) << 0 << 96;
    QTest::newRow("wider than the page") << QSize(1920, 192) << 0 << 641;
    QTest::newRow("wider than its margins") << QSize(1920, 192) << 1440 << 545;
    QTest::newRow("higher than the page") << QSize(40, 4000) << 0 << 9;
}

void TestPrinting::pictures()
{
    QFETCH(QSize, size);
    QFETCH(int, indent);
    QFETCH(int, width);
    QTextDocument document;
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    QVERIFY(loadRtf(QString("{\\rtf1\\li%1 a}").arg(indent).toLatin1(), document));
    document.addResource(QTextDocument::ImageResource, QUrl("rtf:1"), image);
    QTextImageFormat format;
    format.setName("rtf:1");
    format.setWidth(size.width());
    format.setHeight(size.height());
    QTextCursor(&document).insertImage(format);
    TestPrinter printer;
    QVERIFY(printPages(pagesOf(document), printer));
    QCOMPARE(printer.drawings().size(), 1);
    const QRectF printed = printer.drawings()[0];
    QCOMPARE(qRound(printed.width() * 96 / printer.resolution()), width);
    QVERIFY(QRectF(0, 0, printer.width(), printer.height()).contains(printed));
}

// Layouts that would move a text off the page.
void TestPrinting::wideLayouts_data()
{
    QTest::addColumn<QByteArray>("layout");
    QTest::newRow("left") << QByteArray("\\li20000 ");
    QTest::newRow("right") << QByteArray("\\ri20000 ");
    QTest::newRow("both") << QByteArray("\\li6000\\ri6000 ");
    QTest::newRow("first line") << QByteArray("\\fi20000 ");
    QTest::newRow("beyond the left edge") << QByteArray("\\li-3000\\fi-3000 ");
    QTest::newRow("justified, with tabulations") << QByteArray("\\qj ");
}

void TestPrinting::wideLayouts()
{
    QFETCH(QByteArray, layout);
    const QByteArray text = QByteArray("trois mots et\\tab une tabulation ").repeated(20);
    QTextDocument document;
    QVERIFY(loadRtf("{\\rtf1" + layout + text + "}", document));
    TestPrinter printer;
    QVERIFY(printPages(pagesOf(document), printer));
    QCOMPARE(printer.lines(0).join("").count("tabulation"), 20);
    checkWhole(printer);
}

void TestPrinting::table()
{
    const auto print = [](const Table &table, TestPrinter &printer) {
        return printPages(
            pagesOf([&](PageWriter &pages) { pages.writeTable(table, QFont("Sans Serif", 9)); }), printer);
    };
    Table table{ { "Clé", "Titre" }, {} };
    for (int i = 1; i <= 100; ++i)
        table.rows += { QString("[Hugo %1]").arg(i), "Les <b>Misérables</b>  & \"suite\"\nligne 2" };
    table.rows[50][1] = numbered(100, "longue"); // more than a page
    TestPrinter printer;
    printer.setPageOrientation(QPageLayout::Landscape);
    QVERIFY(print(table, printer));

    checkWhole(printer);
    QStringList printed;
    for (int page = 0; page < printer.pages().size(); ++page) {
        QStringList lines = printer.lines(page);
        QCOMPARE(lines.takeFirst(), "CléTitre");
        lines.removeLast(); // the number of the page
        printed += lines;
    }
    QStringList expected;
    for (const QStringList &cells : table.rows)
        expected += cells.join("").split('\n');
    QCOMPARE(printed, expected);

    // More columns than fit on the page.
    TestPrinter narrow;
    const QStringList cells(16, "anticonstitutionnellement");
    QVERIFY(print({ {}, { cells } }, narrow));
    checkWhole(narrow);
}

void TestPrinting::pagesAndCopies()
{
    TestPrinter printer;
    printer.setCopyCount(3); // the printer's business
    printer.setPageRanges(QPageRanges::fromString("2,4"));
    QVERIFY(printPages(pagesOf(*printedDocument({ { numbered(200, "ligne") } })), printer));
    QCOMPARE(printer.jobs(), 1);
    QCOMPARE(printer.pages().size(), 2);
    QCOMPARE(printer.lines(0).last(), "2 / 4");
    QCOMPARE(printer.lines(1).last(), "4 / 4");

    TestPrinter untouched;
    untouched.setPageRanges(QPageRanges::fromString("7"));
    QVERIFY(!printPages(pagesOf(*printedDocument({ { "court" } })), untouched));
    QCOMPARE(untouched.jobs(), 0);
    untouched.setPageRanges({});
    const QPageSize label(QSizeF(50, 45), QPageSize::Millimeter); // hardly more than the margins
    untouched.setPageLayout(
        QPageLayout(label, QPageLayout::Portrait, QMarginsF(20, 20, 20, 20), QPageLayout::Millimeter));
    QVERIFY(!printPages(pagesOf(*printedDocument({ { "court" } })), untouched));
    QCOMPARE(untouched.jobs(), 0);
}

void TestPrinting::withoutPrinter()
{
    if (!QPrinterInfo::availablePrinterNames().isEmpty())
        QSKIP("this machine has a printer");
    QTest::failOnWarning(QRegularExpression("different thread"));
    QTemporaryDir folder;
    const QString path = folder.filePath("Notes.pdf");
    m_host.files = { "", path };
    QVERIFY(!printText(numbered(200, "ligne"), "1/2", nullptr));
    QCOMPARE(m_host.fileQuestions.first().proposed, "1_2.pdf");
    QVERIFY(!QFileInfo::exists(path));
    QVERIFY(printText(numbered(200, "ligne"), "Notes", nullptr));
    QCOMPARE(pdfPages(path), 4);
    QVERIFY(m_host.errors.isEmpty());

    m_host.files = { folder.filePath("absent/a.pdf") };
    QVERIFY(!printText("a", "Notes", nullptr));
    QCOMPARE(m_host.errors,
        QStringList("Erreur d'écriture sur le fichier : " + folder.filePath("absent/a.pdf")
            + "\n\nFichier ou dossier introuvable"));
    m_host.errors.clear();
}

void TestPrinting::onlyAPdfIsReplaced()
{
    QTemporaryDir folder;
    QTextDocument document("texte");
    QTextCursor all(&document);
    all.select(QTextCursor::Document); // with a selection the dialog comes even without a printer
    for (const QString name : { "NOTES.MMO", "Notes.PDF" }) {
        const QString path = folder.filePath(name);
        QVERIFY(writeFile(path, "before"));
        bool isSelectionShown = false; // else the user would miss that the rest is not printed
        QTimer answer;
        connect(&answer, &QTimer::timeout, this, [&] {
            if (auto *dialog = qobject_cast<QPrintDialog *>(QApplication::activeModalWidget())) {
                const auto *selection = dialog->findChild<QRadioButton *>("printSelection");
                isSelectionShown = selection->isVisible() && selection->isChecked();
                dialog->printer()->setOutputFileName(path);
                dialog->done(QDialog::Accepted);
            }
        });
        answer.start(0);
        const bool isPdf = name.endsWith("PDF");
        QCOMPARE(printRichText(all, "Notes", nullptr), isPdf);
        QVERIFY(isSelectionShown);
        QCOMPARE(*readFile(path) == "before", !isPdf);
    }
    QCOMPARE(m_host.messages.size(), 1);
}

void TestPrinting::preview()
{
    if (!QPrinterInfo::availablePrinterNames().isEmpty())
        QSKIP("this machine has a printer");
    // Its print button goes the same way as any other.
    QTemporaryDir folder;
    m_host.files = { folder.filePath("Notes.pdf") };
    QTimer::singleShot(0, this, [] {
        QWidget *window = QApplication::activeModalWidget();
        QVERIFY(window);
        QCOMPARE(window->windowTitle(), "Notes");
        for (QAction *action : window->findChildren<QAction *>())
            if (action->text() == QPrintPreviewDialog::tr("Print"))
                return action->trigger(); // closes the window
        window->close();
    });
    const auto document = printedDocument({ { numbered(200, "ligne") } });
    previewPages(pagesOf(*document), "Notes", QPageLayout::Portrait, nullptr);
    QCOMPARE(pdfPages(folder.filePath("Notes.pdf")), 4);
    QVERIFY(m_host.errors.isEmpty());
}

QTEST_MAIN(TestPrinting)
#include "tst_printing.moc"
