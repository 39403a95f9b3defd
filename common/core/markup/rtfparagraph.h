#pragma once

#include <QByteArray>
#include <QList>
#include <QMap>
#include <QRgb>
#include <QString>
#include <optional>
#include <vector>

// Rich text as plain data: what the reader of RTF yields and its writer takes. Lengths are twips.

constexpr int twipsPerInch = 1440;
constexpr double twipsPerPixel = 15;
constexpr int longestLength = 32'767; // RTF counts lengths in 16 bits
constexpr int mostTabStops = 64; // of one paragraph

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
    QMap<QByteArray, int> measures; // by their control words: picw, picwgoal, picscalex, piccropl…

    bool operator==(const RtfPicture &) const = default;
};

// A piece of a paragraph: characters of one look, or a picture, or a text that stands beside the main one.
struct RtfRun {
    enum Kind { Characters, Picture, Aside }; // notes and text boxes are asides

    Kind kind = Characters;
    QString text; // breaks within the paragraph are U+2028
    RtfLook look;
    RtfPicture picture;

    bool operator==(const RtfRun &) const = default;
};

struct RtfTab {
    enum Kind { Left, Right, Center, Decimal };

    int position = 0;
    Kind kind = Left;

    bool operator==(const RtfTab &) const = default;
};

// How a paragraph is laid out.
struct RtfLayout {
    Qt::Alignment alignment = Qt::AlignLeft;
    int left = 0;
    int right = 0;
    int firstLine = 0;
    int before = 0;
    int after = 0;
    QList<RtfTab> tabs;

    bool operator==(const RtfLayout &) const = default;
};

struct RtfParagraph {
    enum End { Paragraph, Cell, Row }; // a row ends behind its last cell, with an empty paragraph

    End end = Paragraph;
    std::vector<RtfRun> runs;
    QString label; // the bullet or number of a list item
    int heading = 0; // 1 to 9 by its outline level or its style, 0 for body text
    RtfLayout layout;
    RtfLook mark; // the look at its end, which gives its empty lines their height

    // Its characters alone, without pictures and asides; a break within it becomes `lineBreak`.
    QString text(QChar lineBreak = '\n') const;
    // No picture, and no character but blanks and line ends.
    bool isBlank() const;
    // It is empty, or holds a break.
    bool mayHaveEmptyLine() const;
    // Appends characters, to the last run when that looks the same.
    void append(const QString &text, const RtfLook &look);

    bool operator==(const RtfParagraph &) const = default;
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

// Only blanks and line ends. Tabs and no-break blanks belong to a text that someone typed.
bool isBlankText(QStringView text);
