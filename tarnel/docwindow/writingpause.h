#pragma once

#include "common/core/host.h"
#include "common/gui/widgets/richtextedit.h"

#include <QApplication>
#include <QKeyEvent>

namespace tarnel
{

// Has the keyboard in place of the text: what is typed is refused, and the Edit menu, which finds these slots
// by name, still serves what is selected in the text. The tree would take Ctrl+X for the whole node instead.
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
    void paste() { refuseText(); }
    void selectAll() { m_text.selectAll(); }

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        // Redoing has no menu entry.
        if (event->matches(QKeySequence::Redo) || event->keyCombination() == (Qt::CTRL | Qt::Key_Y))
            m_text.redo();
        else if (!event->text().isEmpty() && event->text().front().isPrint())
            refuseText();
        else
            QWidget::keyPressEvent(event);
    }
    bool focusNextPrevChild(bool) override // a Tab may begin the paragraph that is being typed
    {
        m_tree.setFocus();
        return true;
    }
    void focusOutEvent(QFocusEvent *event) override
    {
        if (std::exchange(m_isHintShown, false))
            MainMsg({});
        QWidget::focusOutEvent(event);
    }

private:
    void refuseText()
    {
        QApplication::beep();
        MainMsg({}); // a text that stays the same would leave the mouse's help line over it
        MainMsg("Cliquez sur un node, puis dans son texte, pour écrire.");
        m_isHintShown = true;
    }

    RichTextEdit &m_text;
    QWidget &m_tree;
    bool m_isHintShown = false;
};

} // namespace tarnel
