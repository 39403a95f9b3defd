#include "tarnel/docwindow/text/uniteditor.h"

#include <QKeyEvent>

namespace tarnel
{

namespace
{

// Pasting is not among them: it passes insertFromMimeData().
bool changesText(const QKeyEvent &key)
{
    switch (key.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Backspace:
        return true;
    case Qt::Key_Delete:
        return !key.matches(QKeySequence::Cut);
    default:
        return isTyped(key) || key.matches(QKeySequence::DeleteEndOfLine);
    }
}

} // namespace

void UnitEditor::setResting(bool resting)
{
    m_endsWhenMoved = false;
    m_stepsBefore = document()->availableUndoSteps();
    if (std::exchange(m_isResting, resting) == resting)
        return;
    setCursorWidth(resting ? 0 : -1); // -1 is the width of the style
    if (!resting)
        emit restEnded();
}

void UnitEditor::endRest()
{
    QTextCursor caret = textCursor();
    if (m_citationSelected && document()->characterAt(caret.selectionEnd()) == ']') {
        caret.setPosition(caret.selectionEnd() + 1);
        setTextCursor(caret);
    }
    setResting(false);
}

void UnitEditor::restUntilMoved()
{
    setResting(true);
    m_endsWhenMoved = true;
    const auto endWhenMoved = [this] {
        if (m_endsWhenMoved)
            setResting(false);
    };
    m_citationSelected
        = connect(this, &QTextEdit::selectionChanged, this, endWhenMoved, Qt::SingleShotConnection);
    connect(this, &QTextEdit::cursorPositionChanged, this, endWhenMoved, Qt::SingleShotConnection);
}

bool UnitEditor::takesText()
{
    if (m_isResting)
        emit textRefused();
    return !m_isResting;
}

bool UnitEditor::takesCommand()
{
    return m_endsWhenMoved || takesText();
}

bool UnitEditor::takesUndo()
{
    return document()->availableUndoSteps() > m_stepsBefore || takesText();
}

void UnitEditor::undo()
{
    if (isReadOnly() || !takesUndo())
        return;
    const QTextCursor before = textCursor();
    RichTextEdit::undo();
    if (m_endsWhenMoved) // only a format was undone, and Qt has dropped the selection without a signal
        setTextCursor(before);
}

void UnitEditor::keyPressEvent(QKeyEvent *event)
{
    if (event->matches(QKeySequence::Undo))
        undo();
    else if (!changesText(*event) || takesText())
        RichTextEdit::keyPressEvent(event);
}

// As soon as an accent waits for its letter, Qt would delete the selection.
void UnitEditor::inputMethodEvent(QInputMethodEvent *event)
{
    const bool hasText = !event->preeditString().isEmpty() || !event->commitString().isEmpty();
    if (!hasText || takesText())
        RichTextEdit::inputMethodEvent(event);
}

void UnitEditor::insertFromMimeData(const QMimeData *source)
{
    if (takesText())
        RichTextEdit::insertFromMimeData(source);
}

void UnitEditor::mousePressEvent(QMouseEvent *event)
{
    setResting(false);
    RichTextEdit::mousePressEvent(event);
}

// The window that the text comes from may cut it out there.
void UnitEditor::dropEvent(QDropEvent *event)
{
    setResting(false);
    RichTextEdit::dropEvent(event);
}

void UnitEditor::focusInEvent(QFocusEvent *event)
{
    const bool isTab = event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason;
    if (m_isResting && isTab) {
        endRest();
        QTextCursor caret = textCursor();
        caret.clearSelection(); // it was made before the rest, and the next letter would replace it
        setTextCursor(caret);
    }
    RichTextEdit::focusInEvent(event);
}

} // namespace tarnel
