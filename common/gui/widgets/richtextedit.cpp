#include "common/gui/widgets/richtextedit.h"

#include "common/core/markup/rtfdocument.h"
#include "common/core/markup/rtfpicture.h"
#include "common/core/markup/textformats.h"
#include "common/core/text.h"

#include <QKeyEvent>
#include <QMimeData>
#include <QTextBlock>

namespace
{

const QStringList rtfTypes = { "text/rtf", "application/rtf", "text/richtext" };

// Without the mark that ends its last paragraph: a word processor would break its line behind a pasted word.
// An empty last line is nothing but that mark.
QByteArray passageRtf(const RichText &text)
{
    const QByteArray mark = "\\par\n";
    QByteArray rtf = writeRtf(text);
    if (!text.empty() && !text.back().mayHaveEmptyLine())
        rtf.remove(rtf.lastIndexOf(mark), mark.size());
    return rtf;
}

// The desktop is offered every selection as it is made, and seldom asks for it: it is written only then.
class CopiedText : public QMimeData
{
public:
    explicit CopiedText(RichText text)
        : m_text(std::move(text))
    {
    }

    QStringList formats() const override { return rtfTypes + QStringList{ "text/plain" }; }

protected:
    QVariant retrieveData(const QString &type, QMetaType) const override
    {
        if (rtfTypes.contains(type))
            return passageRtf(m_text);
        if (type != "text/plain")
            return {};
        QStringList lines;
        for (const RtfParagraph &paragraph : m_text)
            lines += paragraph.text();
        return lines.join('\n');
    }

private:
    RichText m_text;
};

RichText rtfIn(const QMimeData &source)
{
    for (const QString &type : rtfTypes)
        if (Result<RichText> text = richTextOf(source.data(type)))
            return std::move(*text);
    return {};
}

RichText pictureIn(const QMimeData &source, const QTextCursor &cursor)
{
    const QImage image = source.hasImage() ? source.imageData().value<QImage>()
                                           : QImage::fromData(source.data("image/png"), "PNG");
    if (image.isNull())
        return {};
    const RtfLook look = lookOf(cursor.charFormat(), cursor.document()->defaultFont());
    return { { .runs = { { RtfRun::Picture, {}, look, storedPicture(image) } },
        .heading = cursor.blockFormat().headingLevel(),
        .layout = layoutOf(cursor.blockFormat()) } };
}

bool beginsWithLargePicture(const RichText &text)
{
    constexpr qint64 widestAmongWords = twipsPerInch * 200 / 72;
    if (text[0].runs.empty())
        return false;
    const QMap<QByteArray, int> &measures = text[0].runs[0].picture.measures;
    const qint64 width = measures.value("picwgoal"); // any number: the text may come from outside
    return width * measures.value("picscalex", 100) / 100 > widestAmongWords;
}

// For a large picture. On the line of the words before it, it would leave them in a blank as high as itself:
// Qt counts its height for the line that it does not fit on. When it comes alone, the words behind it begin a
// paragraph, too.
void beginParagraph(QTextCursor &cursor, RichText &text)
{
    cursor.insertBlock();
    text[0].heading = 0;
    const bool isAlone = text.size() == 1 && text[0].runs.size() == 1;
    if (isAlone && !cursor.atBlockEnd()) {
        cursor.insertBlock();
        cursor.movePosition(QTextCursor::PreviousCharacter);
    }
}

// For what is written in its place.
QTextCharFormat formatOfLetter(QTextDocument *document, int position)
{
    QTextCursor behind(document);
    behind.setPosition(position + 1);
    QTextCharFormat format = behind.charFormat();
    format.clearProperty(QTextFormat::ObjectType); // of a picture
    return format;
}

} // namespace

RichTextEdit::RichTextEdit(QWidget *parent)
    : TextControl(parent)
{
    setContextMenuPolicy(Qt::CustomContextMenu);
    connect(this, &QTextEdit::textChanged, this, &RichTextEdit::restoreFirstLine);
    connect(this, &QTextEdit::selectionChanged, this, [this] { m_isSelectionReturned = false; });
}

// When the font of an empty first paragraph changes, Qt drops its line and does not lay it out again.
void RichTextEdit::restoreFirstLine()
{
    const QTextBlock first = document()->firstBlock();
    if (first.length() == 1 && first.layout()->lineCount() == 0)
        document()->markContentsDirty(0, 1);
}

QMimeData *RichTextEdit::createMimeDataFromSelection() const
{
    return new CopiedText(richTextOf(textCursor()));
}

bool RichTextEdit::canInsertFromMimeData(const QMimeData *source) const
{
    return source->hasText() || source->hasImage() || source->hasFormat("image/png")
        || std::ranges::any_of(rtfTypes, [&](const QString &type) { return source->hasFormat(type); });
}

void RichTextEdit::insertFromMimeData(const QMimeData *source)
{
    if (isReadOnly() || !source)
        return;
    QTextCursor cursor = textCursor();
    RichText text = rtfIn(*source);
    if (text.empty())
        text = pictureIn(*source, cursor);
    if (!text.empty()) {
        cursor.beginEditBlock();
        cursor.removeSelectedText();
        if (beginsWithLargePicture(text) && !cursor.atBlockStart())
            beginParagraph(cursor, text);
        insertRichText(cursor, text);
        cursor.endEditBlock();
    } else if (const QString plain = withoutControls(source->text()); !plain.isEmpty()) {
        cursor.beginEditBlock(); // else Qt would undo it together with the letters typed before
        cursor.insertText(plain);
        cursor.endEditBlock();
    }
    setTextCursor(cursor);
    ensureCursorVisible();
}

void RichTextEdit::focusInEvent(QFocusEvent *event)
{
    m_isSelectionReturned = event->reason() == Qt::ActiveWindowFocusReason;
    QTextEdit::focusInEvent(event);
}

void RichTextEdit::keyPressEvent(QKeyEvent *event)
{
    if (event->keyCombination() == (Qt::CTRL | Qt::Key_D))
        return event->ignore(); // Qt would delete the selection, where others choose a font
    if (isReadOnly())
        return TextControl::keyPressEvent(event);
    const bool hasSelection = textCursor().hasSelection();
    if (event->matches(QKeySequence::InsertParagraphSeparator)) {
        // One Enter too many in a search must not replace what it has found.
        if (!m_isSelectionReturned || !hasSelection)
            breakParagraph();
    } else if (hasSelection && isTyped(*event)) {
        replaceSelection(event->text());
    } else if (event->key() == Qt::Key_Backspace || (hasSelection && event->matches(QKeySequence::Delete))) {
        removeLetters(event);
    } else {
        TextControl::keyPressEvent(event);
    }
}

// A dead accent comes here, too. Qt would remove the selection first, and its format with it.
void RichTextEdit::inputMethodEvent(QInputMethodEvent *event)
{
    const bool hasText = !event->preeditString().isEmpty() || !event->commitString().isEmpty();
    if (hasText && !isReadOnly() && textCursor().hasSelection()) {
        replaceSelection(event->commitString());
        event->setCommitString({});
    }
    TextControl::inputMethodEvent(event);
}

// Qt goes by the letter before the caret, which may stand at either end of the selection.
void RichTextEdit::replaceSelection(const QString &text)
{
    QTextCursor cursor = textCursor();
    const QTextCharFormat format = formatOfLetter(document(), cursor.selectionStart());
    cursor.insertText(text, format);
    cursor.setCharFormat(format); // for what comes next
    setTextCursor(cursor);
}

void RichTextEdit::removeLetters(QKeyEvent *event)
{
    const QTextCursor cursor = textCursor();
    const int first = cursor.hasSelection() ? cursor.selectionStart() : cursor.position() - 1;
    // What is written on where two paragraphs are joined belongs to one of those.
    if (document()->findBlock(first) != document()->findBlock(cursor.selectionEnd()))
        return TextControl::keyPressEvent(event);
    const QTextCharFormat format = formatOfLetter(document(), first);
    TextControl::keyPressEvent(event);
    if (!textCursor().hasSelection())
        setCurrentCharFormat(format);
}

// In an empty paragraph Qt's own Enter drops font, margins and tab stops, and adds no line.
void RichTextEdit::breakParagraph()
{
    QTextCursor cursor = textCursor();
    QTextBlockFormat format = cursor.blockFormat();
    if (cursor.atBlockEnd())
        format.clearProperty(QTextFormat::HeadingLevel); // body text follows a heading
    const QTextCharFormat typing = charFormatOf(lookOf(cursor.charFormat(), document()->defaultFont()));
    cursor.beginEditBlock();
    if (cursor.block().length() == 1)
        cursor.setBlockCharFormat(typing);
    cursor.insertBlock(format, typing);
    cursor.endEditBlock();
    setTextCursor(cursor);
    ensureCursorVisible();
}

void RichTextEdit::changeEvent(QEvent *event)
{
    // QTextEdit would hand the window's font to the document, and so change the text that is stored.
    if (event->type() == QEvent::FontChange || event->type() == QEvent::ApplicationFontChange)
        QAbstractScrollArea::changeEvent(event);
    else
        QTextEdit::changeEvent(event);
}
