#pragma once

#include "common/gui/widgets/richtextedit.h"

namespace tarnel
{

// The editor of a Document's text unit. After a command that leads elsewhere it rests: what is typed next was
// not meant for this text, and must not replace what is selected in it. One can still move, select, copy, cut
// and redo, and take that back. A click, a drop or Tab brings the user back.
class UnitEditor : public RichTextEdit
{
    Q_OBJECT

public:
    using RichTextEdit::RichTextEdit;

    void setResting(bool resting);
    void restUntilMoved(); // until the caret or the selection changes
    // For a command that goes by the user's selection. That of a followed citation is not his: the caret then
    // goes behind its bracket.
    void endRest();
    // For whoever is about to change the text. False while it rests, which the user is told.
    bool takesText();
    // The same for a command, which may format a followed citation: a format replaces nothing.
    bool takesCommand();

public slots:
    // Under the name by which the Edit menu finds it.
    void undo();

signals:
    void textRefused();
    void restEnded();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void inputMethodEvent(QInputMethodEvent *event) override;
    void insertFromMimeData(const QMimeData *source) override;
    void mousePressEvent(QMouseEvent *event) override;
    void dropEvent(QDropEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;

private:
    bool takesUndo(); // at rest only of what was done since

    bool m_isResting = false;
    bool m_endsWhenMoved = false;
    QMetaObject::Connection m_citationSelected; // until the selection changes, which may be after the rest
    int m_stepsBefore = 0; // that could be undone when the rest began
};

} // namespace tarnel
