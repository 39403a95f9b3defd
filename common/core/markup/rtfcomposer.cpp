#include "common/core/markup/rtfcomposer.h"

#include "common/core/markup/codepages.h"
#include "common/core/markup/rtfwriter.h"
#include "common/core/textencoding.h"

#include <algorithm>
#include <charconv>

namespace
{

void appendNumber(QByteArray &rtf, int number)
{
    char digits[12];
    rtf.append(digits, std::to_chars(std::begin(digits), std::end(digits), number).ptr - digits);
}

void appendNumbered(QByteArray &rtf, QChar c)
{
    rtf += "\\u";
    appendNumber(rtf, qint16(c.unicode()));
    rtf += '?';
}

void appendEscaped(QByteArray &rtf, QChar c)
{
    static const char hex[] = "0123456789abcdef";
    if (c == '\t') {
        rtf += "\\tab ";
    } else if (c == QChar::LineSeparator) {
        rtf += "\\line ";
    } else if (const int byte = windows1252(c); byte >= ' ') {
        const char escape[] = { '\\', '\'', hex[byte >> 4], hex[byte & 15] };
        rtf.append(escape, sizeof escape);
    } else {
        appendNumbered(rtf, c);
    }
}

bool isReserved(QChar c)
{
    return c == u'\\' || c == u'{' || c == u'}';
}

bool standsAsItIs(QChar c)
{
    return c >= u' ' && c <= u'~' && !isReserved(c);
}

// Stretch by stretch: appending single characters takes several times as long.
void appendText(QByteArray &rtf, QStringView text)
{
    for (auto from = text.begin(); from != text.end();) {
        const auto to = std::find_if_not(from, text.end(), standsAsItIs);
        rtf.resize(rtf.size() + (to - from));
        std::transform(from, to, rtf.end() - (to - from), [](QChar c) { return char(c.cell()); });
        if (to == text.end())
            return;
        if (isReserved(*to))
            rtf.append('\\').append(char(to->cell()));
        else
            appendEscaped(rtf, *to);
        from = to + 1;
    }
}

// In the font Symbol a byte stands for another sign than its own; a character's number does not.
void appendSigns(QByteArray &rtf, QStringView text)
{
    for (const QChar c : text) {
        if (c == '\t' || c == QChar::LineSeparator)
            appendEscaped(rtf, c);
        else
            appendNumbered(rtf, c);
    }
}

const char *alignmentWord(Qt::Alignment alignment)
{
    if (alignment & Qt::AlignHCenter)
        return "\\qc";
    if (alignment & Qt::AlignRight)
        return "\\qr";
    return alignment & Qt::AlignJustify ? "\\qj" : "\\ql";
}

} // namespace

RtfComposer::RtfComposer(Start start)
    : m_start(start)
{
}

void RtfComposer::addMarkup(const QString &rtf)
{
    finishRow();
    endLook();
    for (const QChar c : rtf) {
        if (c.unicode() < 0x80)
            m_body += char(c.unicode());
        else
            appendEscaped(m_body, c);
    }
    m_body += '\n';
    m_layout.reset();
}

QByteArray RtfComposer::finish()
{
    finishRow();
    endLook();
    const QByteArray head = m_start == Start::Standard
        ? sRtfDocumentStart(true, QString::fromLatin1(m_fontTable), QString::fromLatin1(m_colorTable))
              .toLatin1()
        : "{\\rtf1\\ansi\\ansicpg1252\\deff0\\deflang1036\n{\\fonttbl" + m_fontTable + "}\n{\\colortbl;"
            + m_colorTable + '}' + rtfGenerator.toLatin1();
    m_body += "}\n";
    m_body.prepend(head + '\n');
    return std::move(m_body);
}

void RtfComposer::flatParagraph(const RtfParagraph &paragraph)
{
    writeLayout(paragraph.layout, paragraph.heading);
    for (const RtfRun &run : paragraph.runs) {
        writeLook(run.look);
        if (run.kind == RtfRun::Picture)
            writePicture(run.picture);
        else if (isSymbolFont(run.look.font))
            appendSigns(m_body, run.text);
        else
            appendText(m_body, run.text);
    }
    RtfLook mark = paragraph.mayHaveEmptyLine() ? paragraph.mark : paragraph.runs.back().look;
    mark.raised = 0; // behind a raised mark LibreOffice forgets the layout of the paragraph
    writeLook(mark);
    m_body += "\\par\n";
}

void RtfComposer::writeLayout(const RtfLayout &layout, int heading)
{
    if (m_layout == layout && m_heading == heading)
        return;
    m_layout = layout;
    m_heading = heading;

    endLook(); // with a group the layout would end too
    m_body += "\\pard";
    if (heading > 0)
        writeWord("\\outlinelevel", heading - 1);
    m_body += alignmentWord(layout.alignment);
    const std::pair<const char *, int> lengths[] = { { "\\li", layout.left }, { "\\ri", layout.right },
        { "\\fi", layout.firstLine }, { "\\sb", layout.before }, { "\\sa", layout.after } };
    for (const auto &[word, twips] : lengths)
        if (twips != 0)
            writeWord(word, twips);
    static const char *const tabWords[] = { "\\tx", "\\tqr\\tx", "\\tqc\\tx", "\\tqdec\\tx" };
    for (const RtfTab &tab : layout.tabs)
        writeWord(tabWords[tab.kind], tab.position);
}

// Each look has a group of its own: AbiWord loses one that a mere \plain ends.
void RtfComposer::writeLook(const RtfLook &look)
{
    if (m_look == look)
        return;
    endLook();
    m_look = look;
    writeWord("{\\plain\\f", fontNumber(look.font));
    writeWord("\\fs", look.size);
    if (look.color)
        writeWord("\\cf", colorNumber(*look.color));
    const std::pair<const char *, bool> effects[]
        = { { "\\b", look.bold }, { "\\i", look.italic }, { "\\ul", look.underline },
              { "\\strike", look.strike }, { "\\super", look.raised > 0 }, { "\\sub", look.raised < 0 } };
    for (const auto &[word, isSet] : effects)
        if (isSet)
            m_body += word;
    m_body += ' ';
}

void RtfComposer::endLook()
{
    if (std::exchange(m_look, std::nullopt))
        m_body += '}';
}

void RtfComposer::writePicture(const RtfPicture &picture)
{
    m_body += "{\\pict";
    if (!picture.kind.isEmpty())
        m_body += '\\' + picture.kind;
    for (auto measure = picture.measures.begin(); measure != picture.measures.end(); ++measure)
        writeWord(QByteArray('\\' + measure.key()).constData(), measure.value());
    m_body += '\n';
    m_body += picture.data.toHex();
    m_body += '}';
}

void RtfComposer::writeWord(const char *word, int number)
{
    m_body += word;
    appendNumber(m_body, number);
}

int RtfComposer::fontNumber(const QString &font)
{
    if (const auto known = m_fonts.constFind(font); known != m_fonts.constEnd())
        return *known;
    const int number = (m_start == Start::Standard ? firstFreeRtfFont : 0) + int(m_fonts.size());
    m_fontTable += "{\\f" + QByteArray::number(number) + "\\fnil\\fcharset0 ";
    appendText(m_fontTable, QString(font).remove(';')); // which would end the entry
    m_fontTable += ";}";
    return m_fonts[font] = number;
}

int RtfComposer::colorNumber(QRgb color)
{
    if (const auto known = m_colors.constFind(color); known != m_colors.constEnd())
        return *known;
    // Number 0 is the automatic colour.
    const int number = (m_start == Start::Standard ? firstFreeRtfColor : 1) + int(m_colors.size());
    m_colorTable += "\\red" + QByteArray::number(qRed(color)) + "\\green" + QByteArray::number(qGreen(color))
        + "\\blue" + QByteArray::number(qBlue(color)) + ';';
    return m_colors[color] = number;
}
