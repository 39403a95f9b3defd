#pragma once

#include "common/core/markup/rtfflattener.h"

#include <QHash>

// Paragraphs in, one RTF document out, in ASCII. They may come from many sources (`readRtf(unit, composer)`
// for each): the document has one font table and one colour table, and no format runs on into the next.
class RtfComposer : public RtfFlattener
{
public:
    enum class Start {
        Short, // the two tables and nothing else
        Standard, // sRtfDocumentStart: an A4 page and the heading styles, which markup may then use
    };
    explicit RtfComposer(Start start = Start::Short);

    // Whole paragraphs that are RTF already, such as a heading made of the pieces of rtfwriter.h.
    void addMarkup(const QString &rtf);
    // The finished document. The composer is of no use afterwards.
    QByteArray finish();

private:
    void flatParagraph(const RtfParagraph &paragraph) override;
    void writeLayout(const RtfLayout &layout, int heading);
    void writeLook(const RtfLook &look);
    void endLook();
    void writePicture(const RtfPicture &picture);
    void writeWord(const char *word, int number);
    int fontNumber(const QString &font);
    int colorNumber(QRgb color);

    Start m_start;
    QByteArray m_body; // comes first: only then is it known what the tables must hold
    QByteArray m_fontTable;
    QByteArray m_colorTable;
    QHash<QString, int> m_fonts;
    QHash<QRgb, int> m_colors;

    // In force at the end of the body; only changes are written.
    std::optional<RtfLayout> m_layout;
    int m_heading = 0;
    std::optional<RtfLook> m_look; // whose group is open
};
