#pragma once

#include "common/gui/widgets/richtextedit.h"

#include <QKeyEvent>

namespace tarnel
{

// Has the keyboard in place of the text: what is typed is written nowhere, and the Edit menu, which finds
// these slots by name, still serves what is selected in the text. The tree would take Ctrl+X for the whole
// node instead.
class WritingPause : public QWidget
{
    Q_OBJECT

public:
    WritingPause(RichTextEdit &text, QWidget &tree, QWidget *parent)
        : QWidget(parent)
        , m_text(text)
        , m_tree(tree)
    {
        setFixedSize(0, 0);
        setFocusPolicy(Qt::ClickFocus); // without one Qt would not bring the focus back to it
    }

public slots:
    void undo() { m_text.undo(); }
    void cut() { m_text.cut(); }
    void copy() { m_text.copy(); }
    void selectAll() { m_text.selectAll(); }

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        if (event->matches(QKeySequence::Redo)) // has no menu entry
            m_text.redo();
        else
            QWidget::keyPressEvent(event);
    }
    bool focusNextPrevChild(bool) override // a Tab may begin the paragraph that is being typed
    {
        m_tree.setFocus();
        return true;
    }

private:
    RichTextEdit &m_text;
    QWidget &m_tree;
};

} // namespace tarnel
