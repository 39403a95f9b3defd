#include "common/core/markup/rtfdocument.h"

#include "common/core/markup/rtfreader.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/textencoding.h"

#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QUrl>
#include <utility>

namespace
{

constexpr int pictureKind = QTextFormat::UserProperty + 1;
constexpr double twipsPerPixel = 15;

class DocumentBuilder : public RtfReceiver
{
public:
    explicit DocumentBuilder(QTextDocument &document)
        : m_document(document)
        , m_cursor(&document)
    {
        m_cursor.beginEditBlock();
    }
    ~DocumentBuilder() override { m_cursor.endEditBlock(); }

    // A row of a table becomes a line, its cells parted by tabs.
    void paragraph(const RtfParagraph &paragraph) override
    {
        const RtfParagraph::End before = std::exchange(m_before, paragraph.end);
        if (paragraph.end == RtfParagraph::Row)
            return;
        const QTextCharFormat first
            = paragraph.runs.empty() ? QTextCharFormat() : formatOf(paragraph.runs.front().look);
        if (before == RtfParagraph::Cell)
            m_cursor.insertText("\t", first);
        else if (!std::exchange(m_isFirst, false))
            m_cursor.insertBlock();
        m_cursor.setBlockFormat(formatOf(paragraph));
        if (!paragraph.label.isEmpty())
            m_cursor.insertText(paragraph.label + '\t', first);
        for (const RtfRun &run : paragraph.runs)
            insert(run);
    }

private:
    void insert(const RtfRun &run)
    {
        if (run.kind == RtfRun::Characters)
            m_cursor.insertText(run.text, formatOf(run.look));
        else if (run.kind == RtfRun::Aside)
            m_cursor.insertText(" (" + QString(run.text).replace('\n', ' ') + ')', formatOf(run.look));
        else
            insert(run.picture);
    }

    void insert(const RtfPicture &picture)
    {
        const QString name = "rtf:" + QString::number(++m_pictures);
        m_document.addResource(QTextDocument::ImageResource, name, picture.data);
        QTextImageFormat format;
        format.setName(name);
        format.setProperty(pictureKind, picture.kind);
        if (picture.width > 0 && picture.height > 0) {
            format.setWidth(picture.width / twipsPerPixel);
            format.setHeight(picture.height / twipsPerPixel);
        }
        m_cursor.insertImage(format);
    }

    static QTextBlockFormat formatOf(const RtfParagraph &paragraph)
    {
        QTextBlockFormat format;
        format.setAlignment(paragraph.alignment);
        format.setLeftMargin(paragraph.left / twipsPerPixel);
        format.setRightMargin(paragraph.right / twipsPerPixel);
        format.setTextIndent(paragraph.firstLine / twipsPerPixel);
        format.setTopMargin(paragraph.before / twipsPerPixel);
        format.setBottomMargin(paragraph.after / twipsPerPixel);
        if (paragraph.heading > 0)
            format.setHeadingLevel(paragraph.heading);
        QList<QTextOption::Tab> tabs;
        for (const int position : paragraph.tabs)
            tabs += QTextOption::Tab(position / twipsPerPixel, QTextOption::LeftTab);
        if (!tabs.isEmpty())
            format.setTabPositions(tabs);
        return format;
    }

    static QTextCharFormat formatOf(const RtfLook &look)
    {
        QTextCharFormat format;
        if (!look.font.isEmpty())
            format.setFontFamilies({ look.font });
        format.setFontPointSize(look.size / 2.0);
        if (look.color)
            format.setForeground(QColor(*look.color));
        if (look.bold)
            format.setFontWeight(QFont::Bold);
        if (look.italic)
            format.setFontItalic(true);
        if (look.underline)
            format.setFontUnderline(true);
        if (look.strike)
            format.setFontStrikeOut(true);
        if (look.raised != 0)
            format.setVerticalAlignment(
                look.raised > 0 ? QTextCharFormat::AlignSuperScript : QTextCharFormat::AlignSubScript);
        return format;
    }

    QTextDocument &m_document;
    QTextCursor m_cursor;
    bool m_isFirst = true;
    RtfParagraph::End m_before = RtfParagraph::Paragraph;
    int m_pictures = 0;
};

// The body comes first: only then is it known which fonts and colours the tables before it must hold.
class DocumentWriter
{
public:
    explicit DocumentWriter(const QTextDocument &document)
        : m_document(document)
    {
        m_defaultFont = document.defaultFont();
        fontNumber(m_defaultFont.family());
    }

    QByteArray write()
    {
        for (QTextBlock block = m_document.begin(); block.isValid(); block = block.next())
            writeBlock(block);
        QString tables = "{\\fonttbl";
        for (int i = 0; i < m_fonts.size(); ++i)
            tables += "{\\f" + QString::number(i) + "\\fnil " + rtfEscape(m_fonts[i]) + ";}";
        tables += "}\n{\\colortbl;";
        for (const QColor &color : m_colors)
            tables
                += QString("\\red%1\\green%2\\blue%3;").arg(color.red()).arg(color.green()).arg(color.blue());
        return encodeText(
            "{\\rtf1\\ansi\\ansicpg1252\\deff0\n" + tables + '}' + rtfGenerator + '\n' + m_body + "}\n",
            TextKind::Rtf);
    }

private:
    void writeBlock(const QTextBlock &block)
    {
        const QTextBlockFormat format = block.blockFormat();
        m_body += "\\pard\\plain";
        if (format.headingLevel() > 0)
            word("outlinelevel", format.headingLevel() - 1);
        if (format.alignment() & Qt::AlignHCenter)
            m_body += "\\qc";
        else if (format.alignment() & Qt::AlignRight)
            m_body += "\\qr";
        else if (format.alignment() & Qt::AlignJustify)
            m_body += "\\qj";
        length("li", format.leftMargin());
        length("ri", format.rightMargin());
        length("fi", format.textIndent());
        length("sb", format.topMargin());
        length("sa", format.bottomMargin());
        for (const QTextOption::Tab &tab : format.tabPositions())
            length("tx", tab.position);
        for (auto it = block.begin(); !it.atEnd(); ++it)
            writeFragment(it.fragment());
        m_body += "\\par\n";
    }

    void writeFragment(const QTextFragment &fragment)
    {
        const QTextCharFormat format = fragment.charFormat();
        if (format.isImageFormat()) {
            // Equal pictures side by side are one fragment.
            for (int i = 0; i < fragment.length(); ++i)
                writePicture(format.toImageFormat());
            return;
        }
        m_body += '{';
        const QStringList families = format.fontFamilies().toStringList();
        word("f", fontNumber(families.isEmpty() ? m_defaultFont.family() : families.first()));
        word("fs",
            qRound(2 * (format.fontPointSize() > 0 ? format.fontPointSize() : m_defaultFont.pointSizeF())));
        if (format.foreground().style() != Qt::NoBrush)
            word("cf", colorNumber(format.foreground().color()));
        if (format.fontWeight() > QFont::Medium)
            m_body += "\\b";
        if (format.fontItalic())
            m_body += "\\i";
        if (format.fontUnderline())
            m_body += "\\ul";
        if (format.fontStrikeOut())
            m_body += "\\strike";
        if (format.verticalAlignment() == QTextCharFormat::AlignSuperScript)
            m_body += "\\super";
        if (format.verticalAlignment() == QTextCharFormat::AlignSubScript)
            m_body += "\\sub";
        const QStringList lines = fragment.text().split(QChar::LineSeparator);
        for (int i = 0; i < lines.size(); ++i)
            m_body += (i == 0 ? " " : "\\line ") + rtfEscape(lines[i]);
        m_body += '}';
    }

    void writePicture(const QTextImageFormat &format)
    {
        const QByteArray data
            = m_document.resource(QTextDocument::ImageResource, format.name()).toByteArray();
        if (data.isEmpty())
            return;
        m_body += "{\\pict\\" + QString::fromLatin1(format.property(pictureKind).toByteArray());
        length("picwgoal", format.width());
        length("pichgoal", format.height());
        m_body += '\n' + QString::fromLatin1(data.toHex()) + '}';
    }

    void word(const char *name, int number) { m_body += QString("\\%1%2").arg(name).arg(number); }
    void length(const char *name, double pixels)
    {
        if (const int twips = qRound(pixels * twipsPerPixel); twips != 0)
            word(name, twips);
    }

    int fontNumber(const QString &family) { return numberIn(m_fonts, family); }
    int colorNumber(const QColor &color)
    {
        return numberIn(m_colors, color) + 1;
    } // 0 is the automatic colour

    template <class T> static int numberIn(QList<T> &table, const T &entry)
    {
        if (!table.contains(entry))
            table += entry;
        return int(table.indexOf(entry));
    }

    const QTextDocument &m_document;
    QFont m_defaultFont;
    QString m_body;
    QStringList m_fonts;
    QList<QColor> m_colors;
};

} // namespace

void readRtf(const QByteArray &rtf, QTextDocument &document)
{
    document.clear();
    DocumentBuilder builder(document);
    readRtf(rtf, builder);
}

QByteArray writeRtf(const QTextDocument &document)
{
    return DocumentWriter(document).write();
}
