#include "common/gui/devices/prtpreview.h"

#include "common/core/table.h"
#include "tests/support/testhost.h"
#include "tests/support/testprinter.h"

#include <QImage>

using Describe = std::function<void(PrtPreview &)>;
Q_DECLARE_METATYPE(Describe)

class TestPrtPreview : public QObject
{
    Q_OBJECT

private slots:
    void texts();
    void items();
    void linesAndPictures();
    void positions();
    void grids_data();
    void grids();

private:
    TestHost m_host;
};

namespace
{

const double dotsPerCm = 600 / 2.54;

void print(TestPrinter &printer, const Describe &describe)
{
    printNextPreview(printer);
    PrtPreview preview;
    describe(preview);
}

} // namespace

void TestPrtPreview::texts()
{
    TestPrinter printer;
    print(printer, [](PrtPreview &preview) {
        preview.PutStringWithCrlfNext("avant", { .style = 4 });
        preview.PutStringWithCrlfPrev("milieu", { .style = 7 }); // no sum of styles
        preview.PutNewPage();
        preview.DisplayTextBox("un\n\n\"deux\"", "Titre");
    });
    QCOMPARE(printer.lines(0), QStringList({ "avant", "milieu", "Titre1 / 2" }));
    QCOMPARE(printer.lines(1), QStringList({ "Titre", "un", "\"deux\"", "Titre2 / 2" }));
    const TestPrinter::Page first = printer.pages()[0], second = printer.pages()[1];
    QVERIFY(first[0].bold && !first[0].underline && !first[1].bold);
    // Two empty lines between them, and one between the lines of the text.
    const auto gap = [](const TestPrinter::Text &one, const TestPrinter::Text &next) {
        return qRound((next.place.top() - one.place.top()) / one.place.height());
    };
    QCOMPARE(gap(first[0], first[1]), 3);
    QCOMPARE(gap(second[1], second[2]), 2);
    QVERIFY(second[0].bold && second[0].place.height() > 1.3 * second[1].place.height());

    // Nothing of a long text is lost.
    TestPrinter narrow;
    const QString text = QString("encore un mot ").repeated(2000);
    print(narrow, [&](PrtPreview &preview) { preview.DisplayTextBoxPortrait(text); });
    TestPrinter wide;
    print(wide, [&](PrtPreview &preview) { preview.DisplayTextBoxLandscape(text); });
    for (const TestPrinter *printed : { &narrow, &wide }) {
        QString words;
        for (int page = 0; page < printed->pages().size(); ++page)
            words += printed->lines(page).join(' ');
        QCOMPARE(words.count("encore"), 2000);
    }
    QVERIFY(wide.width() > wide.height() && narrow.width() < narrow.height());
}

void TestPrtPreview::items()
{
    TestPrinter printer;
    print(printer, [](PrtPreview &preview) {
        preview.PutItemsString({ { "Auteur", "Hugo" }, { "Titre", "Quatrevingt-treize" } });
        QCOMPARE(preview.GetCurrentCoX(), 0);
        preview.PutItemsStringCmXY({ "Année", "1874" }, 3, 5);
        preview.PutItemsString({ { "Titre", QString(300, 'm') }, { "Année", "1874" } });
        preview.Display();
    });
    const TestPrinter::Page page = printer.pages()[0];
    const QStringList pieces{ "    Auteur ", "Hugo", "        Titre ", " Quatrevingt-treize", "Année",
        "1874" };
    for (int i = 0; i < pieces.size(); ++i) {
        QCOMPARE(page[i].text, pieces[i]);
        QCOMPARE(page[i].bold, i % 2 == 0);
        if (i != 0 && i != 4) // side by side
            QVERIFY(qAbs(page[i].place.left() - page[i - 1].place.right()) < 5);
    }
    QCOMPARE(qRound(page[4].place.left() / dotsPerCm), 3);
    QCOMPARE(qRound(page[4].place.top() / dotsPerCm), 5);
    for (const TestPrinter::Text &piece : page)
        QVERIFY(piece.place.right() <= printer.width());
    QCOMPARE(page.last().text, " 1874");
}

void TestPrtPreview::linesAndPictures()
{
    const QString picture = m_host.folder.filePath("a.png");
    QImage image(192, 96, QImage::Format_RGB32); // 2 inches by 1
    image.fill(Qt::red);
    QVERIFY(image.save(picture));

    TestPrinter printer;
    print(printer, [&](PrtPreview &preview) {
        preview.PutLine(2, 5);
        preview.PutLine(1, 1, 4, 3);
        preview.PutImage(m_host.folder.filePath("absent.png"), 1, 1);
        preview.DisplayImage(picture, { .note = "Une image" }, 3, 4);
    });
    QList<QRect> places; // in millimetres
    for (const QRectF &place : printer.drawings())
        places += QRectF(place.topLeft() * 10 / dotsPerCm, place.size() * 10 / dotsPerCm).toRect();
    // The page is 17 cm wide between its margins.
    QCOMPARE(places, QList<QRect>({ { 20, 50, 130, 0 }, { 10, 10, 30, 20 }, { 30, 40, 51, 25 } }));
    QCOMPARE(printer.lines(0), QStringList("Une image"));
}

void TestPrtPreview::positions()
{
    TestPrinter printer;
    print(printer, [](PrtPreview &preview) {
        preview.SetCurrentCmXY(2, 3);
        QCOMPARE(preview.GetCurrentCoX(), 1134);
        QCOMPARE(preview.GetCurrentCmX(), 2.0);
        QCOMPARE(preview.GetCurrentCmY(), 3.0);
        preview.SetFontSize(20);
        preview.SetFontName("Monospace");
        preview.SetFontSize(0);
        preview.SetFontName("   ");
        preview.PutString("ici");
        QVERIFY(preview.GetCurrentCoY() > 1701 + 20 * 20); // below the line
        preview.SetCurrentCoXY({}, 567);
        QCOMPARE(preview.GetCurrentCoY(), 567);
        preview.PutTextBox("là");
        preview.Display();
        QCOMPARE(preview.GetCurrentCoY(), 0); // of a new document
    });
    const TestPrinter::Text text = printer.pages()[0][0];
    QCOMPARE(qRound(text.place.left() / dotsPerCm), 2);
    QCOMPARE(qRound(text.place.top() / dotsPerCm), 3);
    QVERIFY(text.place.height() > 600 * 20 / 72);
    QCOMPARE(qRound(printer.pages()[0][1].place.top() / dotsPerCm), 1);
}

void TestPrtPreview::grids_data()
{
    static const Table table{ { "Clé", "Titre" }, QList<QStringList>(100, { "a", "b" }) };
    QTest::addColumn<Describe>("describe");
    QTest::addColumn<QString>("title");
    QTest::addColumn<bool>("isOnItsSide");
    const auto row = [](const char *name, const Describe &describe, const QString &title, bool isOnItsSide) {
        QTest::newRow(name) << describe << title << isOnItsSide;
    };
    const QString byDefault = "Tableau des données";
    row(
        "grid", [](PrtPreview &preview) { preview.DisplayGrid(table); }, byDefault, false);
    row(
        "upright", [](PrtPreview &preview) { preview.DisplayGridPortrait(table, "A"); }, "A", false);
    row(
        "on its side", [](PrtPreview &preview) { preview.DisplayGridLandscape(table, "A"); }, "A", true);
    row(
        "records", [](PrtPreview &preview) { preview.DisplayDBGrid(table); }, byDefault, false);
    row(
        "records, upright", [](PrtPreview &preview) { preview.DisplayDBGridPortrait(table, "A"); }, "A",
        false);
    row(
        "records, on their side", [](PrtPreview &preview) { preview.DisplayDBGridLandscape(table, "A"); },
        "A", true);
}

void TestPrtPreview::grids()
{
    QFETCH(Describe, describe);
    QFETCH(QString, title);
    QFETCH(bool, isOnItsSide);
    TestPrinter printer;
    print(printer, describe);
    QCOMPARE(printer.width() > printer.height(), isOnItsSide);
    QCOMPARE(printer.lines(0).mid(0, 3), QStringList({ title, "CléTitre", "ab" }));
    qsizetype rows = 0;
    for (int page = 0; page < printer.pages().size(); ++page)
        rows += printer.lines(page).count("ab");
    QCOMPARE(rows, 100);
}

QTEST_MAIN(TestPrtPreview)
#include "tst_prtpreview.moc"
