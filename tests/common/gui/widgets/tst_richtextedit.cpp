#include "common/core/markup/rtfdocument.h"
#include "common/core/markup/rtfpicture.h"
#include "common/core/text.h"
#include "common/gui/widgets/richtextedit.h"

#include <QClipboard>
#include <QDropEvent>
#include <QMimeData>
#include <QRandomGenerator>
#include <QTest>
#include <QTextBlock>

namespace
{

struct Editor {
    explicit Editor(const QByteArray &body = {})
    {
        QVERIFY(loadRtf(R"({\rtf1{\fonttbl{\f0 Arial;}})" + body + '}', document));
        box.setDocument(&document);
    }

    void select(int from, int to)
    {
        QTextCursor cursor(&document);
        cursor.setPosition(from);
        cursor.setPosition(to, QTextCursor::KeepAnchor);
        box.setTextCursor(cursor);
    }

    QString pictureName(int position)
    {
        select(position + 1, position + 1);
        return box.textCursor().charFormat().toImageFormat().name();
    }

    QTextDocument document;
    RichTextEdit box;
};

} // namespace

class TestRichTextEdit : public QObject
{
    Q_OBJECT

private slots:
    void copiesBetweenDocuments()
    {
        Editor source(R"(\qc\tqr\tx900{\pict\macpict\picw9\pich8 0102}{\b a\~b}\par\pard\li300 c\line d)");
        source.box.selectAll();
        source.box.copy();
        const QMimeData *copied = QApplication::clipboard()->mimeData();
        QVERIFY(copied->hasFormat("text/rtf") && !copied->hasHtml());
        QCOMPARE(copied->text(), QString("a\u00A0b\nc\nd"));

        Editor target(R"({\pict\macpict 03}\par\par)");
        const RichText before = richTextOf(target.document);
        target.select(2, 2);
        target.box.paste();
        RichText expected = richTextOf(source.document);
        expected.insert(expected.begin(), before.front());
        QCOMPARE(richTextOf(target.document), expected);
        QVERIFY(target.pictureName(0) != target.pictureName(2));

        target.box.undo();
        QCOMPARE(richTextOf(target.document), before);
        QVERIFY(!target.document.isUndoAvailable());
    }

    void aCopyEndsWhereTheSelectionDoes()
    {
        Editor source(R"(un\par deux)");
        source.select(0, 2);
        source.box.copy();
        const QByteArray word = QApplication::clipboard()->mimeData()->data("text/rtf");
        QVERIFY2(word.trimmed().endsWith(" un}}"), word.constData());

        source.select(0, 3);
        source.box.copy();
        source.select(5, 5);
        source.box.paste();
        QCOMPARE(editorText(source.document), QString("un\ndeun\nux"));
    }

    void pastingIntoAParagraphKeepsItsLayout()
    {
        Editor source(R"(\qr un\par deux\par trois)");
        source.select(1, 10);
        source.box.copy();
        Editor target(R"(\qc AB)");
        target.select(1, 1);
        target.box.paste();
        QCOMPARE(editorText(target.document), QString("An\ndeux\ntrB"));
        QList<Qt::Alignment> alignments;
        for (const RtfParagraph &paragraph : richTextOf(target.document))
            alignments += paragraph.layout.alignment;
        QCOMPARE(alignments, (QList<Qt::Alignment>{ Qt::AlignHCenter, Qt::AlignRight, Qt::AlignHCenter }));
    }

    void takesRtfThenAPictureThenText_data()
    {
        QTest::addColumn<QByteArray>("rtf");
        QTest::addColumn<bool>("withPicture");
        QTest::addColumn<QString>("text");
        QTest::newRow("RTF") << QByteArray(R"({\rtf1 riche})") << true << "xriche";
        QTest::newRow("picture") << QByteArray() << true << "x\n\uFFFC";
        QTest::newRow("never HTML") << QByteArray() << false << "xun\ndeux";
        QTest::newRow("RTF cut short") << QByteArray(R"({\rtf1 ri)") << false << "xun\ndeux";
    }
    void takesRtfThenAPictureThenText()
    {
        QFETCH(QByteArray, rtf);
        QFETCH(bool, withPicture);
        auto *data = new QMimeData;
        data->setHtml("<table><tr><td>tableau</td></tr></table>");
        data->setText("un\r\ndeux");
        if (!rtf.isEmpty())
            data->setData("text/rtf", rtf);
        QImage image(1200, 300, QImage::Format_RGB32);
        image.fill(Qt::green);
        if (withPicture)
            data->setImageData(image);
        QApplication::clipboard()->setMimeData(data);

        Editor editor;
        QTest::keyClicks(&editor.box, "x");
        editor.box.paste();
        QTEST(editorText(editor.document), "text");
        if (withPicture && rtf.isEmpty()) {
            const RtfPicture picture = richTextOf(writeRtf(editor.document))->back().runs.back().picture;
            QCOMPARE(QImage::fromData(picture.data, "PNG"), image);
            QCOMPARE(picture.measures["picwgoal"], 4 * picture.measures["pichgoal"]);
        }
        editor.box.undo();
        QCOMPARE(editorText(editor.document), QString("x"));
    }

    // On the line of words it would leave them in a blank as high as itself.
    void aLargePictureHasAParagraphOfItsOwn_data()
    {
        QTest::addColumn<int>("width");
        QTest::addColumn<int>("from");
        QTest::addColumn<int>("to");
        QTest::addColumn<QString>("text");
        QTest::newRow("among words") << 400 << 2 << 2 << "un\n\uFFFCx\n deux";
        QTest::newRow("in place of words") << 400 << 0 << 3 << "\uFFFCxdeux";
        QTest::newRow("in place of the last words") << 400 << 3 << 7 << "un \n\uFFFCx";
        QTest::newRow("small") << 200 << 2 << 2 << "un\uFFFCx deux";
    }
    void aLargePictureHasAParagraphOfItsOwn()
    {
        QFETCH(int, width);
        QFETCH(int, from);
        QFETCH(int, to);
        QImage image(width, 300, QImage::Format_RGB32);
        image.fill(Qt::green);
        QApplication::clipboard()->setImage(image);
        Editor editor(R"(\s1\outlinelevel0\qc un deux)");
        editor.select(from, to);
        editor.box.paste();
        QTest::keyClicks(&editor.box, "x");
        QTEST(editorText(editor.document), "text");
        editor.box.undo();
        editor.box.undo();
        QCOMPARE(editorText(editor.document), "un deux");
    }
    void aLargePictureHasOneWhereItIsMovedToo_data()
    {
        QTest::addColumn<QByteArray>("measures");
        QTest::addColumn<int>("to");
        QTest::addColumn<QString>("text");
        QTest::newRow("alone") << QByteArray() << 1 << "\nun \n\uFFFC\ndeux";
        QTest::newRow("with its paragraph") << QByteArray() << 2 << "un \n\uFFFC\ndeux";
        QTest::newRow("shown small") << QByteArray("\\picscalex20") << 1 << "\nun \uFFFCdeux";
    }
    void aLargePictureHasOneWhereItIsMovedToo()
    {
        QFETCH(QByteArray, measures);
        QFETCH(int, to);
        Editor editor(R"({\pict\pngblip\picwgoal6000\pichgoal6000)" + measures + R"( 89}\par un deux)");
        editor.select(0, to);
        editor.box.cut();
        editor.select(5 - to, 5 - to);
        editor.box.paste();
        QTEST(editorText(editor.document), "text");
    }

    void aPhotoIsStoredAsOne()
    {
        const auto kindOf = [](QImage::Format format, uint alpha, QSize size = { 1500, 1000 }) {
            QImage noise(size, format);
            QRandomGenerator random(1);
            for (int y = 0; y < noise.height(); ++y)
                for (int x = 0; x < noise.width(); ++x)
                    noise.setPixel(x, y, (random.generate() & 0xFFFFFF) | alpha);
            return storedPicture(noise).kind;
        };
        QCOMPARE(kindOf(QImage::Format_RGB32, 0xFF000000), "jpegblip");
        QCOMPARE(kindOf(QImage::Format_ARGB32, 0xFF000000), "jpegblip"); // as some programs copy it
        QCOMPARE(kindOf(QImage::Format_ARGB32, 0xFE000000), "pngblip");
        QCOMPARE(kindOf(QImage::Format_RGB32, 0xFF000000, { 70000, 25 }), "pngblip"); // no JPEG is as long
    }

    // What is pasted is what comes back from the base, at the same places.
    void pastedControlCharactersGo()
    {
        auto *data = new QMimeData;
        data->setText("a\u0001\u001bb\u007f\u009bc\td\r\ne\rf\ng\u2029h\u2028i\vj\fk\u0085l"
                      "\u00adm\u00a0n\u200d\u200bo\ufffcp");
        QApplication::clipboard()->setMimeData(data);
        Editor editor;
        editor.box.paste();
        QCOMPARE(
            editorText(editor.document), "abc\td\ne\nf\ng\nh\ni\nj\nk\nl\u00adm\u00a0n\u200d\u200bo\ufffcp");
        QTextDocument stored;
        QVERIFY(loadRtf(writeRtf(editor.document), stored));
        QCOMPARE(stored.toRawText(), editor.document.toRawText());
    }

    void aDroppedTextKeepsItsFormats()
    {
        QMimeData data;
        data.setData("text/rtf", R"({\rtf1{\b gras}})");
        Editor editor("fin");
        QDragEnterEvent enter({ 1, 1 }, Qt::CopyAction, &data, Qt::LeftButton, {});
        QApplication::sendEvent(editor.box.viewport(), &enter);
        QVERIFY(enter.isAccepted());
        QDropEvent drop({ 1, 1 }, Qt::CopyAction, &data, Qt::LeftButton, {});
        QApplication::sendEvent(editor.box.viewport(), &drop);
        QCOMPARE(editorText(editor.document), "grasfin");
        QVERIFY(richTextOf(editor.document)[0].runs[0].look.bold);
    }

    void aWordWrittenAnewKeepsItsFormat_data()
    {
        QTest::addColumn<std::function<void(RichTextEdit &)>>("write");
        QTest::addColumn<int>("steps");
        const auto add = [](const char *name, int steps, const std::function<void(RichTextEdit &)> &write) {
            QTest::newRow(name) << write << steps;
        };
        const auto compose = [](QWidget &box, const QString &waiting, const QString &letter) {
            QInputMethodEvent event(waiting, {});
            event.setCommitString(letter);
            QApplication::sendEvent(&box, &event);
        };
        add("typed", 1, [](QWidget &box) { QTest::keyClicks(&box, "nom"); });
        add("with a dead accent", 1, [=](QWidget &box) {
            compose(box, {}, "\u00EA");
            QTest::keyClicks(&box, "tre");
        });
        add("with an accent that waits for its letter", 2, [=](QWidget &box) {
            compose(box, "^", {});
            compose(box, {}, "\u00EA");
            QTest::keyClicks(&box, "tre");
        });
        add("after a wrong letter", 3, [](QWidget &box) { QTest::keyClicks(&box, "x\bnom"); });
        add("after Delete", 2, [](QWidget &box) {
            QTest::keyClick(&box, Qt::Key_Delete);
            QTest::keyClicks(&box, "nom");
        });
    }
    void aWordWrittenAnewKeepsItsFormat()
    {
        QFETCH(const std::function<void(RichTextEdit &)>, write);
        QFETCH(const int, steps);
        for (const auto &[from, to] : { std::pair(3, 8), std::pair(8, 3) }) {
            Editor editor(R"(un {\i av}oir trois)");
            const RichText before = richTextOf(editor.document);
            editor.select(from, to);
            write(editor.box);
            const std::vector<RtfRun> runs = richTextOf(editor.document)[0].runs;
            QCOMPARE(runs.size(), size_t(3));
            QVERIFY(runs[0].text == "un " && runs[1].look.italic && runs[2].text == " trois");
            for (int step = 0; step < steps; ++step)
                editor.box.undo();
            QCOMPARE(richTextOf(editor.document), before);
        }
    }

    void aRemovedParagraphLeavesNoFormat()
    {
        for (const Qt::Key key : { Qt::Key_Backspace, Qt::Key_Delete }) {
            Editor editor(R"({\b Titre}\par texte)");
            editor.select(0, 6);
            QTest::keyClick(&editor.box, key);
            QTest::keyClicks(&editor.box, "Un ");
            QVERIFY(!richTextOf(editor.document)[0].runs[0].look.bold);
        }
    }

    void enterKeepsTheFormats()
    {
        Editor editor(R"(\qc\tx500\fs40 a)");
        editor.box.moveCursor(QTextCursor::End);
        for (int times = 0; times < 3; ++times)
            QTest::keyClick(&editor.box, Qt::Key_Return);
        const RichText text = richTextOf(editor.document);
        QCOMPARE(text.size(), size_t(4));
        QCOMPARE(text.back().layout, text.front().layout);
        QCOMPARE(text.back().mark.size, 40);
    }

    // A search has found and selected "deux"; its window closes at the first Enter.
    void oneEnterTooManyKeepsWhatWasFound()
    {
        Editor editor("un deux");
        const auto returnFromDialog = [box = &editor.box] {
            QFocusEvent back(QEvent::FocusIn, Qt::ActiveWindowFocusReason);
            QApplication::sendEvent(box, &back);
        };
        editor.select(3, 7);
        returnFromDialog();
        QTest::keyClick(&editor.box, Qt::Key_Return);
        QTest::keyClick(&editor.box, Qt::Key_Enter, Qt::KeypadModifier);
        QCOMPARE(editorText(editor.document), "un deux");
        editor.select(2, 7); // by hand
        QTest::keyClick(&editor.box, Qt::Key_Return);
        QCOMPARE(editorText(editor.document), "un\n");
        returnFromDialog();
        QTest::keyClick(&editor.box, Qt::Key_Return);
        QCOMPARE(editorText(editor.document), "un\n\n");
    }

    void theWindowsFontStaysOutside()
    {
        Editor editor;
        editor.document.setDefaultFont(QFont("Courier", 7));
        editor.box.setFont(QFont("Times", 20));
        QCOMPARE(editor.document.defaultFont().pointSize(), 7);
    }
};

QTEST_MAIN(TestRichTextEdit)
#include "tst_richtextedit.moc"
