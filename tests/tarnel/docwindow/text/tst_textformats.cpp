#include "tests/tarnel/docwindow/text/unitwriter.h"

#include <QAbstractTextDocumentLayout>
#include <QClipboard>
#include <QElapsedTimer>
#include <QLineEdit>
#include <QListWidget>
#include <QRandomGenerator>
#include <QTextBlock>

namespace
{

QStringList listedStops(UnitWriter &writer)
{
    QStringList texts;
    for (const QListWidgetItem *item : writer.find<QListWidget>("lstTabs")->findItems({}, Qt::MatchContains))
        texts += item->text();
    return texts;
}

void addStop(UnitWriter &writer, const QString &position)
{
    writer.fill("txtTabStop", position);
    writer.click("cmdSet");
}

void copyPicture(QRgb colour)
{
    QImage image(12, 7, QImage::Format_RGB32);
    image.fill(colour);
    QApplication::clipboard()->setImage(image);
}

// One thing that a user may do, somewhere in the unit.
void editAtRandom(UnitWriter &writer, QRandomGenerator &random)
{
    const auto oneOf
        = [&](const QStringList &choices) { return choices[random.bounded(int(choices.size()))]; };
    const auto press
        = [&](int key, const QString &text = {}, Qt::KeyboardModifier modifier = Qt::NoModifier) {
              QKeyEvent event(QEvent::KeyPress, key, modifier, text);
              QApplication::sendEvent(&writer.editor(), &event);
          };
    const auto inches = [&] { return QString::number(random.bounded(300) / 100.0); };
    const int length = writer.document().text().characterCount();
    if (random.bounded(2) == 0) {
        const int from = random.bounded(length);
        writer.select(from, std::min(from + random.bounded(2) * random.bounded(12), length - 1));
    }
    const std::function<void()> edits[] = {
        [&] {
            press(0,
                oneOf(
                    { "a", "mot ", " ", "é", "{", "}", "\\", "\\par", "'", "\u00A0", "œ€", "λ", "1", ";" }));
        },
        [&] { press(0, "texte"); },
        [&] { press(Qt::Key_Tab, "\t"); },
        [&] { press(Qt::Key_Return, "\r", random.bounded(4) ? Qt::NoModifier : Qt::ShiftModifier); },
        [&] { press(random.bounded(2) ? Qt::Key_Backspace : Qt::Key_Delete); },
        [&] {
            writer.click(oneOf({ "gras", "italique", "souligner", "barrer" }));
        },
        [&] {
            writer.click(oneOf({ "gauche", "centrer", "droite" }));
        },
        [&] { random.bounded(3) ? writer.editor().undo() : writer.editor().redo(); },
        [&] { random.bounded(3) ? writer.editor().copy() : writer.editor().cut(); },
        [&] { writer.editor().paste(); },
        [&] { random.bounded(2) ? copyPicture(random.generate()) : writer.editor().copy(); },
        [&] {
            const QString command
                = oneOf({ "police", "tabulation", "MenuUniteTextuelleMarges", "MenuUniteTextuelleCouleur" });
            writer.use(command, [&](QDialog &) { // each dialog has only some of these controls
                writer.fill("FontName", oneOf({ "Arial", "Symbol", "Times New Roman" }));
                writer.fill("FontSize", oneOf({ "8", "10,5", "24" }));
                writer.fill(oneOf({ "txtLeft", "txtRight" }), inches());
                addStop(writer, inches());
                writer.click("picColorArr_" + QString::number(random.bounded(16)));
                writer.click("cmdOK");
            });
        },
    };
    edits[random.bounded(int(std::size(edits)))]();
}

// Where the editor has put its lines, which owes nothing to the code that stores them.
QList<QRectF> lines(const QTextDocument &document)
{
    QList<QRectF> places;
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next()) {
        const QPointF corner = document.documentLayout()->blockBoundingRect(block).topLeft();
        for (int line = 0; line < block.layout()->lineCount(); ++line)
            places += block.layout()->lineAt(line).naturalTextRect().translated(corner);
    }
    return places;
}

// Letters that were formatted one by one are spaced a little differently.
bool isAlike(const QRectF &one, const QRectF &other)
{
    return one.top() == other.top() && one.bottom() == other.bottom() && qAbs(one.left() - other.left()) < 3
        && qAbs(one.right() - other.right()) < 3;
}

} // namespace

class TestTextFormats : public QObject
{
    Q_OBJECT

private slots:
    void buttonsFollowAndChangeTheSelection()
    {
        UnitWriter writer(R"({\b\i un} {\i deux}\par\qc trois)");
        QCOMPARE(writer.pressed(), "gras italique gauche");
        writer.select(9, 9);
        QCOMPARE(writer.pressed(), "centrer");
        writer.click("centrer");
        writer.click("souligner"); // only for what is typed next
        QCOMPARE(writer.pressed(), "souligner centrer");
        QVERIFY(!writer.isModified());
        QTest::keyClicks(&writer.editor(), "x");
        QVERIFY(writer.unit()[1].runs[1].look.underline);

        writer.select(0, 10);
        QCOMPARE(writer.pressed(), "gauche");
        writer.click("gras");
        QCOMPARE(writer.pressed(), "gras gauche");
        writer.click("gras");
        QVERIFY(!writer.unit()[0].runs[0].look.bold && writer.unit()[0].runs[0].look.italic);

        writer.select(0, 8); // up to the start of the second paragraph
        writer.click("droite");
        QCOMPARE(writer.pressed(), "droite");
        QCOMPARE(writer.unit()[1].layout.alignment, Qt::AlignHCenter);

        writer.window().showDomain(tarnel::Domain::Glossaire);
        QVERIFY(!writer.click("gras") && !writer.click("police"));
    }

    void undoLeavesTheCaretWhereTheFormatWas()
    {
        for (const char *button : { "gras", "centrer" }) {
            UnitWriter writer(R"(un {\i deux} trois\par quatre)");
            const auto writeAfterUndo = [&](int from, int to) {
                writer.select(from, to);
                writer.click(button);
                writer.editor().undo();
                QTest::keyClicks(&writer.editor(), "x");
                return writer.unitText();
            };
            QCOMPARE(writeAfterUndo(3, 7), "un deuxx trois\nquatre");
            QCOMPARE(writeAfterUndo(14, 1), "un deuxx troisx\nquatre"); // backwards
            QCOMPARE(writeAfterUndo(0, 16), "un deuxx troisxx\nquatre"); // with the paragraph's end
        }
    }

    void everyFormatButtonGivesTheTextTheFocus()
    {
        UnitWriter writer;
        for (const char *button : { "gras", "gauche", "centrer", "droite", "police", "tabulation" }) {
            writer.window().treeView().setFocus();
            if (QString(button) == "police" || QString(button) == "tabulation")
                writer.inDialog([](QDialog &dialog) { dialog.reject(); });
            QVERIFY(writer.click(button));
            QCOMPARE(writer.window().focusWidget(), &writer.editor());
        }
    }

    void formatsAndAPictureOutliveARestart()
    {
        UnitWriter writer;
        const RtfParagraph fresh = writer.unit().front();
        QCOMPARE(fresh.mark, (RtfLook{ "MS Sans Serif", 16 }));
        QCOMPARE(fresh.layout.tabs.size(), 14);
        QCOMPARE(fresh.layout.tabs.last().position, 10080);

        writer.click("barrer");
        writer.use("MenuUniteTextuelleCouleur", [&](QDialog &) { writer.click("picColorArr_12"); });
        writer.use("MenuUniteTextuelleFormatParagraphe", [&](QDialog &) {
            writer.click("opnAlign_2");
            writer.click("cmdOK");
        });
        QTest::keyClicks(&writer.editor(), "a");
        copyPicture(qRgb(1, 2, 3));
        writer.editor().paste();

        QVERIFY(writer.restart(writer.description));
        const RtfParagraph line = writer.unit().front();
        QCOMPARE(
            line.runs[0].look, (RtfLook{ "MS Sans Serif", 16, qRgb(255, 0, 0), false, false, false, true }));
        QCOMPARE(QImage::fromData(line.runs.at(1).picture.data).pixel(0, 0), qRgb(1, 2, 3));
        QCOMPARE(line.layout.tabs, fresh.layout.tabs);
        QCOMPARE(writer.pressed(), "barrer droite");
    }

    void fontDialogAppliesOnlyWhatChanged()
    {
        UnitWriter writer(R"({\b\fs20 un}{\f1\i\fs30 deux})");
        writer.editor().selectAll();
        writer.use("police", [&](QDialog &) { writer.click("cmdOK"); });
        QVERIFY(!writer.isModified());
        writer.use("MenuUniteTextuelleFormatCaracteres", [&](QDialog &) {
            writer.fill("FontSize", "14");
            writer.click("CheckSouligne");
            writer.click("cmdOK");
        });
        QCOMPARE(writer.unit()[0].runs[0].look, (RtfLook{ "Arial", 28, {}, true, false, true }));
        QCOMPARE(writer.unit()[0].runs[1].look, (RtfLook{ "Courier", 28, {}, false, true, true }));
    }

    void aMixedSelectionTakesOnlyWhatTheUserChose()
    {
        UnitWriter writer(R"({\b\fs16 un}{\f1\fs30\cf1 deux}\par\li1000\ri500\tx720 trois)");
        const RichText before = writer.unit();
        writer.editor().selectAll();
        writer.use("police", [&](QDialog &) {
            QCOMPARE(
                writer.find<QLineEdit>("FontName")->text() + writer.find<QLineEdit>("FontSize")->text(), "");
            writer.fill("FontSize", "9");
            writer.fill("FontSize", "");
            writer.click("cmdOK");
        });
        writer.use("MenuUniteTextuelleMarges", [&](QDialog &) {
            QCOMPARE(writer.find<QLineEdit>("txtLeft")->text(), "");
            writer.click("cmdOK");
        });
        QVERIFY(!writer.isModified());

        writer.use("police", [&](QDialog &) {
            writer.fill("FontName", "Arial");
            writer.fill("FontSize", "8");
            writer.click("CheckGras");
            writer.click("CheckGras");
            writer.click("cmdOK");
        });
        writer.use("MenuUniteTextuelleMarges", [&](QDialog &) {
            writer.fill("txtLeft", "0");
            writer.click("cmdOK");
        });
        writer.use("tabulation", [&](QDialog &) {
            writer.click("cmdClearAll");
            writer.click("cmdOK");
        });
        for (const RtfParagraph &paragraph : writer.unit())
            for (const RtfRun &run : paragraph.runs)
                QCOMPARE(run.look, (RtfLook{ "Arial", 16 }));
        QCOMPARE(writer.unit()[1].layout, (RtfLayout{ Qt::AlignLeft, 0, 500 }));
    }

    void tabStops()
    {
        UnitWriter writer(R"(\tx720\tqr\tx1000\tx14400 un\par\pard\tx50 deux)");
        writer.editor().selectAll();
        writer.use("tabulation", [&](QDialog &) { writer.click("cmdOK"); });
        QVERIFY(!writer.isModified());

        writer.use("tabulation", [&](QDialog &) {
            QCOMPARE(listedStops(writer), QStringList({ " .5", " .69", " 10" }));
            writer.fill("txtTabStop", "0,5");
            QCOMPARE(writer.find<QLineEdit>("txtTabStop")->text(), ".5");
            QVERIFY(!writer.click("cmdSet") && writer.click("cmdClear") && !writer.click("cmdClear"));
            for (const char *position : { "3", "1,5", "3.0", "22.76", " " })
                addStop(writer, position);
            QCOMPARE(listedStops(writer), QStringList({ " .69", "1,5", "3", " 10" }));
            writer.click("cmdOK");
        });
        QCOMPARE(writer.host.messages,
            QStringList({ "La position doit être comprise entre 0 et 22,75 pouces.",
                "Vous devez saisir une position" }));
        QCOMPARE(writer.unit()[1].layout.tabs,
            (QList<RtfTab>{ { 1000, RtfTab::Right }, { 2160 }, { 4320 }, { 14400 } }));

        for (const QString button : { "cmdCxl", "cmdOK" }) {
            writer.use("tabulation", [&](QDialog &) {
                writer.click("cmdClearAll");
                writer.click(button);
            });
            QCOMPARE(writer.unit()[0].layout.tabs.isEmpty(), button == "cmdOK");
        }
    }

    void aStopThatIsNoLongerSelectedCannotBeRemoved()
    {
        UnitWriter writer(R"(\tx720 un)");
        writer.use("tabulation", [&](QDialog &) {
            auto *list = writer.find<QListWidget>("lstTabs");
            const QPoint stop = list->visualItemRect(list->item(0)).center();
            QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, stop);
            QTest::mouseClick(list->viewport(), Qt::LeftButton, Qt::ControlModifier, stop);
            QVERIFY(list->selectedItems().isEmpty());
            QVERIFY(!writer.click("cmdClear"));
            writer.click("cmdOK");
        });
        QCOMPARE(writer.unit()[0].layout.tabs, QList<RtfTab>{ { 720 } });
    }

    void tabsShowWhereAWordProcessorPutsThem_data()
    {
        QTest::addColumn<QByteArray>("rtf");
        QTest::addColumn<int>("twips"); // from the edge
        QTest::newRow("no indent") << QByteArray(R"(\tx1500)") << 1500;
        QTest::newRow("indent") << QByteArray(R"(\li600\fi300\tx450\tx1500)") << 1500;
        QTest::newRow("hanging") << QByteArray(R"(\li1200\fi-600\tx3000)") << 1200;
        QTest::newRow("hanging, no stop") << QByteArray(R"(\li1200\fi-450)") << 1200;
    }
    void tabsShowWhereAWordProcessorPutsThem()
    {
        QFETCH(QByteArray, rtf);
        UnitWriter writer(rtf + R"( a\tab b)");
        const QTextDocument &text = writer.document().text();
        text.documentLayout()->blockBoundingRect(text.firstBlock()); // lays it out
        const double x = text.firstBlock().layout()->lineAt(0).cursorToX(2);
        QTEST(qRound(x * twipsPerPixel), "twips");
        QCOMPARE(writer.unit()[0].layout, richTextOf("{\\rtf1" + rtf + " a}")->front().layout);
    }

    void margins()
    {
        UnitWriter writer(R"(\li20 un\par\li1000 deux)");
        writer.select(4, 6);
        writer.use("MenuUniteTextuelleMarges", [&](QDialog &) { writer.click("cmdOK"); });
        QVERIFY(!writer.isModified());

        writer.use("MenuUniteTextuelleMarges", [&](QDialog &dialog) {
            QCOMPARE(writer.find<QLineEdit>("txtLeft")->text(), ".69");
            const std::pair<QString, QString> typed[]
                = { { "-1", "-1" }, { "0,69", "23" }, { ".69", "1,5" } };
            for (const auto &[left, right] : typed) {
                QVERIFY(dialog.isVisible());
                writer.fill("txtLeft", left);
                writer.fill("txtRight", right);
                writer.click("cmdOK");
            }
        });
        QCOMPARE(writer.host.errors,
            QStringList({ "La marge gauche ne peut pas être négative.",
                "La marge droite ne peut pas dépasser 22,75 pouces." }));
        for (const RtfParagraph &paragraph : writer.unit())
            QCOMPARE(paragraph.layout, (RtfLayout{ Qt::AlignLeft, 1000, 2160 }));
        QCOMPARE(writer.editor().textCursor().selectedText(), "eu");
        writer.editor().undo();
        QVERIFY(!writer.isModified());
    }

    void emptyLinesKeepTheirHeight()
    {
        UnitWriter writer(R"(\fs16\par\fs60 a\line\fs16\par b)");
        writer.click("gras");
        const QList<QRectF> places = lines(writer.document().text());
        QCOMPARE(places.size(), 4);
        QVERIFY(places[2].height() < places[1].height());
        writer.selectNode(writer.other);
        writer.selectNode(writer.node);
        QCOMPARE(lines(writer.document().text()), places);
    }

    void aLongRunWithoutBlanksShowsAtOnce()
    {
        QElapsedTimer time;
        time.start();
        UnitWriter writer("Il fait beau.\\par " + QByteArray(600000, 'x'));
        writer.editor().grab();
        QVERIFY2(time.elapsed() < 6000, qPrintable(QString("%1 ms").arg(time.elapsed())));
    }

    // RANDOM_SEED gives other edits.
    void whatTheEditorShowsComesBack()
    {
        QRandomGenerator random(qEnvironmentVariableIntValue("RANDOM_SEED"));
        UnitWriter writer;
        for (int round = 0; round < 30; ++round) {
            for (int edit = 0; edit < 30; ++edit)
                editAtRandom(writer, random);
            QTest::keyClicks(&writer.editor(), "."); // a blank unit is not stored
            const RichText shown = writer.unit();
            const QList<QRectF> places = lines(writer.document().text());
            writer.selectNode(writer.other);
            writer.selectNode(writer.node);
            QCOMPARE(writer.unit(), shown);
            QVERIFY(std::ranges::equal(lines(writer.document().text()), places, isAlike));
            QCOMPARE(writeRtf(writer.document().text()), *writer.document().tree().loadUnit(writer.node));
            std::swap(writer.node, writer.other); // the clipboard goes along
            writer.selectNode(writer.node);
        }
        QCOMPARE(writer.host.errors, QStringList());
    }
};

QTEST_MAIN(TestTextFormats)
#include "tst_textformats.moc"
