#pragma once

#include <QByteArray>
#include <QList>
#include <QRgb>
#include <QString>
#include <optional>
#include <vector>

// How characters look. Sizes are half points, as in the files.
struct RtfLook {
    QString font;
    int size = 24;
    std::optional<QRgb> color;
    bool bold = false;
    bool italic = false;
    bool underline = false;
    bool strike = false;
    int raised = 0; // 1 superscript, -1 subscript

    bool operator==(const RtfLook &) const = default;
};

struct RtfPicture {
    QByteArray kind; // the control word that names its format: pngblip, jpegblip, emfblip, wmetafile8…
    QByteArray data;
    int width = 0; // in twips, as it shows; 0 when the file does not say
    int height = 0;
};

// A piece of a paragraph: characters of one look, or a picture, or a text that stands beside the main one.
struct RtfRun {
    enum Kind { Characters, Picture, Aside }; // notes and text boxes are asides

    Kind kind = Characters;
    QString text; // breaks within the paragraph are U+2028
    RtfLook look;
    RtfPicture picture;
};

struct RtfParagraph {
    enum End { Paragraph, Cell, Row }; // a row ends behind its last cell, with an empty paragraph

    End end = Paragraph;
    std::vector<RtfRun> runs;
    QString label; // the bullet or number of a list item
    int heading = 0; // 1 to 9 by its outline level or its style, 0 for body text
    Qt::Alignment alignment = Qt::AlignLeft;
    // Twips.
    int left = 0;
    int right = 0;
    int firstLine = 0;
    int before = 0;
    int after = 0;
    QList<int> tabs;

    // Its characters alone, without pictures and asides; a break within it becomes `lineBreak`.
    QString text(QChar lineBreak = '\n') const;
};

// Gets the contents of a document in their order.
class RtfReceiver
{
public:
    virtual ~RtfReceiver() = default;

    virtual void paragraph(const RtfParagraph &paragraph) = 0;
    // A field such as "title" or "author" of the document's information.
    virtual void information(const QByteArray &field, const QString &value)
    {
        Q_UNUSED(field)
        Q_UNUSED(value)
    }
};

struct RtfReport {
    bool isRtf = false; // begins as an RTF document does; other texts are read as a fragment
    bool isWhole = false; // every group that was opened is closed: else the file was cut short
    bool isMacintosh = false;
};

// Reads a document or a fragment of one. What it does not know it skips; no sequence of bytes harms it.
RtfReport readRtf(const QByteArray &rtf, RtfReceiver &receiver);
