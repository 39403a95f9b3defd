#include "common/core/markup/rtfdocument.h"

#include "common/core/markup/rtfcomposer.h"
#include "common/core/markup/rtfpicture.h"
#include "common/core/markup/rtfreader.h"
#include "common/core/markup/textformats.h"
#include "common/core/textencoding.h"

#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>
#include <QUrl>
#include <atomic>

namespace
{

// The format of a picture's character holds the picture itself, so that it goes wherever the character goes.
constexpr int pictureProperty = QTextFormat::UserProperty + 1;

class Collector : public RtfFlattener
{
public:
    RichText take()
    {
        finishRow();
        return std::move(m_text);
    }

private:
    void flatParagraph(const RtfParagraph &paragraph) override { m_text.push_back(paragraph); }

    RichText m_text;
};

// Puts paragraphs in at a cursor.
class Inserter : public RtfFlattener
{
public:
    explicit Inserter(QTextCursor &cursor)
        : m_cursor(cursor)
        , m_ownFormat(cursor.blockFormat())
        , m_hasTextBefore(!cursor.atBlockStart())
        , m_hasTextAfter(!cursor.atBlockEnd())
    {
    }

    void finish()
    {
        finishRow();
        if (m_hasTextAfter)
            m_cursor.setBlockFormat(m_ownFormat);
    }

private:
    void flatParagraph(const RtfParagraph &paragraph) override
    {
        const QTextBlockFormat &format = blockFormat(paragraph);
        const QTextCharFormat first
            = charFormat(paragraph.mayHaveEmptyLine() ? paragraph.mark : paragraph.runs[0].look);
        if (!std::exchange(m_isFirst, false)) {
            m_cursor.insertBlock(format, first);
        } else if (!m_hasTextBefore) {
            m_cursor.setBlockFormat(format);
            m_cursor.setBlockCharFormat(first);
        }
        for (const RtfRun &run : paragraph.runs) {
            if (run.kind == RtfRun::Picture)
                insertPicture(run);
            else
                m_cursor.insertText(run.text, charFormat(run.look));
        }
    }

    void insertPicture(const RtfRun &run)
    {
        static std::atomic<qint64> pictures = 0; // of all documents: no two share a name
        const ShownPicture shown = shownPicture(run.picture);
        QTextImageFormat format;
        format.merge(charFormat(run.look));
        format.setName("rtf:" + QString::number(++pictures));
        format.setWidth(shown.size.width());
        format.setHeight(shown.size.height());
        format.setProperty(pictureProperty, QVariant::fromValue(run.picture));
        m_cursor.document()->addResource(QTextDocument::ImageResource, format.name(), shown.image);
        m_cursor.insertImage(format);
    }

    // A text has few formats, and making one costs more than finding it.
    const QTextCharFormat &charFormat(const RtfLook &look)
    {
        constexpr size_t remembered = 32;
        for (const auto &[known, format] : m_charFormats)
            if (known == look)
                return format;
        if (m_charFormats.size() == remembered)
            m_charFormats.clear();
        return m_charFormats.emplace_back(look, charFormatOf(look)).second;
    }

    const QTextBlockFormat &blockFormat(const RtfParagraph &paragraph)
    {
        if (m_layout != paragraph.layout || m_blockFormat.headingLevel() != paragraph.heading) {
            m_layout = paragraph.layout;
            m_blockFormat = blockFormatOf(paragraph.layout, paragraph.heading);
        }
        return m_blockFormat;
    }

    QTextCursor &m_cursor;
    const QTextBlockFormat m_ownFormat;
    const bool m_hasTextBefore;
    const bool m_hasTextAfter;
    bool m_isFirst = true;
    std::vector<std::pair<RtfLook, QTextCharFormat>> m_charFormats;
    std::optional<RtfLayout> m_layout;
    QTextBlockFormat m_blockFormat;
};

// Takes the paragraphs between two positions out of a document.
class Extractor
{
public:
    Extractor(const QTextDocument &document, int from, int to)
        : m_document(document)
        , m_from(from)
        , m_to(to)
    {
    }

    void handTo(RtfReceiver &receiver)
    {
        for (QTextBlock block = m_document.findBlock(m_from); block.isValid() && block.position() <= m_to;
             block = block.next())
            receiver.paragraph(paragraphOf(block));
    }

private:
    RtfParagraph paragraphOf(const QTextBlock &block)
    {
        RtfParagraph paragraph;
        paragraph.heading = block.blockFormat().headingLevel();
        paragraph.layout = layout(block);
        for (auto it = block.begin(); !it.atEnd(); ++it)
            append(paragraph, it.fragment());
        paragraph.mark = paragraph.mayHaveEmptyLine() ? look(block) : paragraph.runs.back().look;
        return paragraph;
    }

    void append(RtfParagraph &paragraph, const QTextFragment &fragment)
    {
        const int position = fragment.position();
        const int from = std::max(m_from - position, 0);
        const int to = std::min(m_to - position, fragment.length());
        if (from >= to)
            return;
        const QString text = fragment.text().sliced(from, to - from);
        if (!text.contains(QChar::ObjectReplacementCharacter)) {
            paragraph.append(text, look(fragment));
            return;
        }
        // Text typed behind a picture may share its format, and so may a copy of the picture.
        const QTextCharFormat format = fragment.charFormat();
        const auto picture = format.property(pictureProperty).value<RtfPicture>();
        for (const QChar c : text) {
            if (c == QChar::ObjectReplacementCharacter && format.isImageFormat() && !picture.data.isEmpty())
                paragraph.runs.push_back({ RtfRun::Picture, {}, look(fragment), picture });
            else
                paragraph.append(c, look(fragment));
        }
    }

    template <class Piece> const RtfLook &look(const Piece &piece)
    {
        const int index = piece.charFormatIndex();
        if (const auto known = m_looks.constFind(index); known != m_looks.constEnd())
            return *known;
        return *m_looks.insert(index, lookOf(piece.charFormat(), m_document.defaultFont()));
    }

    const RtfLayout &layout(const QTextBlock &block)
    {
        const int index = block.blockFormatIndex();
        if (const auto known = m_layouts.constFind(index); known != m_layouts.constEnd())
            return *known;
        return *m_layouts.insert(index, layoutOf(block.blockFormat()));
    }

    const QTextDocument &m_document;
    const int m_from;
    const int m_to;
    QHash<int, RtfLook> m_looks; // by the index of their format
    QHash<int, RtfLayout> m_layouts;
};

const QString cutShort = "Le texte est incomplet";

} // namespace

Outcome readStoredRtf(const QByteArray &rtf, RtfReceiver &receiver)
{
    // Null characters take the place of text that a disk has lost.
    if (rtf.contains('\0'))
        return Outcome::failed("Le texte est endommagé");
    if (rtf.startsWith("{\\rtf"))
        return readRtf(rtf, receiver).isWhole ? Outcome::done() : Outcome::failed(cutShort);
    if (!rtf.isEmpty()) {
        for (const QString &line : decodeText(rtf).split('\n')) {
            RtfParagraph paragraph;
            paragraph.append(line, paragraph.mark);
            receiver.paragraph(paragraph);
        }
    }
    return Outcome::done();
}

Outcome loadRtf(const QByteArray &rtf, QTextDocument &document)
{
    const bool couldUndo = document.isUndoRedoEnabled();
    document.setUndoRedoEnabled(false);
    document.clear();
    QTextCursor cursor(&document);
    cursor.beginEditBlock();
    Inserter inserter(cursor);
    const Outcome outcome = readStoredRtf(rtf, inserter);
    inserter.finish();
    cursor.endEditBlock();
    if (!outcome)
        document.clear();
    document.setUndoRedoEnabled(couldUndo);
    document.setModified(false);
    return outcome;
}

QByteArray writeRtf(const QTextDocument &document)
{
    RtfComposer composer;
    readDocument(document, composer);
    return composer.finish();
}

QByteArray writeRtf(const RichText &text)
{
    RtfComposer composer;
    for (const RtfParagraph &paragraph : text)
        composer.paragraph(paragraph);
    return composer.finish();
}

bool isBlankDocument(const QTextDocument &document)
{
    for (QTextBlock block = document.begin(); block.isValid(); block = block.next())
        if (!isBlankText(block.text())) // a picture is a character there
            return false;
    return true;
}

Result<RichText> richTextOf(const QByteArray &rtf)
{
    Collector collector;
    const RtfReport report = readRtf(rtf, collector);
    if (!report.isRtf)
        return Result<RichText>::failed("Le texte n'est pas au format RTF");
    return report.isWhole ? Result<RichText>(collector.take()) : Result<RichText>::failed(cutShort);
}

RichText richTextOf(const QTextDocument &document)
{
    Collector collector;
    readDocument(document, collector);
    return collector.take();
}

RichText richTextOf(const QTextCursor &selection)
{
    Collector collector;
    Extractor(*selection.document(), selection.selectionStart(), selection.selectionEnd()).handTo(collector);
    return collector.take();
}

void readDocument(const QTextDocument &document, RtfReceiver &receiver)
{
    Extractor(document, 0, document.characterCount()).handTo(receiver);
}

void insertRichText(QTextCursor &cursor, const RichText &text)
{
    cursor.beginEditBlock();
    cursor.removeSelectedText();
    Inserter inserter(cursor);
    for (const RtfParagraph &paragraph : text)
        inserter.paragraph(paragraph);
    inserter.finish();
    cursor.endEditBlock();
}
