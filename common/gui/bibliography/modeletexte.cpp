#include "common/gui/bibliography/modeletexte.h"

#include <QKeyEvent>
#include <QMimeData>
#include <QRegularExpression>
#include <QTextBlock>

namespace
{

// The start of the tag that a line would cut; -1 when it cuts none, or holds nothing before it.
int startOfCutTag(const QString &text, const QTextLine &line)
{
    const int end = line.textStart() + line.textLength();
    if (end == 0 || end >= text.size())
        return -1;
    const auto start = text.lastIndexOf('<', end - 1);
    return start > line.textStart() && text.indexOf('>', start) >= end ? int(start) : -1;
}

// Qt sees no place for a break between two tags, and one behind the "/" or "!" inside them.
class TagLayout : public QPlainTextDocumentLayout
{
public:
    using QPlainTextDocumentLayout::QPlainTextDocumentLayout;

    QRectF blockBoundingRect(const QTextBlock &block) const override
    {
        const QRectF rect = QPlainTextDocumentLayout::blockBoundingRect(block); // lays the block out
        if (!block.isValid() || !cutsTag(block))
            return rect;
        wrapBetweenTags(block);
        return QPlainTextDocumentLayout::blockBoundingRect(block);
    }

private:
    static bool cutsTag(const QTextBlock &block)
    {
        const QString text = block.text();
        for (int i = 0; i < block.layout()->lineCount(); ++i)
            if (startOfCutTag(text, block.layout()->lineAt(i)) >= 0)
                return true;
        return false;
    }

    static void wrapBetweenTags(QTextBlock block)
    {
        const QString text = block.text();
        QTextLayout &layout = *block.layout();
        const qreal width = layout.lineAt(0).width();
        QPointF position = layout.lineAt(0).position();
        layout.beginLayout();
        for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
            line.setLeadingIncluded(true);
            line.setLineWidth(width);
            // Columns count glyphs, and a ligature is one glyph for several letters.
            const int tag = startOfCutTag(text, line);
            for (int columns = tag - line.textStart();
                 columns > 0 && line.textStart() + line.textLength() > tag; --columns)
                line.setNumColumns(columns, width);
            line.setPosition(position);
            position.ry() += line.height();
        }
        layout.endLayout();
        block.setLineCount(layout.lineCount());
    }
};

} // namespace

ModeleTexte::ModeleTexte(QWidget *parent)
    : PlainTextEdit(parent)
{
    auto *text = new QTextDocument(this);
    text->setDocumentLayout(new TagLayout(text));
    setDocument(text);
    setWordWrapMode(QTextOption::WrapAnywhere);
}

void ModeleTexte::keyPressEvent(QKeyEvent *event)
{
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        PlainTextEdit::keyPressEvent(event);
}

void ModeleTexte::insertFromMimeData(const QMimeData *source)
{
    static const QRegularExpression lineBreak("\r\n|[\n\r\u2028\u2029]");
    insertPlainText(source->text().replace(lineBreak, "<CR>"));
}
