#include "common/core/markup/rtfcomposer.h"
#include "tarnel/core/references/reference.h"
#include "tarnel/core/references/referencestyle.h"
#include "tests/support/showntext.h"

#include <QTest>

using namespace tarnel;

namespace
{

ReferenceStyle redAndBold(bool coversBrackets)
{
    return { { .police = "Courier", .taille = 14, .gras = true, .couleur = Qt::red }, coversBrackets };
}

// The text with what has the style between "<" and ">".
QString marked(const QTextDocument &unit)
{
    const RtfLook style{ .font = "Courier", .size = 28, .color = qRgb(255, 0, 0), .bold = true };
    QStringList lines;
    for (const RtfParagraph &paragraph : shownTextOf(unit)) {
        QString line;
        for (const RtfRun &run : paragraph.runs)
            line += run.look == style ? '<' + run.text + '>' : run.text;
        lines << line;
    }
    return lines.join('\n');
}

} // namespace

class TestReferences : public QObject
{
    Q_OBJECT

private slots:
    // "^" stands before the character that is clicked.
    void delimits_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("reference");
        QTest::newRow("far from both ends") << "voir [Martin, Les ^sons du monde] ici"
                                            << "[Martin, Les sons du monde]";
        QTest::newRow("opening bracket") << "a^[b]"
                                         << "[b]";
        QTest::newRow("closing bracket") << "[b^]c"
                                         << "[b]";
        QTest::newRow("just behind") << "[b]^c"
                                     << "";
        QTest::newRow("between two") << "[a] et/^ou 12:30 [b]"
                                     << "";
        QTest::newRow("after a stray bracket") << "[ oubli [Son ^Pluie]"
                                               << "[Son Pluie]";
        QTest::newRow("in the stray part") << "[ ^oubli [Son Pluie]"
                                           << "";
        QTest::newRow("over two lines") << "[Son ^Pluie\nfine]"
                                        << "";
        QTest::newRow("over a line break") << "[Son\u2028^Pluie]"
                                           << "";
        QTest::newRow("never closed") << "[Son ^Pluie"
                                      << "";
        QTest::newRow("end of the text") << "[a]^"
                                         << "";
    }
    void delimits()
    {
        QFETCH(QString, text);
        const qsizetype position = text.indexOf('^');
        text.remove('^');
        const auto span = referenceAt(text, position);
        QTEST(span ? span->in(text).toString() : QString(), "reference");
    }

    void names()
    {
        using enum Domain;
        const std::pair<QString, std::optional<MediaReference>> cases[] = {
            { "Image Divers/Photo", { { Image, {}, "Divers", "Photo", {} } } },
            { " fichier  Notes / Plan ", { { Fichier, {}, "Notes", "Plan", {} } } },
            { "Image Photo", { { Image, {}, "", "Photo", {} } } },
            { "Film Son/Image", { { Film, {}, "Son", "Image", {} } } },
            { "Son Divers/Pluie 00:01:30", { { Son, {}, "Divers", "Pluie", 90 } } },
            { "Film 12 Voyages 2012/Divers/Départ 01:02:03", { { Film, 12, "Divers", "Départ", 3723 } } },
            { "Film 12/Divers/Acte 1 : à 12:30", { { Film, 12, "Divers", "Acte 1 : à 12:30", {} } } },
            { "Son Divers/00:01:30 environ", { { Son, {}, "Divers", "00:01:30 environ", {} } } },
            { "Image Divers/Aube 05:10:00", { { Image, {}, "Divers", "Aube 05:10:00", {} } } },
            { "Image 1998/Photo", { { Image, {}, "1998", "Photo", {} } } },
            { "Image Voyages 12/Divers/Photo", { { Image, {}, "Divers", "Photo", {} } } },
            { "Image 7/3/Divers/Photo", { { Image, 3, "Divers", "Photo", {} } } },
            { "Image 99999999999/Divers/Photo", { { Image, {}, "Divers", "Photo", {} } } },
            { "Masson 98", {} },
            { "Sontag 1977", {} },
            { "Martin, Image du monde", {} },
            { "Film", {} },
            { "", {} },
        };
        for (const auto &[text, named] : cases)
            QVERIFY2(parseMediaReference(text) == named, qPrintable(text));
    }

    // An editor's document and an export's paragraphs are styled by different code, to the same end.
    void styles_data()
    {
        QTest::addColumn<bool>("brackets");
        QTest::addColumn<QString>("expected");
        QTest::newRow("with brackets")
            << true << "[ oubli <[Son a/b][film c]> [Masson 98]\n[Image\nx] <[Image d]>.";
        QTest::newRow("without") << false
                                 << "[ oubli [<Son a/b>][<film c>] [Masson 98]\n[Image\nx] [<Image d>].";
    }
    void styles()
    {
        QFETCH(bool, brackets);
        const QByteArray rtf
            = R"({\rtf1 [ oubli [Son {\i a}/b][film c] [Masson 98]\par [Image\par x] {\ul [Ima}ge d].})";
        QTextDocument unit;
        ReferenceHighlighter highlighter(unit);
        highlighter.AppliqueStyleReferences(redAndBold(brackets));
        QVERIFY(loadRtf(rtf, unit));
        QTEST(marked(unit), "expected");
        QVERIFY(!unit.isModified());
        QVERIFY(!unit.isUndoAvailable());
        QVERIFY(!unit.isRedoAvailable());

        RtfComposer composer;
        ReferenceStyler styler(composer, redAndBold(brackets));
        QVERIFY(readStoredRtf(rtf, styler));
        QTextDocument exported;
        QVERIFY(loadRtf(composer.finish(), exported));
        QTEST(marked(exported), "expected");
    }

    void aStyleWithoutColourTakesTheUsualOne()
    {
        const QByteArray rtf = R"({\rtf1{\colortbl;\red255\green0\blue0;}{\cf1 [Son a]}})";
        QTextDocument unit;
        ReferenceHighlighter highlighter(unit);
        QVERIFY(loadRtf(rtf, unit));
        highlighter.AppliqueStyleReferences(ReferenceStyle());
        QCOMPARE(shownTextOf(unit)[0].runs[0].look.color, std::nullopt);

        RtfComposer composer;
        ReferenceStyler styler(composer, ReferenceStyle());
        QVERIFY(readStoredRtf(rtf, styler));
        QCOMPARE(richTextOf(composer.finish())->front().runs[0].look.color, std::nullopt);
    }

    void styleKeepsTypingAndItsUndoSteps()
    {
        QTextDocument unit;
        ReferenceHighlighter highlighter(unit);
        QVERIFY(loadRtf(R"({\rtf1 Voir [Image Photo].})", unit));
        QTextCursor caret(&unit);
        caret.insertText("Oui. ");
        highlighter.AppliqueStyleReferences(redAndBold(true));
        QCOMPARE(marked(unit), "Oui. Voir <[Image Photo]>.");
        QCOMPARE(caret.position(), 5);
        QVERIFY(unit.isModified());

        unit.undo();
        QCOMPARE(marked(unit), "Voir <[Image Photo]>.");
        QVERIFY(!unit.isUndoAvailable());
    }

    void styleFollowsEachEdit()
    {
        QTextDocument unit;
        ReferenceHighlighter highlighter(unit);
        highlighter.AppliqueStyleReferences(redAndBold(true));
        QVERIFY(loadRtf(R"({\rtf1 Voir [Image Photo].})", unit));
        QTextCursor inside(&unit);
        inside.setPosition(8);
        for (const QString lineEnd : { "\n", "\u2028" }) {
            inside.insertText(lineEnd);
            QVERIFY(!marked(unit).contains('<'));
            unit.undo();
            QCOMPARE(marked(unit), "Voir <[Image Photo]>.");
        }
    }
};

QTEST_MAIN(TestReferences)
#include "tst_references.moc"
